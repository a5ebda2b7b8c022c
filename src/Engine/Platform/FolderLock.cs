namespace Engine.Platform;

/// <summary>Prevents two clients from using the same data folder. The lock is released when the process ends, even after a crash.</summary>
public static class FolderLock
{
    /// <summary>The locked file. Its length is 1 while a client runs, and 0 after an orderly end.</summary>
    private static FileStream? held;

    /// <summary>Whether the last client in this folder has crashed or was killed. Known after <see cref="Take"/>.</summary>
    public static bool WasAbandoned { get; private set; }

    public static void Take(string folder)
    {
        try
        {
            held = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            WasAbandoned = held.Length > 0;
            held.SetLength(1);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new PlatformException(FileProblem.IsBusy(exception)
                ? $"The game runs already, with its data in {folder}. Close it first."
                : FileProblem.Explain(exception, folder));
        }
    }

    /// <summary>Records an orderly end for the next client in this folder. The lock stays until the process ends.</summary>
    public static void MarkEnd() => held?.SetLength(0);
}
