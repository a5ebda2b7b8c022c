namespace Nimbrel;

/// <summary>Who runs the mobile network.</summary>
public enum Carrier
{
    None,
    Unknown,
    ChinaMobile,
    ChinaUnicom,
    ChinaTelecom,
    ChinaSpacecom,
}
