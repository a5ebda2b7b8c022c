namespace Nimbrel;

/// <summary>The login providers for <see cref="INimbrel.SwitchPlugin"/>.</summary>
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

/// <summary>The names of the publisher's kits.</summary>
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
