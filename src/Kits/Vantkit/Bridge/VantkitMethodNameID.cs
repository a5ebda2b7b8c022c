/*
 * Numbers the operations so that VantkitMessageCenter can route an answer by its id alone.
 * OnVantkitRet singles out a few ids that it handles at once and queues the rest; ParaseDelegate
 * then picks the handler. Many of its cases are ranges between two of these constants, so the
 * numeric order matters as much as the names: an id added or moved inside a range silently gets
 * that range's handler and its type of answer.
 */
namespace Nimbrel.Vantkit;

/// <summary>The ids by which the account kit's answers name the operation that they belong to.</summary>
public static class VantkitMethodNameID
{
    /// <summary>
    /// Matches no case of the dispatch, so an answer with this id is logged and raises no event.
    /// </summary>
    public const int VANTKIT_METHODNAMEID_UNDEFINE = 0;

    /// <summary>
    /// Starts the range up to VANTKIT_LOGIN_QUERYUSERINFO (111 to 116) that goes to OnLoginRet; the
    /// later login ids are listed there one by one.
    /// </summary>
    public const int VANTKIT_LOGIN_AUTOLOGIN = 111;
    public const int VANTKIT_LOGIN_LOGIN = 112;
    public const int VANTKIT_LOGIN_BIND = 113;
    /// <summary>
    /// Inside the login range, yet OnVantkitRet logs it as an error and returns before queueing, so
    /// it raises no event.
    /// </summary>
    public const int VANTKIT_LOGIN_GETLOGINRESULT = 114;
    public const int VANTKIT_LOGIN_SWITCHUSER = 115;
    public const int VANTKIT_LOGIN_QUERYUSERINFO = 116;
    public const int VANTKIT_LOGIN_LOGOUT = 117;
    public const int VANTKIT_LOGIN_LOGINWITHCONFIRMCODE = 118;
    /// <summary>
    /// OnVantkitRet keeps this answer's JSON for GetWakeUpLoginRet and also queues it, so
    /// OnLoginBaseRet still receives it.
    /// </summary>
    public const int VANTKIT_LOGIN_WAKEUP = 119;
    public const int VANTKIT_LOGIN_SCHEME = 120;
    public const int VANTKIT_LOGIN_RESETGUEST = 121;
    public const int VANTKIT_LOGIN_QRCODE = 122;
    public const int VANTKIT_LOGIN_LOGINUI = 123;
    public const int VANTKIT_LOGIN_CONNECT = 124;
    public const int VANTKIT_LOGIN_UNCONNECT = 125;
    public const int VANTKIT_LOGIN_GETCONNECTRESULT = 126;
    public const int VANTKIT_LOGIN_BINDUI = 127;
    public const int VANTKIT_LOGIN_CANBIND = 128;

    public const int VANTKIT_FRIEND_SHARE = 211;
    public const int VANTKIT_FRIEND_SEND_MESSAGE = 212;
    /// <summary>
    /// Has its own handler, OnFriendQueryFriend. Its case must stay before the range 211 to 214,
    /// which contains it.
    /// </summary>
    public const int VANTKIT_FRIEND_QUERY_FRIEND = 213;
    public const int VANTKIT_FRIEND_ADD_FRIEND = 214;

    public const int VANTKIT_GROUP_CREATE = 311;
    public const int VANTKIT_GROUP_BIND = 312;
    public const int VANTKIT_GROUP_GET_GROUP_LIST = 313;
    public const int VANTKIT_GROUP_GET_GROUP_STATE = 314;
    public const int VANTKIT_GROUP_JOIN = 315;
    public const int VANTKIT_GROUP_UNBIND = 316;
    public const int VANTKIT_GROUP_REMIND_TO_BIND = 317;
    public const int VANTKIT_GROUP_SEND_GROUP_MESSAGE = 318;
    public const int VANTKIT_GROUP_GET_GROUP_RELATION = 319;

    public const int VANTKIT_WEBVIEW_CLOSE = 411;
    public const int VANTKIT_WEBVIEW_GET_ENCODE_URL = 412;
    /// <summary>
    /// Dispatched at once on the calling thread, not queued like its neighbours in the range 411 to
    /// 415.
    /// </summary>
    public const int VANTKIT_WEBVIEW_JS_CALL = 413;
    public const int VANTKIT_WEBVIEW_JS_SHARE = 414;
    public const int VANTKIT_WEBVIEW_JS_SEND_MESSAGE = 415;

    public const int VANTKIT_PUSH_REGISTER_PUSH = 511;
    public const int VANTKIT_PUSH_UNREGISTER_PUSH = 512;
    public const int VANTKIT_PUSH_SET_TAG = 513;
    public const int VANTKIT_PUSH_DELETE_TAG = 514;
    /// <summary>
    /// Starts the inner range 515 to 519 for OnPushRet, which is tested before the outer range 511
    /// to 521 for OnPushBaseRet. So 516 goes to OnPushRet, while 514 and 520 go to OnPushBaseRet.
    /// </summary>
    public const int VANTKIT_PUSH_ADD_LOCAL_NOTIFICATION = 515;
    public const int VANTKIT_PUSH_CLEAR_LOCAL_NOTIFICATION = 516;
    public const int VANTKIT_PUSH_NOTIFICAITON_CALLBACK = 517;
    public const int VANTKIT_PUSH_NOTIFICATION_SHOW = 518;
    public const int VANTKIT_PUSH_NOTIFICATION_CLICK = 519;
    public const int VANTKIT_PUSH_SET_ACCOUNT = 520;
    public const int VANTKIT_PUSH_DELETE_ACCOUNT = 521;

    public const int VANTKIT_NOTICE_LOAD_DATA = 611;

    public const int VANTKIT_GAME_SETUP = 711;
    public const int VANTKIT_GAME_SHOW_LEADER_BOARD = 712;
    public const int VANTKIT_GAME_SET_SCORE = 713;
    public const int VANTKIT_GAME_SHOW_ACHIEVEMENT = 714;
    public const int VANTKIT_GAME_UNLOCK_ACHIEVE = 715;

    public const int VANTKIT_TOOLS_OPEN_DEEPLINK = 911;
    public const int VANTKIT_TOOLS_FREE_FLOW = 913;

    /// <summary>
    /// This id and the next are answered synchronously: OnVantkitRet returns the text from
    /// VantkitCrash to its caller and queues nothing.
    /// </summary>
    public const int VANTKIT_CRASH_CALLBACK_EXTRA_DATA = 1011;
    public const int VANTKIT_CRASH_CALLBACK_EXTRA_MESSAGE = 1012;

    public const int VANTKIT_EXTEND = 1111;

    public const int VANTKIT_LBS_GETLOCATION = 1211;
    public const int VANTKIT_LBS_CLEARLOCATION = 1212;
    public const int VANTKIT_LBS_GETNEARBY = 1213;
    public const int VANTKIT_LBS_GETIPINFO = 1214;

    public const int VANTKIT_ACCOUNT_VERIFY_CODE = 1311;
    public const int VANTKIT_ACCOUNT_RESET_PASSWORD = 1312;
    public const int VANTKIT_ACCOUNT_MODIFY = 1313;
    /// <summary>
    /// Excluded from the range 1311 to 1317 that goes to VantkitAccount.OnAccountRet, so it does
    /// not raise AccountEvent.
    /// </summary>
    public const int VANTKIT_ACCOUNT_LOGIN_WITH_CODE = 1314;
    public const int VANTKIT_ACCOUNT_REGISTER_STATUS = 1315;
    public const int VANTKIT_ACCOUNT_VERIFY_CODE_STATUS = 1316;
    public const int VANTKIT_ACCOUNT_GET_RECEIVE_EMAIL = 1317;
}
