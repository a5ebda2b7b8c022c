namespace Nimbrel.Chorvox;

/// <summary>The operating mode of the voice kit.</summary>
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

/// <summary>The spoken language, for speech recognition.</summary>
public enum Language
{
    China = 0,
    Korean = 1,
    English = 2,
    Japanese = 3,
}
