namespace KX.Manager;

/// <summary>Remembers for the update kit which package was installed last.</summary>
public class SurgelUpdater
{
    public static SurgelUpdater Instance { get; } = new();

    public bool isNewAPK() => false;

    public void SetAppVer()
    {
    }
}
