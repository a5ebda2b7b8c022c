using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Nimbrel.Vantkit;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace Nimbrel.Local;

/// <summary>The local stand-in for the account kit, with users, notices and settings from files in the packaged folder "kits".</summary>
/// <remarks>Services that can't be simulated honestly, such as friends in another application, answer "not supported".</remarks>
public sealed class LocalAccountKit : IVantkitAdapter
{
    /// <summary>The functions of unsupported services by name, each with the id of the operation to which its answer belongs.</summary>
    private static readonly Dictionary<string, int> unsupported = new()
    {
        ["bindAdapter"] = VANTKIT_LOGIN_BIND,
        ["canBindAdapter"] = VANTKIT_LOGIN_CANBIND,
        ["connectAdapter"] = VANTKIT_LOGIN_CONNECT,
        ["unconnectAdapter"] = VANTKIT_LOGIN_UNCONNECT,
        ["loginWithConfirmcodeAdapter"] = VANTKIT_LOGIN_LOGINWITHCONFIRMCODE,
        ["resetGuestAdapter"] = VANTKIT_LOGIN_RESETGUEST,
        ["loginUIAdapter"] = VANTKIT_LOGIN_LOGINUI,
        ["bindUIAdapter"] = VANTKIT_LOGIN_BINDUI,
        ["requestVerifyCodeAdapter"] = VANTKIT_ACCOUNT_VERIFY_CODE,
        ["resetPasswordAdapter"] = VANTKIT_ACCOUNT_RESET_PASSWORD,
        ["modifyAdapter"] = VANTKIT_ACCOUNT_MODIFY,
        ["getRegisterStatusAdapter"] = VANTKIT_ACCOUNT_REGISTER_STATUS,
        ["getVerifyCodeStatusAdapter"] = VANTKIT_ACCOUNT_VERIFY_CODE_STATUS,
        ["getReceiveEmailAdapter"] = VANTKIT_ACCOUNT_GET_RECEIVE_EMAIL,
        ["shareAdapter"] = VANTKIT_FRIEND_SHARE,
        ["sendMessageAdapter"] = VANTKIT_FRIEND_SEND_MESSAGE,
        ["queryFriendsAdapter"] = VANTKIT_FRIEND_QUERY_FRIEND,
        ["addFriendAdapter"] = VANTKIT_FRIEND_ADD_FRIEND,
        ["openQuilletCenterAdapter"] = VANTKIT_WEBVIEW_CLOSE,
        ["createGroupAdapter"] = VANTKIT_GROUP_CREATE,
        ["bindGroupAdapter"] = VANTKIT_GROUP_BIND,
        ["getGroupListAdapter"] = VANTKIT_GROUP_GET_GROUP_LIST,
        ["getGroupStateAdapter"] = VANTKIT_GROUP_GET_GROUP_STATE,
        ["joinGroupAdapter"] = VANTKIT_GROUP_JOIN,
        ["unbindGroupAdapter"] = VANTKIT_GROUP_UNBIND,
        ["remindToBindGroupAdapter"] = VANTKIT_GROUP_REMIND_TO_BIND,
        ["sendGroupMessageAdapter"] = VANTKIT_GROUP_SEND_GROUP_MESSAGE,
        ["getGroupRelationAdapter"] = VANTKIT_GROUP_GET_GROUP_RELATION,
        ["setupAdapter"] = VANTKIT_GAME_SETUP,
        ["showLeaderBoardAdapter"] = VANTKIT_GAME_SHOW_LEADER_BOARD,
        ["setScoreAdapter"] = VANTKIT_GAME_SET_SCORE,
        ["showAchievementAdapter"] = VANTKIT_GAME_SHOW_ACHIEVEMENT,
        ["unlockAchievementAdapter"] = VANTKIT_GAME_UNLOCK_ACHIEVE,
        ["registerPushAdapter"] = VANTKIT_PUSH_REGISTER_PUSH,
        ["unregisterPushAdapter"] = VANTKIT_PUSH_UNREGISTER_PUSH,
        ["setTagAdapter"] = VANTKIT_PUSH_SET_TAG,
        ["deleteTagAdapter"] = VANTKIT_PUSH_DELETE_TAG,
        ["setAccountAdapter"] = VANTKIT_PUSH_SET_ACCOUNT,
        ["deleteAccountAdapter"] = VANTKIT_PUSH_DELETE_ACCOUNT,
        ["addLocalNotificationAdapter"] = VANTKIT_PUSH_ADD_LOCAL_NOTIFICATION,
        ["clearLocalNotificationsAdapter"] = VANTKIT_PUSH_CLEAR_LOCAL_NOTIFICATION,
        ["getLocationAdapter"] = VANTKIT_LBS_GETLOCATION,
        ["clearLocationAdapter"] = VANTKIT_LBS_CLEARLOCATION,
        ["getNearbyAdapter"] = VANTKIT_LBS_GETNEARBY,
        ["getIPInfoAdapter"] = VANTKIT_LBS_GETIPINFO,
    };

    /// <summary>The size in bytes at which <see cref="ReportFile"/> is renamed to "….last", and a new one begins.</summary>
    private const int MaxReportSize = 5_000_000;

    private readonly Dictionary<string, Func<string[], object?>> operations;
    private static readonly TaskQueue tasks = new();
    private readonly Lock reportLock = new();
    private readonly LogDeduplication repeatedExceptions = new();
    private readonly ConcurrentDictionary<string, string> changedSettings = [];
    private Func<int, string, string>? callback;
    private volatile string loginRet = "";
    private int noticeRequests;

    // Makes the program wait at its end, up to a second, until the last reports are written.
    static LocalAccountKit() => Application.Ended += tasks.Finish;

    public LocalAccountKit() => operations = new()
    {
        ["loginAdapter"] = texts => Enqueue(() => Login(VANTKIT_LOGIN_LOGIN, texts[0], UserNameFrom(texts[3]))),
        ["autoLoginAdapter"] = _ => Enqueue(AutoLogin),
        ["logoutAdapter"] = _ => Enqueue(Logout),
        ["queryUserInfoAdapter"] = _ => Enqueue(SendUserInfo),
        ["getLoginRetAdapter"] = _ => loginRet,
        ["getConnectRetAdapter"] = _ => null,
        ["switchUserAdapter"] = _ => false,

        ["loadNoticeDataAdapter"] = texts => LoadNotices(texts[0], texts[1]),

        ["getConfigAdapter"] = texts => Setting(texts[0]),
        ["getConfigChannelAdapter"] = _ => Setting("CHANNEL"),
        ["updateConfigAdapter"] = texts => ChangeSettings(texts[0]),

        ["reportInitAdapter"] = _ => true,
        ["reportEventAdapter"] = texts => Enqueue(() => Report($"{texts[2]} {texts[0]} {texts[1]}")),
        ["reportSetPushTokenAdapter"] = _ => null,
        ["logInfoAdapter"] = _ => null,
        ["setUserValueAdapter"] = _ => null,
        ["setUserIdAdapter"] = _ => null,
        ["hostCrashCallback"] = _ => null,
        // Written on the calling thread: after a crash, the program does not wait for other threads.
        ["reportExceptionAdapter"] = texts => ReportException($"{texts[1]}: {texts[2]}", texts[3]),

        ["openUrlAdapter"] = texts => OpenPage(texts[0], VANTKIT_WEBVIEW_CLOSE),
        ["openDeepLinkAdapter"] = texts => OpenPage(texts[0], VANTKIT_TOOLS_OPEN_DEEPLINK),
        ["getEncodeUrlAdapter"] = texts => Uri.TryCreate(texts[0], UriKind.Absolute, out var address) ? address.AbsoluteUri : "",
        ["callJSAdapter"] = _ => null,
        ["closeAdapter"] = _ => null,

        ["isAppInstalledAdapter"] = _ => false,
        ["convertShortUrlAdapter"] = _ => false,
        ["getFreeFlowInfoAdapter"] = _ => false,
        ["openSorquinWebViewAdapter"] = _ => null,
        ["reportSorquinAdapter"] = _ => null,
        ["showRatingAlertAdapter"] = _ => null,
        ["extendInvokeAdapter"] = _ => null,
    };

    /// <summary>The file with the last login, for the automatic login at the next start. It holds no token: every login creates a new one.</summary>
    private static string SessionFile => Path.Combine(Folders.Lasting, "account.json");

    /// <summary>The file to which the events and exceptions of the game are reported.</summary>
    private static string ReportFile => Path.Combine(Folders.Lasting, "reports.txt");

    public void setHostCallback(Func<int, string, string> callback) => this.callback = callback;

    public object? Call(string export, params object?[] arguments)
    {
        if (!unsupported.TryGetValue(export, out int id)) return operations[export](Array.ConvertAll(arguments, static argument => argument as string ?? ""));
        return Answer(id, VantkitError.NOT_SUPPORT);
    }

    // ---- Logging in ------------------------------------------------------------------------------------------

    /// <summary>
    /// Logs in a user and sends the answer. An entry in "users.json" may refuse the login with an error code. A name without an entry, such
    /// as a guest's, becomes a new user.
    /// </summary>
    /// <param name="id">The operation to answer.</param>
    private void Login(int id, string channel, string name)
    {
        var files = KitFiles.Read("users.json");
        var user = files["users"]?.AsArray()
            .FirstOrDefault(user => (string?)user!["user_name"] == name)?.DeepClone().AsObject() ?? [];
        if ((int?)user["retCode"] is { } refusal and not VantkitError.SUCCESS)
        {
            SendAnswer(id, user);
            return;
        }

        if ((int?)files["channels"]?[channel] is not { } channelId)
        {
            SendAnswer(id, Failure(VantkitError.EMPTY_CHANNEL));
            return;
        }

        long expires = DateTimeOffset.UtcNow.ToUnixTimeSeconds() + ((long?)files["token_lifetime"] ?? 0);
        user["user_name"] = name;
        user["openid"] ??= OpenIdOf(channel, name);
        user["token"] = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        user["token_expire_time"] = expires;
        user["channel"] = channel;
        user["channelid"] = channelId;
        user["reg_channel_dis"] ??= Setting("CHANNEL");
        loginRet = Complete(id, user);
        callback?.Invoke(id, loginRet);
        // Last, so that a full disk does not prevent the login.
        SaveSession(new JsonObject { ["user_name"] = name, ["channel"] = channel, ["expires"] = expires });
    }

    private void AutoLogin()
    {
        var session = KitFiles.ReadFile(SessionFile);
        if ((string?)session["channel"] is not { } channel) SendAnswer(VANTKIT_LOGIN_AUTOLOGIN, Failure(VantkitError.LOGIN_NO_CACHED_DATA));
        else if ((long?)session["expires"] <= DateTimeOffset.UtcNow.ToUnixTimeSeconds())
            SendAnswer(VANTKIT_LOGIN_AUTOLOGIN, Failure(VantkitError.LOGIN_CACHED_DATA_EXPIRED));
        else Login(VANTKIT_LOGIN_AUTOLOGIN, channel, (string?)session["user_name"] ?? "");
    }

    private void Logout()
    {
        loginRet = "";
        File.Delete(SessionFile);
        SendAnswer(VANTKIT_LOGIN_LOGOUT, []);
    }

    private void SendUserInfo() => SendAnswer(VANTKIT_LOGIN_QUERYUSERINFO, loginRet.Length > 0 ? KitFiles.Parse(loginRet) : Failure(VantkitError.NEED_LOGIN));

    private static void SaveSession(JsonObject session) => SafeFile.Write(SessionFile, Encoding.UTF8.GetBytes(session.ToJsonString()), isPrivate: true);

    /// <summary>Returns the name that the player entered, or else a guest name that belongs to this installation.</summary>
    private static string UserNameFrom(string extraJson) =>
        extraJson.Length > 0 && (string?)KitFiles.Parse(extraJson)["user_name"] is { Length: > 0 } name ? name : $"Guest {Device.UniqueId[..4]}";

    /// <summary>Returns the player's id, which depends only on channel and name, and so is the same on every machine.</summary>
    private static string OpenIdOf(string channel, string name) =>
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{channel}/{name}")), 0, 12);

    // ---- Notices, settings, reports, pages -------------------------------------------------------------------

    private string LoadNotices(string group, string language)
    {
        string request = $"notice-{++noticeRequests}";
        tasks.Run(() =>
        {
            var notices = KitFiles.Read("notices.json")["notice_list"]?.AsArray() ?? [];
            var matching = notices.Where(notice => Matches(notice!["notice_group"], group) && Matches(notice["language"], language));
            SendAnswer(VANTKIT_NOTICE_LOAD_DATA, new JsonObject
            {
                ["reqID"] = request,
                ["notice_list"] = new JsonArray([.. matching.Select(static notice => notice!.DeepClone())]),
            });
        });
        return request;
    }

    /// <summary>Whether the group or language that a notice names is the given one. A notice that names none is for all.</summary>
    private static bool Matches(JsonNode? wanted, string given) => wanted is null || (string?)wanted == given;

    private string Setting(string key) =>
        changedSettings.TryGetValue(key, out string? changed) ? changed : (string?)KitFiles.Read("settings.json")[key] ?? "";

    private bool ChangeSettings(string json)
    {
        foreach (var (key, value) in KitFiles.Parse(json)) changedSettings[key] = (string?)value ?? "";
        return true;
    }

    /// <summary>Appends a line with the time to the <see cref="ReportFile"/>. Thread-safe, since exceptions are reported from any thread.</summary>
    private object? Report(string line)
    {
        lock (reportLock)
        {
            if (new FileInfo(ReportFile) is { Exists: true, Length: > MaxReportSize }) File.Move(ReportFile, $"{ReportFile}.last", overwrite: true);
            File.AppendAllText(ReportFile, $"{DateTime.Now:s} {Secrets.MaskFields(line)}\n");
        }

        return null;
    }

    /// <summary>Reports an exception, but leaves out most repetitions: a script may fail in every frame.</summary>
    private object? ReportException(string text, string stackTrace)
    {
        lock (reportLock) return repeatedExceptions.Take(text) is { } line ? Report($"{line}\n{stackTrace}") : null;
    }

    /// <summary>
    /// Opens an http or https address in the browser, and answers whether that worked. Refuses all others: an address could also name a program.
    /// </summary>
    /// <param name="id">The operation to answer.</param>
    private object? OpenPage(string address, int id)
    {
        bool isPage = Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
        return Answer(id, isPage && Application.OpenAddress(address) ? VantkitError.SUCCESS : VantkitError.INVALID_ARGUMENT);
    }

    // ---- Answers ---------------------------------------------------------------------------------------------

    private object? Answer(int id, int code) => Enqueue(() => SendAnswer(id, Failure(code)));

    private object? Enqueue(Action answer)
    {
        tasks.Run(answer);
        return null;
    }

    private static JsonObject Failure(int code) => new() { ["retCode"] = code };

    private void SendAnswer(int id, JsonObject answer) => callback?.Invoke(id, Complete(id, answer));

    private static string Complete(int id, JsonObject answer)
    {
        answer["methodNameID"] = id;
        answer["retCode"] ??= VantkitError.SUCCESS;
        return answer.ToJsonString();
    }
}
