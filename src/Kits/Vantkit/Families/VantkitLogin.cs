namespace Nimbrel.Vantkit;

/// <summary>Logs players in and out, and links accounts of several channels.</summary>
public static class VantkitLogin
{
    public static event OnVantkitRetEventHandler<VantkitLoginRet>? LoginRetEvent;
    public static event OnVantkitRetEventHandler<VantkitBaseRet>? LoginBaseRetEvent;
    public static event OnVantkitRetEventHandler<VantkitLoginRet>? ConnectRetEvent;

    // ---- Answered by LoginRetEvent ---------------------------------------------------------------------------

    /// <param name="permissions">Defined by the channel, as are "subChannel" and "extraJson". They are passed on to the account kit.</param>
    public static void Login(string channel, string permissions, string subChannel, string extraJson) => Vantkit.Call(
        $"login channel= {channel} permissions={permissions} subChannel={subChannel} extraJson={extraJson}",
        "loginAdapter", [channel, permissions, subChannel, extraJson]);

    /// <summary>Logs in the player who was logged in last.</summary>
    public static void AutoLogin() => Vantkit.Call("AutoLogin", "autoLoginAdapter");

    public static void LoginWithConfirmCode(int actionType, string confirmcode, string extraJson) => Vantkit.Call(
        $"LoginWithConfirmCode confirmcode= {Secrets.Mask(confirmcode)} actionType{actionType} extraJson{extraJson}",
        "loginWithConfirmcodeAdapter", [actionType, confirmcode, extraJson]);

    public static void LoginUI(string extraJson) => Vantkit.Call("LoginUI", "loginUIAdapter", [extraJson]);

    public static void Bind(string channel, string permissions, string subChannel, string extraJson) => Vantkit.Call(
        $"Bind channel={channel} permissions={permissions} subChannel={subChannel} extraJson={extraJson}",
        "bindAdapter", [channel, permissions, subChannel, extraJson]);

    public static void BindUI(string extraJson) => Vantkit.Call("BindUI", "bindUIAdapter", [extraJson]);

    public static void QueryUserInfo() => Vantkit.Call("QueryUserInfo", "queryUserInfoAdapter");

    /// <summary>Switches to the player for whom another application launched the game, or keeps the current one. False on failure.</summary>
    /// <param name="useLaunchUser">Whether to switch.</param>
    public static bool SwitchUser(bool useLaunchUser) =>
        Vantkit.Ask<bool>($"SwitchUser useLaunchUser={useLaunchUser}", "switchUserAdapter", [useLaunchUser]);

    // ---- Answered by LoginBaseRetEvent -----------------------------------------------------------------------

    public static void Logout(string channel, string subChannel, bool channelOnly) => Vantkit.Call(
        $"Logout channel={channel} subChannel={subChannel} channelOnly={channelOnly}", "logoutAdapter", [channel, subChannel, channelOnly]);

    public static void CanBind(string channel, string channelInfo, string extraJson) => Vantkit.Call(
        $"CanBind channel={channel} channelInfo={channelInfo} extraJson={extraJson}", "canBindAdapter", [channel, channelInfo, extraJson]);

    public static void ResetGuest() => Vantkit.Call("ResetGuest Account", "resetGuestAdapter");

    // ---- Answered by ConnectRetEvent -------------------------------------------------------------------------

    public static void Connect(string channel, string permissions, string subChannel, string extraJson) => Vantkit.Call(
        $"connect channel= {channel} permissions={permissions} subChannel={subChannel} extraJson={extraJson}",
        "connectAdapter", [channel, permissions, subChannel, extraJson]);

    /// <summary>Unlinks the account of a channel from the player's. Raises no event.</summary>
    public static void Unconnect(string channel) => Vantkit.Call($"unconnect channel= {channel}", "unconnectAdapter", [channel]);

    // ---- Answered at once; null when there is nothing --------------------------------------------------------

    public static VantkitLoginRet? GetLoginRet() => Get("getLoginRetAdapter", nameof(GetLoginRet));

    public static VantkitLoginRet? GetConnectRet() => Get("getConnectRetAdapter", nameof(GetConnectRet));

    /// <summary>Returns the last login with which another application launched the game; null if there is none.</summary>
    public static VantkitLoginRet? GetWakeUpLoginRet() => VantkitMessageCenter.GetWakeUpLoginRet();

    public static void ClearWakeUpLoginRet() => VantkitMessageCenter.ClearWakeUpLoginRet();

    private static VantkitLoginRet? Get(string export, string operation)
    {
        string json = Vantkit.Ask<string>("", export, operation: operation) ?? "";
        VantkitLog.Log($"{operation} retJson= {json}");
        return json.Length > 0 ? JsonSerializable.Read<VantkitLoginRet>(json) : null;
    }

    // ----------------------------------------------------------------------------------------------------------

    internal static void OnLoginRet(string json) => Vantkit.Raise(json, LoginRetEvent);

    internal static void OnLoginBaseRet(string json) => Vantkit.Raise(json, LoginBaseRetEvent);

    internal static void OnConnectRet(string json) => Vantkit.Raise(json, ConnectRetEvent);
}
