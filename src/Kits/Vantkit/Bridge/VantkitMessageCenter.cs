using System.Globalization;
using System.Text;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace Nimbrel.Vantkit;

/// <summary>Queues the account kit's answers from any thread, and raises their events on the main thread, one per frame.</summary>
/// <remarks>The platform finds the component's game object by name, and sends messages to it.</remarks>
public sealed class VantkitMessageCenter : Behaviour
{
    private const string Separator = "@&@";

    private static readonly Lock queueLock = new();
    private static readonly Queue<RetArgsWrapper> resultQueue = new(10);
    private static VantkitMessageCenter? instance;

    /// <summary>The last login with which another application launched the game, as JSON; empty if there is none.</summary>
    private static volatile string wakeUpLoginRet = "";

    public static VantkitMessageCenter Instance
    {
        get
        {
            if (instance) return instance!;
            var host = new GameObject(nameof(VantkitMessageCenter));
            GameObject.KeepAcrossScenes(host);
            instance = host.AddComponent<VantkitMessageCenter>();
            VantkitLog.Log($"VantkitMessageCenter  instance={instance}");
            return instance;
        }
    }

    public void Init()
    {
        Vantkit.Adapter.setHostCallback(OnVantkitRet);
        VantkitLog.Log("The callback of the adapter is set.");
    }

    public static VantkitLoginRet? GetWakeUpLoginRet()
    {
        string json = wakeUpLoginRet;
        VantkitLog.Log($"GetWakeUpLoginRet, wakeUpLoginRet= {json}");
        return json.Length > 0 ? JsonSerializable.Read<VantkitLoginRet>(json) : null;
    }

    public static void ClearWakeUpLoginRet() => wakeUpLoginRet = "";

    // ---- Receiving -------------------------------------------------------------------------------------------

    /// <summary>
    /// Receives an answer of the kit on any thread, and queues it for the main thread. Only calls from web pages and requests for the text of a
    /// crash report are handled at once.
    /// </summary>
    /// <returns>The text for the crash report; empty for all other answers.</returns>
    public static string OnVantkitRet(int methodId, string ret)
    {
        VantkitLog.Log($"OnVantkitRet, the methodId is ( {methodId} )  ret=\n {ret}");
        var result = new RetArgsWrapper(methodId, ret);
        switch (methodId)
        {
            case VANTKIT_LOGIN_GETLOGINRESULT:
                VantkitLog.LogError(nameof(VANTKIT_LOGIN_GETLOGINRESULT));
                return "";
            case VANTKIT_WEBVIEW_JS_CALL:
                ParaseDelegate(result);
                return "";
            case VANTKIT_CRASH_CALLBACK_EXTRA_DATA or VANTKIT_CRASH_CALLBACK_EXTRA_MESSAGE:
                return SynchronousDelegate(result);
            case VANTKIT_LOGIN_WAKEUP:
                wakeUpLoginRet = ret;
                break;
        }

        lock (queueLock) resultQueue.Enqueue(result);
        return "";
    }

    /// <summary>Called by the platform, with the login, when another application has launched the game.</summary>
    public static void OnWakeLogin(string result)
    {
        VantkitLog.Log($"OnWakeLogin, result= {result}");
        TakeHostMessage(result);
    }

    /// <summary>Called by the platform with an answer of the account kit, encoded in Base64.</summary>
    public static void OnVantkitMessage(string result)
    {
        string text;
        try
        {
            text = Encoding.UTF8.GetString(Convert.FromBase64String(result));
        }
        catch (FormatException exception)
        {
            VantkitLog.LogFailure(nameof(OnVantkitMessage), exception);
            return;
        }

        VantkitLog.Log($"OnVantkitMessage, result= {text}");
        TakeHostMessage(text);
    }

    private static void TakeHostMessage(string text)
    {
        int end = text.IndexOf(Separator, StringComparison.Ordinal);
        if (end > 0 && int.TryParse(text.AsSpan(0, end), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int id))
            OnVantkitRet(id, text[(end + Separator.Length)..]);
        else VantkitLog.LogError($"Error Result, resultJson={text}");
    }

    // ---- Dispatch on the main thread -------------------------------------------------------------------------

    protected override void OnFrame()
    {
        RetArgsWrapper? result;
        lock (queueLock)
        {
            // Dispatched below, outside the lock: a handler may be slow, and the kit's threads must not wait for it.
            if (!resultQueue.TryDequeue(out result)) return;
        }

        try
        {
            ParaseDelegate(result);
        }
        catch (Exception exception)
        {
            VantkitLog.LogError($"{exception.Message}   \n{exception.StackTrace}");
        }
    }

    /// <summary>Discards the queued answers: they are not meant for the next game in this process.</summary>
    protected override void OnDestroy()
    {
        lock (queueLock) resultQueue.Clear();
    }

    private static void ParaseDelegate(RetArgsWrapper result)
    {
        string json = result.RetJson;
        VantkitLog.Log($"the methodId is ( {result.MethodId} ) and json=\n {json}");
        switch (result.MethodId)
        {
            case (>= VANTKIT_LOGIN_AUTOLOGIN and <= VANTKIT_LOGIN_QUERYUSERINFO) or VANTKIT_LOGIN_LOGINWITHCONFIRMCODE or VANTKIT_LOGIN_LOGINUI or VANTKIT_LOGIN_BINDUI:
                VantkitLogin.OnLoginRet(json);
                break;
            case VANTKIT_LOGIN_LOGOUT or VANTKIT_LOGIN_WAKEUP or VANTKIT_LOGIN_SCHEME or VANTKIT_LOGIN_RESETGUEST or VANTKIT_LOGIN_CANBIND:
                VantkitLogin.OnLoginBaseRet(json);
                break;
            case VANTKIT_LOGIN_CONNECT or VANTKIT_LOGIN_GETCONNECTRESULT:
                VantkitLogin.OnConnectRet(json);
                break;
            case VANTKIT_FRIEND_QUERY_FRIEND:
                VantkitFriend.OnFriendQueryFriend(json);
                break;
            case >= VANTKIT_FRIEND_SHARE and <= VANTKIT_FRIEND_ADD_FRIEND:
                VantkitFriend.OnFriendMessage(json);
                break;
            case >= VANTKIT_GROUP_CREATE and <= VANTKIT_GROUP_GET_GROUP_RELATION:
                VantkitGroup.OnGroupRet(json);
                break;
            case >= VANTKIT_WEBVIEW_CLOSE and <= VANTKIT_WEBVIEW_JS_SEND_MESSAGE:
                VantkitWebView.OnWebViewRet(json);
                break;
            case >= VANTKIT_PUSH_ADD_LOCAL_NOTIFICATION and <= VANTKIT_PUSH_NOTIFICATION_CLICK:
                VantkitPush.OnPushRet(json);
                break;
            case >= VANTKIT_PUSH_REGISTER_PUSH and <= VANTKIT_PUSH_DELETE_ACCOUNT:
                VantkitPush.OnPushBaseRet(json);
                break;
            case VANTKIT_NOTICE_LOAD_DATA:
                VantkitNotice.OnNoticeRet(json);
                break;
            case >= VANTKIT_GAME_SETUP and <= VANTKIT_GAME_UNLOCK_ACHIEVE:
                VantkitGame.OnGameRet(json);
                break;
            case VANTKIT_TOOLS_OPEN_DEEPLINK:
                VantkitTools.OnToolsRet(json);
                break;
            case VANTKIT_TOOLS_FREE_FLOW:
                VantkitTools.OnToolsFreeFlowRet(json);
                break;
            case VANTKIT_EXTEND:
                VantkitExtend.OnExtendRet(json);
                break;
            case VANTKIT_LBS_GETLOCATION:
                VantkitLBS.OnLBSLocationRet(json);
                break;
            case VANTKIT_LBS_CLEARLOCATION:
                VantkitLBS.OnLBSBaseRet(json);
                break;
            case VANTKIT_LBS_GETNEARBY:
                VantkitLBS.OnLBSRelationRet(json);
                break;
            case VANTKIT_LBS_GETIPINFO:
                VantkitLBS.OnLBSIPInfoRet(json);
                break;
            case >= VANTKIT_ACCOUNT_VERIFY_CODE and <= VANTKIT_ACCOUNT_GET_RECEIVE_EMAIL and not VANTKIT_ACCOUNT_LOGIN_WITH_CODE:
                VantkitAccount.OnAccountRet(json);
                break;
        }
    }

    private static string SynchronousDelegate(RetArgsWrapper result)
    {
        VantkitLog.Log($"the methodId is ( {result.MethodId} ) and json=\n {result.RetJson}");
        return result.MethodId switch
        {
            VANTKIT_CRASH_CALLBACK_EXTRA_DATA => VantkitCrash.OnCrashCallbackData(result.RetJson),
            VANTKIT_CRASH_CALLBACK_EXTRA_MESSAGE => VantkitCrash.OnCrashCallbackMessage(result.RetJson),
            _ => "",
        };
    }
}
