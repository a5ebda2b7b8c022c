namespace KX.Manager;

/// <summary>Remembers for the update kit which package was installed last.</summary>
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
