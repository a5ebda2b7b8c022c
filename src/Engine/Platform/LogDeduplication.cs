namespace Engine.Platform;

/// <summary>
/// Leaves out repeated log lines. A line is written the first time, and again with its count at 10, 100, 1000 and so on. Only the last
/// 256 different lines are remembered.
/// </summary>
public sealed class LogDeduplication
{
    private readonly (string Text, int Times)[] recent = new (string, int)[256];
    private int next;

    /// <summary>Returns the line to write, or null for a repetition that is left out.</summary>
    public string? Take(string text)
    {
        int at = Array.FindIndex(recent, line => line.Text == text);
        if (at < 0)
        {
            recent[next] = (text, 1);
            next = (next + 1) % recent.Length;
            return text;
        }

        int times = ++recent[at].Times;
        return IsRound(times) ? $"{text} ({times} times by now)" : null;
    }

    private static bool IsRound(int number)
    {
        while (number % 10 == 0) number /= 10;
        return number == 1;
    }
}
