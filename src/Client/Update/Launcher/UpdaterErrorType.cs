namespace KX.Manager;

/// <summary>What kept an updater from its work.</summary>
[Exposed]
public enum UpdaterErrorType
{
    WebRequestError = 0,
    FileException = 1,
    ParseException = 2,
    VerifyFault = 3,
}
