/*
 * Manages push registration, tags, accounts and local notifications for a given channel. The
 * public methods pass a log text, an adapter name and the arguments to Vantkit.Call and return
 * nothing. Answers enter as JSON through the two internal methods, which hand it to Vantkit.Raise
 * with one of the two events.
 */
namespace Nimbrel.Vantkit;

/// <summary>Push notifications of a service, and local notifications, which the device shows by itself.</summary>
public static class VantkitPush
{
    public static event OnVantkitRetEventHandler<VantkitBaseRet>? PushBaseRetEvent;
    /// <summary>
    /// Has its own type because VantkitPushRet adds the kind of event and the notification to the
    /// base fields.
    /// </summary>
    public static event OnVantkitRetEventHandler<VantkitPushRet>? PushNotificationEvent;

    public static void RegisterPush(string channel, string account) =>
        Vantkit.Call($"RegisterPush channel={channel} account={account}", "registerPushAdapter", [channel, account]);

    public static void UnregisterPush(string channel) => Vantkit.Call($"UnregisterPush channel={channel}", "unregisterPushAdapter", [channel]);

    public static void SetTag(string channel, string tag) => Vantkit.Call($"SetTag channel={channel} tag={tag}", "setTagAdapter", [channel, tag]);

    public static void DeleteTag(string channel, string tag) => Vantkit.Call($"DeleteTag channel={channel} tag={tag}", "deleteTagAdapter", [channel, tag]);

    public static void SetAccount(string channel, string account) =>
        Vantkit.Call($"SetAccount channel={channel} account={account}", "setAccountAdapter", [channel, account]);

    public static void DeleteAccount(string channel, string account) =>
        Vantkit.Call($"DeleteAccount channel={channel} account={account}", "deleteAccountAdapter", [channel, account]);

    /// <summary>
    /// The adapter gets text, not the object, so localNotification must not be null when ToString
    /// is called on it.
    /// </summary>
    public static void AddLocalNotification(string channel, VantkitLocalNotification localNotification) => Vantkit.Call(
        $"AddLocalNotification channel={channel} localNotificationJson={localNotification}",
        "addLocalNotificationAdapter", [channel, localNotification.ToString()]);

    /// <summary>
    /// Takes only the channel, so it cannot pick out a single notification.
    /// </summary>
    public static void ClearLocalNotifications(string channel) =>
        Vantkit.Call($"ClearLocalNotifications channel={channel}", "clearLocalNotificationsAdapter", [channel]);

    internal static void OnPushBaseRet(string json) => Vantkit.Raise(json, PushBaseRetEvent);

    internal static void OnPushRet(string json) => Vantkit.Raise(json, PushNotificationEvent);
}
