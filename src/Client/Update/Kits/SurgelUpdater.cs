namespace KX.Manager;

/// <summary>What the update kit has to know of the package. This build has no kit, so nothing is kept.</summary>
public class SurgelUpdater
{
    /// <summary>What the kit calls this channel, and where it asks.</summary>
    public static uint surgelChannelId;
    public static string gameUpdateUrl = "";

    public static SurgelUpdater Instance { get; } = new();

    public bool isNewAPK() => false;

    public void SetAppVer()
    {
    }
}
