using System.Text;

namespace KX.Utility;

/// <summary>One builder for all short texts: clear it, append, and read it before anybody else begins.</summary>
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
