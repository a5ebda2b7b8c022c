namespace Nimbrel;

/// <summary>The purpose of a token.</summary>
public enum TokenType
{
    None = 0,
    Access = 1,
    Refresh = 2,
    Pf = 4,
    PfKey = 5,
}
