namespace Engine.Platform;

/// <summary>Says in a player's words why the program could not work with its files.</summary>
public static class FileProblem
{
    // The system's own numbers, which the exceptions carry on.
    private const int Busy = 11, Full = 28, ReadOnly = 30;

    /// <summary>Another program holds the file.</summary>
    public static bool IsBusy(Exception exception) => exception is IOException { HResult: Busy };

    /// <summary>The folder is at fault, so that trying again at once is no use.</summary>
    public static bool IsLasting(Exception? exception) => exception is UnauthorizedAccessException or IOException { HResult: Full or ReadOnly };

    /// <param name="exception">What was caught.</param>
    /// <param name="folder">Where the program wanted to write.</param>
    public static string Explain(Exception exception, string folder) => (IsLasting(exception.InnerException) ? exception.InnerException : exception) switch
    {
        IOException { HResult: Full } => $"The disk is full. Make some room where {folder} is, then try again.",
        UnauthorizedAccessException or IOException { HResult: ReadOnly } => $"The game must be able to write into {folder}, and it is not allowed to.",
        _ => exception.Message,
    };
}
