namespace Nimbrel.Chorvox;

/// <summary>What the voice kit is used for.</summary>
public enum Mode
{
    Unknown = -1,
    RealTime = 0,
    Messages = 1,
    Translation = 2,
    RSTT = 3,
    HIGHQUALITY = 4,
    RSTS = 5,
}

/// <summary>What is spoken.</summary>
public enum Language
{
    China = 0,
    Korean = 1,
    English = 2,
    Japanese = 3,
}
