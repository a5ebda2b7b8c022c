namespace Scripting;

/// <summary>An error in a script: its message, the Lua stack trace and, for an exception from C#, the C# stack trace.</summary>
public sealed class LuaException : Exception
{
    private readonly string trace;

    internal LuaException(string report) : this(report, EndOfMessage(report))
    {
    }

    private LuaException(string report, int end) : base(report[..end]) => trace = report[end..].TrimStart('\n');

    public override string StackTrace => trace;

    /// <summary>Returns the index at which the message ends and the first stack trace begins. The message may have several lines.</summary>
    private static int EndOfMessage(string report)
    {
        int end = report.Length;
        foreach (string start in (ReadOnlySpan<string>)["\n   at ", "\nstack traceback:"])
            if (report.IndexOf(start, StringComparison.Ordinal) is >= 0 and var at && at < end) end = at;
        return end;
    }
}
