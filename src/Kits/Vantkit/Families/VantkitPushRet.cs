namespace Nimbrel.Vantkit;

/// <summary>A notification that arrived, was shown or was clicked.</summary>
public class VantkitPushRet : VantkitBaseRet
{
    [Wire("type")] public int Type { get; set; }

    [Wire("notification")] public string? Notification { get; set; }
}
