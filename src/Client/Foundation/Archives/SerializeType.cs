namespace Framework;

/// <summary>The mode of an archive: it reads its file, replaces it, or appends to it.</summary>
public enum SerializeType
{
    read = 0,
    write = 1,
    append = 2,
}
