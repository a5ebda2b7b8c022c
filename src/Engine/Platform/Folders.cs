namespace Engine.Platform;

/// <summary>Where the program keeps and finds its files. Each folder can be moved before it is first used.</summary>
public static class Folders
{
    private static readonly string name = AppDomain.CurrentDomain.FriendlyName.ToLowerInvariant();

    private static string? lasting;
    private static string? cache;
    private static string? packaged;

    /// <summary>What must survive: settings, downloads, logs. Two clients that run at once need one each.</summary>
    public static string Lasting
    {
        get => lasting ??= Create("DATA", "XDG_DATA_HOME", ".local/share");
        set => lasting = Directory.CreateDirectory(value).FullName;
    }

    /// <summary>What can be fetched or computed again.</summary>
    public static string Cache
    {
        get => cache ??= Create("CACHE", "XDG_CACHE_HOME", ".cache");
        set => cache = Directory.CreateDirectory(value).FullName;
    }

    /// <summary>The program itself, with its built-in resources.</summary>
    public static string Program { get; } = Path.TrimEndingDirectorySeparator(AppContext.BaseDirectory);

    /// <summary>The files that come with the game; read through <see cref="PackagedFiles"/>.</summary>
    public static string Packaged
    {
        get => packaged ??= Path.GetFullPath(Own("FILES") ?? Path.Combine(Program, "game"));
        set => packaged = Path.GetFullPath(value);
    }

    /// <summary>Deletes a folder with all that is in it, if it is there.</summary>
    public static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    /// <summary>The program's own variable if it is set, else the user's folder for such things.</summary>
    private static string Create(string ownVariable, string userVariable, string userFolder)
    {
        string home = Environment.GetEnvironmentVariable(userVariable) is { Length: > 0 } set
            ? set
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), userFolder);
        string folder = Own(ownVariable) ?? Path.Combine(home, name);
        try
        {
            return CreatePrivate(folder, isOwn: Own(ownVariable) is null);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new PlatformException($"The folder {folder} can't be made. Set {OwnName(ownVariable)} to one that can.");
        }
    }

    /// <summary>Only the player may look into it: sessions are kept there. A folder that somebody chose and that was there stays as it is.</summary>
    private static string CreatePrivate(string folder, bool isOwn)
    {
        if (OperatingSystem.IsWindows()) return Directory.CreateDirectory(folder).FullName;
        const UnixFileMode mode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        if (isOwn && Directory.Exists(folder)) File.SetUnixFileMode(folder, mode);
        return Directory.CreateDirectory(folder, mode).FullName;
    }

    private static string? Own(string variable) => Environment.GetEnvironmentVariable(OwnName(variable)) is { Length: > 0 } set ? set : null;

    /// <summary>VELMORA_DATA, VELMORA_CACHE, VELMORA_FILES: tools set them, whatever the game is called.</summary>
    private static string OwnName(string variable) => $"VELMORA_{variable}";
}
