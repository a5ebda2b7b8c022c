namespace KX.Manager;

/// <summary>What a list says of one file.</summary>
public class ResFilesInfo
{
    public string md5 = "";

    /// <summary>Bytes.</summary>
    public int size;
}
