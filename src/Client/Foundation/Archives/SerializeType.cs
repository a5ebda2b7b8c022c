namespace Framework;

/// <summary>What an archive is open for.</summary>
public enum SerializeType
{
    read = 0,
    write = 1,
    append = 2,
}
