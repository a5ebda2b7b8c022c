namespace Nimbrel;

/// <summary>What <see cref="INimbrel.SwitchPlugin"/> can change to: who logs players in.</summary>
public static class PluginName
{
    public const string Default = "Vantkit";
    public const string Vantkit = "Vantkit";
    public const string Custom = "Custom";
    public const string WinAccount = "WinAccount";
    public const string Passport = "Passport";
    public const string FirstStore = "FirstStore";
    public const string SecondStore = "SecondStore";
    public const string ThirdStore = "ThirdStore";
    public const string FourthStore = "FourthStore";
}

/// <summary>The publisher's kits, as their logs name them.</summary>
public static class SDKName
{
    public const string Nimbrel = "Nimbrel";
    public const string Vantkit = "Vantkit";
    public const string Chorvox = "Chorvox";
    public const string Surgel = "Surgel";
    public const string Torrin = "Torrin";
    public const string Quiv = "Quiv";
    public const string Routlan = "Routlan";
    public const string Tempra = "Tempra";
    public const string Faultra = "Faultra";
    public const string LockStep = "LockStep";
}
