namespace Nimbrel.Surgel;

/// <summary>What the update kit is to bring, and for whom.</summary>
public sealed record UpdateInitInfo
{
    public UpdateInitType updateInitType = UpdateInitType.Normal;
    public string gameUpdateUrl = "";
    public string versionUrl = "";
    public uint updateChannelId;
    public string userId = "";
    public string worldId = "";

    /// <summary>An update that not everybody gets yet.</summary>
    public bool grayUpdate;

    public int getChannelConfig;
    public int getRegionid;

    /// <summary>What is to be unpacked, where that is not all.</summary>
    public string mNeedExtractList = "";

    public bool mCreateDiffFilelist;
    public bool mEnableIOSBgDownload;
}

public enum UpdateInitType
{
    OnlyProgram = 1,
    OnlySource = 2,
    SourceCheckAndSync = 3,
    SourceCheckAndSync_Optimize_Full = 4,
    SourceCheckAndSync_Optimize_Part = 5,
    SourceCheckAndSync_Optimize_Full_Scatter = 6,
    Only_FirstExtract_All = 7,
    Only_FirstExtract_Part = 8,
    Only_FirstExtract_Fix = 9,

    /// <summary>The program, and then the resources.</summary>
    Normal = 10,
}

/// <summary>What the update kit is at.</summary>
public enum UpdateType
{
    Source = 1,
    Program = 2,
    SourceCheckAndSync = 3,
    Only_FirstExtract_Part = 8,
    Only_FirstExtract_Fix = 9,
}
