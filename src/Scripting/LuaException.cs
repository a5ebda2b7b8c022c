namespace Scripting;

/// <summary>A script that failed: where and why, with the stack of its calls and, below a failure in C#, that one too.</summary>
public sealed class LuaException : Exception
{
    private readonly string trace;

    internal LuaException(string report) : this(report, EndOfMessage(report))
    {
    }

    private LuaException(string report, int end) : base(report[..end]) => trace = report[end..].TrimStart('\n');

    public override string StackTrace => trace;

    /// <summary>The message may have several lines; the stacks begin with the first of these.</summary>
    private static int EndOfMessage(string report)
    {
        int end = report.Length;
        foreach (string start in (ReadOnlySpan<string>)["\n   at ", "\nstack traceback:"])
            if (report.IndexOf(start, StringComparison.Ordinal) is >= 0 and var at && at < end) end = at;
        return end;
    }
}
