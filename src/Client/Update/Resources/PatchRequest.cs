namespace KX.Manager;

/// <summary>One file on its way, with what its list says of it.</summary>
public class PatchRequest(WebRequest request, ResFilesInfo resFilesInfo)
{
    public WebRequest request { get; set; } = request;

    public ResFilesInfo resFilesInfo { get; } = resFilesInfo;

    /// <summary>What its list calls it.</summary>
    internal string Name { get; init; } = "";

    /// <summary>How often it failed in a row, and when it may try again.</summary>
    internal int Failures { get; set; }

    internal double NextTry { get; set; }
}
