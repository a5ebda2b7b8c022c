namespace KX.Manager;

/// <summary>The kinds of errors that updaters report.</summary>
[Exposed]
public enum UpdaterErrorType
{
    WebRequestError = 0,
    FileException = 1,
    ParseException = 2,
    VerifyFault = 3,
}
