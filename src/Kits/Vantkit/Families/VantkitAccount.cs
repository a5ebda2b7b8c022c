/*
 * Sends account requests to the kit and raises one event for their answers. Each request hands
 * Vantkit.Call a log line, the name of an adapter operation and the arguments in an array; it
 * returns nothing, so the outcome comes only through AccountEvent. VantkitMessageCenter queues the
 * answer, and on a later frame passes its JSON to OnAccountRet. Subscribe before sending a
 * request, or its answer may find no handler.
 */
namespace Nimbrel.Vantkit;

/// <summary>Queries and changes accounts that a login channel manages itself. Requests are logged without their personal data.</summary>
public static class VantkitAccount
{
    /// <summary>
    /// Shared by the answers to all requests here, so a handler must tell them apart itself. Being
    /// static, it keeps its handlers referenced until they unsubscribe.
    /// </summary>
    public static event OnVantkitRetEventHandler<VantkitAccountRet>? AccountEvent;

    /// <param name="codeType">Defined by the channel, as are all other types and "extraJson". They are passed on to the account kit.</param>
    public static void RequestVerifyCode(string channel, string account, int codeType, int accountType, string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"RequestVerifyCode channel= {channel}", "requestVerifyCodeAdapter", [channel, account, codeType, accountType, langType, areaCode, extraJson]);

    /// <summary>
    /// The array carries no parameter names, only positions. The new password comes before the old
    /// one, and both are strings, so swapping them still compiles.
    /// </summary>
    public static void ResetPassword(
        string channel, int verifyType, string account, string password, string oldPassword, int accountType, int verifyCode,
        string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"ResetPassword channel= {channel}", "resetPasswordAdapter",
            [channel, verifyType, account, password, oldPassword, accountType, verifyCode, langType, areaCode, extraJson]);

    /// <summary>
    /// Parameters ending in "Modify" hold the new account's values, the others the current one's.
    /// The two codes are adjacent ints, so check their order at each call.
    /// </summary>
    public static void Modify(
        string channel, int verifyType, string account, int accountType, int verifyCode, int verifyCodeModify, string password,
        string accountModify, int accountTypeModify, string areaCodeModify, string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"Modify channel= {channel}", "modifyAdapter",
            [channel, verifyType, account, accountType, verifyCode, verifyCodeModify, password,
             accountModify, accountTypeModify, areaCodeModify, langType, areaCode, extraJson]);

    /// <summary>
    /// Takes the same arguments as GetReceiveEmail; only the adapter name tells the two requests
    /// apart.
    /// </summary>
    public static void GetRegisterStatus(string channel, string account, int accountType, string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"GetRegisterStatus channel= {channel}", "getRegisterStatusAdapter", [channel, account, accountType, langType, areaCode, extraJson]);

    /// <summary>
    /// Here verifyCode comes before codeType, whereas RequestVerifyCode has codeType before
    /// accountType; all are ints, so the compiler cannot catch a mix-up.
    /// </summary>
    public static void GetVerifyCodeStatus(
        string channel, string account, int accountType, int verifyCode, int codeType, string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"GetVerifyCodeStatusAdapter channel= {channel}", "getVerifyCodeStatusAdapter",
            [channel, account, accountType, verifyCode, codeType, langType, areaCode, extraJson]);

    public static void GetReceiveEmail(string channel, string account, int accountType, string langType, string areaCode, string extraJson) =>
        Vantkit.Call($"GetReceiveEmail channel= {channel}", "getReceiveEmailAdapter", [channel, account, accountType, langType, areaCode, extraJson]);

    /// <summary>Raises <see cref="AccountEvent"/> with the given answer.</summary>
    public static void onAccountEvent(VantkitAccountRet ret) => AccountEvent?.Invoke(ret);

    /// <summary>
    /// Reached from ParaseDelegate for ids 1311 to 1317 except 1314; for example, 1312 brings the
    /// answer to ResetPassword. AccountEvent is passed as null when nobody has subscribed.
    /// </summary>
    internal static void OnAccountRet(string json) => Vantkit.Raise(json, AccountEvent);
}
