using System.Text;

namespace KX.Utility;

/// <summary>A shared builder for short strings: clear it, append, and read the result before other code uses it.</summary>
public static class CSStringBuilder
{
    internal static StringBuilder SB { get; set; } = new(1000);

    public static StringBuilder Append(params ReadOnlySpan<string?> parts)
    {
        foreach (string? part in parts) SB.Append(part);
        return SB;
    }

    public static StringBuilder Append(object?[]? parts)
    {
        foreach (object? part in parts ?? []) SB.Append(part);
        return SB;
    }

    public static void Clear() => SB.Clear();

    public static new string ToString() => SB.ToString();
}
