namespace Engine.Platform;

/// <summary>Classifies file errors, and explains them to players.</summary>
public static class FileProblem
{
    // Error numbers of the operating system, which the exceptions contain as HResult.
    private const int Damaged = 5, Busy = 11, Full = 28, ReadOnly = 30;

    /// <summary>Whether an exception means that the disk can't read or write the file (an I/O error), as with bad sectors.</summary>
    public static bool IsDamage(Exception exception) => exception is IOException { HResult: Damaged };

    /// <summary>Whether an exception means that the file is locked by another program.</summary>
    public static bool IsBusy(Exception exception) => exception is IOException { HResult: Busy };

    /// <summary>Whether an immediate retry is pointless: there is no access, or the disk is full or read-only. Also true if the exception
    /// wraps such an error.</summary>
    public static bool IsLasting(Exception exception) => FindLasting(exception) is not null;

    /// <summary>Returns an error message for the player. For a full disk or missing access it says what to do; otherwise it is the exception's
    /// own text.</summary>
    /// <param name="folder">The folder that the program wanted to write to.</param>
    public static string Explain(Exception exception, string folder) => (FindLasting(exception) ?? exception) switch
    {
        IOException { HResult: Full } => ExplainFullDisk(folder),
        UnauthorizedAccessException or IOException { HResult: ReadOnly } => $"The game must be able to write into {folder}, and it is not allowed to.",
        _ => exception.Message,
    };

    /// <summary>Returns the error message for a full disk.</summary>
    /// <param name="folder">The folder that the program wanted to write to.</param>
    public static string ExplainFullDisk(string folder) => $"The disk is full. Make some room where {folder} is, then try again.";

    /// <summary>Returns the error for which <see cref="IsLasting"/> is true: the exception itself, or one that it wraps. Null if there is none.</summary>
    public static Exception? FindLasting(Exception? exception)
    {
        while (exception is not (null or UnauthorizedAccessException or IOException { HResult: Full or ReadOnly })) exception = exception.InnerException;
        return exception;
    }
}
