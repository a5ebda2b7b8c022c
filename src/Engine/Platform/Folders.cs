namespace Engine.Platform;

/// <summary>The program's folders. All but <see cref="Program"/> can be changed before their first use.</summary>
public static class Folders
{
    private static readonly string name = AppDomain.CurrentDomain.FriendlyName.ToLowerInvariant();

    private static string? lasting;
    private static string? cache;
    private static string? packaged;

    /// <summary>The folder for persistent data: settings, downloads, logs. Clients that run at the same time need separate ones.</summary>
    public static string Lasting
    {
        get => lasting ??= Create("DATA", "XDG_DATA_HOME", ".local/share");
        set => lasting = Directory.CreateDirectory(value).FullName;
    }

    /// <summary>The folder for data that can be computed again.</summary>
    public static string Cache
    {
        get => cache ??= Create("CACHE", "XDG_CACHE_HOME", ".cache");
        set => cache = Directory.CreateDirectory(value).FullName;
    }

    /// <summary>The folder of the program itself, with its built-in resources.</summary>
    public static string Program { get; } = Path.TrimEndingDirectorySeparator(AppContext.BaseDirectory);

    /// <summary>The folder of the files that come with the game. Read them through <see cref="PackagedFiles"/>.</summary>
    public static string Packaged
    {
        get => packaged ??= Path.GetFullPath(Own("FILES") ?? Path.Combine(Program, "game"));
        set => packaged = Path.GetFullPath(value);
    }

    /// <summary>Deletes a folder with its content, if it exists.</summary>
    public static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    /// <summary>Creates the data or cache folder of the game, by default within the user's standard folder. VELMORA_DATA and VELMORA_CACHE can
    /// name another one.</summary>
    /// <param name="ownVariable">"DATA" or "CACHE".</param>
    /// <param name="userVariable">The environment variable that names the user's standard folder.</param>
    /// <param name="userFolder">The standard folder if that variable isn't set, relative to the home folder.</param>
    private static string Create(string ownVariable, string userVariable, string userFolder)
    {
        string home = Environment.GetEnvironmentVariable(userVariable) is { Length: > 0 } set
            ? set
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), userFolder);
        string folder = Own(ownVariable) ?? Path.Combine(home, name);
        try
        {
            return CreatePrivate(folder, isDefault: Own(ownVariable) is null);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new PlatformException($"The folder {folder} can't be made. Set {OwnName(ownVariable)} to one that can.");
        }
    }

    /// <summary>Creates a folder that only the player can access, since the login session is stored there.</summary>
    /// <param name="isDefault">Whether it is the default folder. An existing folder that the user chose keeps its access rights.</param>
    private static string CreatePrivate(string folder, bool isDefault)
    {
        if (OperatingSystem.IsWindows()) return Directory.CreateDirectory(folder).FullName;
        const UnixFileMode mode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        if (isDefault && Directory.Exists(folder)) File.SetUnixFileMode(folder, mode);
        return Directory.CreateDirectory(folder, mode).FullName;
    }

    private static string? Own(string variable) => Environment.GetEnvironmentVariable(OwnName(variable)) is { Length: > 0 } set ? set : null;

    /// <summary>Returns the name of the environment variable for "DATA", "CACHE" or "FILES". All games share these variables.</summary>
    private static string OwnName(string variable) => $"VELMORA_{variable}";
}
