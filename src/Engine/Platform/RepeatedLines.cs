namespace Engine.Platform;

/// <summary>Keeps what repeats from filling a log: it is written once, and then with its number when that is 10, 100, 1000…</summary>
public sealed class RepeatedLines
{
    private readonly (string Text, int Times)[] recent = new (string, int)[16];
    private int next;

    /// <summary>Gives the line to write, or null.</summary>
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
