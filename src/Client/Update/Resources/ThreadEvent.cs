namespace KX.Manager;

/// <summary>One file to download.</summary>
public class ThreadEvent
{
    /// <summary>Bytes so far.</summary>
    public int dowloadSize;

    public string fileUrl = "";
    public string filePath = "";

    /// <summary>The file's name in its list, and what the list says of it.</summary>
    public KeyValuePair<string, ResFilesInfo> fileKVP;
}
