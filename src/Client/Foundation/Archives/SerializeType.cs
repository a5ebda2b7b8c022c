namespace Framework;

/// <summary>The mode in which an archive is open.</summary>
public enum SerializeType
{
    read = 0,
    write = 1,
    append = 2,
}
