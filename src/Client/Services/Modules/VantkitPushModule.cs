/*
 * Forwards push calls to the kit, each public method to one kit method with unchanged arguments.
 * The base constructor subscribes one empty handler to both push events, and OnDestroy removes it
 * again. No outcome is reported back, so a caller can't learn from this class whether a request
 * succeeded.
 */
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Registers for push notifications, and schedules local ones. The results are ignored.</summary>
public sealed class VantkitPushModule : VantkitModuleBase
{
    protected override void RegisterLoginObserver()
    {
        VantkitPush.PushBaseRetEvent += OnPushRetEvent;
        VantkitPush.PushNotificationEvent += OnPushRetEvent;
    }

    /// <summary>
    /// Must mirror RegisterLoginObserver: a subscription added there needs its removal here, or the
    /// kit keeps the handler.
    /// </summary>
    protected override void UnregisterLoginObserver()
    {
        VantkitPush.PushBaseRetEvent -= OnPushRetEvent;
        VantkitPush.PushNotificationEvent -= OnPushRetEvent;
    }

    public void Register(string channel, string account) => VantkitPush.RegisterPush(channel, account);

    public void UnRegister(string channel) => VantkitPush.UnregisterPush(channel);

    public void SetTag(string channel, string tag) => VantkitPush.SetTag(channel, tag);

    public void DeleteTag(string channel, string tag) => VantkitPush.DeleteTag(channel, tag);

    public void SetAccount(string channel, string account) => VantkitPush.SetAccount(channel, account);

    public void DeleteAccount(string channel, string account) => VantkitPush.DeleteAccount(channel, account);

    public void AddLocalNotify(string pushType, VantkitLocalNotification notification) => VantkitPush.AddLocalNotification(pushType, notification);

    public void ClearLocalNotify(string channel) => VantkitPush.ClearLocalNotifications(channel);

    /// <summary>
    /// Static and empty, so it needs no state of the module; one method fits both events.
    /// </summary>
    private static void OnPushRetEvent(VantkitBaseRet result)
    {
    }
}
