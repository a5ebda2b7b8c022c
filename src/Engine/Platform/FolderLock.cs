namespace Engine.Platform;

/// <summary>Prevents two clients from using the same data folder. The lock is released when the process ends, even after a crash.</summary>
public static class FolderLock
{
    private static FileStream? held;

    public static void Take(string folder)
    {
        try
        {
            held = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new PlatformException(FileProblem.IsBusy(exception)
                ? $"The game runs already, with its data in {folder}. Close it first."
                : FileProblem.Explain(exception, folder));
        }
    }
}
