namespace Nimbrel;

/// <summary>The mobile network operator.</summary>
public enum Carrier
{
    None,
    Unknown,
    ChinaMobile,
    ChinaUnicom,
    ChinaTelecom,
    ChinaSpacecom,
}
