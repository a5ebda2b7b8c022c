namespace KX.Manager;

/// <summary>The files that were downloaded into one area and are known to be whole.</summary>
public class ResourcesSaveInfo
{
    private readonly Dictionary<string, ResFilesInfo> localInfo = [];

    public bool ContainsFile(string key) => localInfo.ContainsKey(key);
}
