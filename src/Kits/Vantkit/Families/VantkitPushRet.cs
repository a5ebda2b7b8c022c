namespace Nimbrel.Vantkit;

/// <summary>An event of a push notification, such as its arrival, display or click.</summary>
public class VantkitPushRet : VantkitBaseRet
{
    [Wire("type")] public int Type { get; set; }

    [Wire("notification")] public string? Notification { get; set; }
}
