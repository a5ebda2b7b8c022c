namespace Nimbrel.Vantkit;

/// <summary>The names of the external services that the account kit works with, for logins, analytics and crash reports.</summary>
public static class VantkitChannel
{
    public const string Mirrin = nameof(Mirrin);
    public const string Zoffa = nameof(Zoffa);
    public const string Guest = nameof(Guest);
    public const string Facebook = nameof(Facebook);
    public const string GameCenter = nameof(GameCenter);
    public const string Google = nameof(Google);
    public const string Twitter = nameof(Twitter);
    public const string Apple = nameof(Apple);
    public const string Drevo = nameof(Drevo);
    public const string Firebase = nameof(Firebase);
    public const string Adjust = nameof(Adjust);
    public const string AppsFlyer = nameof(AppsFlyer);
    public const string Orvisk = nameof(Orvisk);
    public const string Faultra = nameof(Faultra);
    public const string Plomet = nameof(Plomet);
}
