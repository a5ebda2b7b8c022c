namespace Nimbrel.Surgel;

/// <summary>The settings of an update: its type and addresses, and the player.</summary>
public sealed record UpdateInitInfo
{
    public UpdateInitType updateInitType = UpdateInitType.Normal;
    public string gameUpdateUrl = "";
    public string versionUrl = "";
    public uint updateChannelId;
    public string userId = "";
    public string worldId = "";

    /// <summary>Whether to use the staged rollout, which not all players get yet.</summary>
    public bool grayUpdate;

    public int getChannelConfig;
    public int getRegionid;

    /// <summary>The folders to unpack in updates of a "_Part" type, separated by commas, semicolons, bars or spaces.</summary>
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

    /// <summary>Updates the program, then the resources.</summary>
    Normal = 10,
}

/// <summary>The type of the running update. <see cref="UpdateInitType.Normal"/> runs two: first the program, then the resources.</summary>
public enum UpdateType
{
    Source = 1,
    Program = 2,
    SourceCheckAndSync = 3,
    Only_FirstExtract_Part = 8,
    Only_FirstExtract_Fix = 9,
}
