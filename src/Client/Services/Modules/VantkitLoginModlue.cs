using System.Collections;
using System.Globalization;
using System.Text.Json;
using Engine.Graphics;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Nimbrel.Vantkit;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace VantkitVelmora;

/// <summary>Logs the player in and out, and starts the services that need an account.</summary>
public sealed class VantkitLoginModlue : VantkitModuleBase
{
    private const string AccountTag = LogTexts.OtherAccount;
    private const string ReportChannel = VantkitChannel.Orvisk;
    private const int VoiceTimeout = 20000;

    /// <summary>The time at which a login without an answer counts as failed; <see cref="double.MaxValue"/> when none is pending.</summary>
    private double loginDeadline = double.MaxValue;

    /// <summary>Whether the last login request was an automatic one.</summary>
    private bool isAutomatic;

    /// <summary>Whether to ignore the answer to the last automatic login, because a later login is pending or has succeeded.</summary>
    private bool isAutomaticReplaced;

    /// <summary>The account of the last login that succeeded.</summary>
    public LoginData? mLoginData { get; private set; }

    /// <summary>The last answer to a login, except for those to failed automatic logins.</summary>
    public VantkitLoginRet? mLoginRet { get; private set; }

    protected override void RegisterLoginObserver()
    {
        VantkitLogin.LoginRetEvent += OnLoginRetEvent;
        VantkitLogin.LoginBaseRetEvent += OnLoginBaseRetEvent;
        VantkitExtend.ExtendRetEvent += OnExtendRetEvent;
    }

    protected override void UnregisterLoginObserver()
    {
        VantkitLogin.LoginRetEvent -= OnLoginRetEvent;
        VantkitLogin.LoginBaseRetEvent -= OnLoginBaseRetEvent;
        VantkitExtend.ExtendRetEvent -= OnExtendRetEvent;
    }

    // ---- Requests of the game --------------------------------------------------------------------------------

    public void Login(string channel, string permissions, string subChannel, string extraJson)
    {
        if (channel == VantkitChannel.Mirrin && !DeviceInfo.IsCheckMirrinInstall()) extraJson = """{"QRCode":true}""";
        ExpectAnswer(automatic: false);
        VantkitLogin.Login(channel, permissions, subChannel, extraJson);
        Report("REPORT_START_AUTH", "");
    }

    /// <summary>Logs in the account that was last logged in, without asking the player.</summary>
    public void AutoLogin()
    {
        ExpectAnswer(automatic: true);
        VantkitLogin.AutoLogin();
    }

    public void LoginWithConfirmCode(int actionType, string confirmCode, string extraJson) =>
        VantkitLogin.LoginWithConfirmCode(actionType, confirmCode, extraJson);

    public void SwitchUser(bool useLaunchUser) => VantkitLogin.SwitchUser(useLaunchUser);

    public void Bind(string channel, string permissions, string subChannel, string extraJson) =>
        VantkitLogin.Bind(channel, permissions, subChannel, extraJson);

    public void QueryUserInfo() => VantkitLogin.QueryUserInfo();

    public void ResetGuest() => VantkitLogin.ResetGuest();

    public void LoginUI(string extraJson) => VantkitLogin.LoginUI(extraJson);

    public void Logout() => Logout("", "", false);

    public void Logout(string channel, string subChannel, bool channelOnly) => VantkitLogin.Logout(channel, subChannel, channelOnly);

    /// <summary>Returns the account kit's answer to the current login as JSON, with the token; null when no player is logged in.</summary>
    public string? GetLoginRet() => VantkitLogin.GetLoginRet()?.ToString();

    /// <summary>Reports a login as failed after a timeout. A late answer is still accepted. Has to be called every frame.</summary>
    public void UpdateMethod()
    {
        if (Time.RealTime < loginDeadline) return;
        loginDeadline = double.MaxValue;
        isAutomaticReplaced = false;
        GameLog.LogError("The login has timed out: the account kit does not answer.");
        facade.SendMessageCommand(isAutomatic ? "SDK_AUTOLOGIN_FAIL" : "SDK_EMPOWER_FAIL");
    }

    private void ExpectAnswer(bool automatic) =>
        (loginDeadline, isAutomatic, isAutomaticReplaced) = (Time.RealTime + ClientSettings.Current.LoginPatience, automatic, !automatic);

    // ---- Answers of the kit ----------------------------------------------------------------------------------

    private void OnLoginRetEvent(VantkitLoginRet result)
    {
        GameLog.Log("OnLoginRetNotify in Ligin");
        GameLog.Log($"loginRet: methodNameID:{result.MethodNameId}, openid:{result.OpenId}, token:{Secrets.Mask(result.Token)}, token_expire_time:{result.TokenExpire}, "
            + $"user_name:{result.UserName}, Gender:{result.Gender}, birthdate:{result.Birthdate}, pf:{result.Pf}");
        bool isLoggedIn = !string.IsNullOrEmpty(result.OpenId) && !string.IsNullOrEmpty(result.Token);
        switch (result.MethodNameId)
        {
            // It would replace the account, and the scripts would take it for the answer to the later login.
            case VANTKIT_LOGIN_AUTOLOGIN when isAutomaticReplaced:
                GameLog.Log("The answer to the automatic login is ignored, because another login was requested after it.");
                break;
            case VANTKIT_LOGIN_LOGIN:
                loginDeadline = double.MaxValue;
                isAutomaticReplaced = isLoggedIn && !isAutomatic;
                mLoginRet = result;
                if (isLoggedIn) BeginSession(result);
                else facade.SendMessageCommand("SDK_EMPOWER_FAIL");
                break;
            case VANTKIT_LOGIN_AUTOLOGIN when isLoggedIn:
                loginDeadline = double.MaxValue;
                mLoginRet = result;
                VantkitModulManager.Instance.mVantkitNotice.LoadNotices(result.Channel ?? "");
                BeginSession(result);
                break;
            case VANTKIT_LOGIN_AUTOLOGIN or VANTKIT_METHODNAMEID_UNDEFINE:
                if (isAutomatic) loginDeadline = double.MaxValue;
                facade.SendMessageCommand("SDK_AUTOLOGIN_FAIL");
                break;
            case VANTKIT_LOGIN_BIND when result.RetCode == VantkitError.SUCCESS && result.Channel == ClientSettings.Current.RegionalChannel:
                VantkitExtend.Invoke(result.Channel, "resetGuest", "");
                break;
        }
    }

    /// <summary>Starts the services that need the player's account, and then notifies the scripts.</summary>
    private void BeginSession(VantkitLoginRet result)
    {
        var modules = VantkitModulManager.Instance;
        string openId = result.OpenId!;
        var account = PlayerAccount.Current;
        if (mLoginData?.openID != openId) account.Picture = null;
        mLoginData = new LoginData(openId, result.Token!, result.ChannelId, result.Channel ?? "");
        account.OpenId = openId;
        account.Name = result.UserName;
        account.Channel = result.ChannelId;
        account.RegistrationChannel = NumberOf(result.RegChannelDis, "registration");
        account.InstallationChannel = NumberOf(VantkitTools.GetConfigChannel(), "installation");
        account.GameCentre = VantkitGameCenterType();
        Report("REPORT_END_AUTH", openId);
        modules.mVantkitModuleDir.Init(result);
        modules.nimbrelQueueService.Init(result);
        Facade.GetManager<ChorvoxManager>().OrNull()?.ChorvoxInit(openId, VoiceTimeout);
        if (!string.IsNullOrEmpty(result.PictureUrl)) UICoroutineManager.instance.RunCoroutine(FetchPicture(result.PictureUrl, mLoginData));
        facade.SendMessageCommand("SDK_LOGIN_SUCCESS", result.ToJsonString());
    }

    private static int NumberOf(string? channel, string what)
    {
        if (int.TryParse(channel, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number)) return number;
        GameLog.LogWarning($"The channel of the {what}, \"{channel}\", is not a number.");
        return 0;
    }

    /// <summary>Downloads the player's avatar image. It is discarded if another login succeeds meanwhile.</summary>
    private IEnumerator FetchPicture(string address, LoginData login)
    {
        using var call = WebCall.Get(address);
        yield return call.Send();
        if (mLoginData == login && call.Error is null && Texture2D.Decode(call.Data.Span) is { } picture) PlayerAccount.Current.Picture = picture;
    }

    private static void Report(string name, string openId) => VantkitModulManager.Instance.mVantkitReport
        .ReportEvent(name, new Dictionary<string, string> { ["uesrId"] = openId }, ReportChannel, true);

    private void OnLoginBaseRetEvent(VantkitBaseRet result)
    {
        GameLog.Log("OnBaseRetNotify in Login");
        if (result.MethodNameId == VANTKIT_LOGIN_WAKEUP) HandleLaunch(result.RetCode);
        else if (result.MethodNameId == VANTKIT_LOGIN_LOGOUT) facade.SendMessageCommand("SDK_LOGOUT_SUCCESS");
    }

    /// <summary>
    /// Handles a launch by another application that passes its account. Notifies the scripts if the player must log in or choose an account.
    /// </summary>
    /// <param name="code">How that account compares with the current one, as a code of <see cref="VantkitError"/>.</param>
    private void HandleLaunch(int code)
    {
        switch (code)
        {
            case VantkitError.SUCCESS:
                GameLog.Log(AccountTag, LogTexts.SameTicket);
                break;
            case VantkitError.LOGIN_URL_USER_LOGIN:
                // The kit now logs in automatically, with the account that was passed.
                isAutomaticReplaced = false;
                GameLog.Log(AccountTag, LogTexts.NewTicket);
                break;
            case VantkitError.LOGIN_NEED_LOGIN:
                GameLog.Log(AccountTag, LogTexts.NoValidTicket);
                facade.SendMessageCommand("SDK_LOGOUT_SUCCESS");
                break;
            case VantkitError.LOGIN_NEED_SELECT_ACCOUNT:
                GameLog.Log(AccountTag, LogTexts.ChooseAccount);
                facade.SendMessageCommand("SDK_LOGIN_NEED_SELECT_ACCOUNT");
                break;
            case VantkitError.LOGIN_ACCOUNT_REFRESH:
                GameLog.Log(AccountTag, LogTexts.TicketRefreshed);
                break;
        }

        GameLog.Log($"{AccountTag}:---{code}");
    }

    private static void OnExtendRetEvent(VantkitExtendRet result) => GameLog.Log($"Answer of {result.ExtendMethodName}.");

    // ---- Game centres ----------------------------------------------------------------------------------------

    /// <summary>Returns the id of the login's channel if the player opened the game from the game centre of that channel; otherwise 0.</summary>
    public int VantkitGameCenterType()
    {
        int channel = mLoginRet?.ChannelId ?? 0;
        return (channel == 1 ? GetMirrinGameCenter() : GetZoffaGameCenter()) ? channel : 0;
    }

    private bool GetMirrinGameCenter() => ReadLaunchParameter("_mirrinobject_message_ext") == "Mirrin_GameCenter";

    private bool GetZoffaGameCenter() => ReadLaunchParameter("launchfrom") == "zf_gamecenter";

    /// <summary>Returns a parameter that was passed by the application that opened the game; null without one.</summary>
    private string? ReadLaunchParameter(string key)
    {
        if (string.IsNullOrEmpty(mLoginRet?.ExtraJson)) return null;
        try
        {
            using var extra = JsonDocument.Parse(mLoginRet.ExtraJson);
            if (!extra.RootElement.TryGetProperty("params", out var text)) return null;
            using var parameters = JsonDocument.Parse(text.GetString() ?? "{}");
            return parameters.RootElement.TryGetProperty(key, out var value) ? value.GetString() : null;
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            GameLog.LogWarning($"The launch parameters can't be parsed: {exception.Message}");
            return null;
        }
    }
}
