namespace Packer.Packing;

/// <summary>Suggests the most similar name for a misspelt one.</summary>
internal static class NearestName
{
    /// <summary>Returns the end of an error message: "; did you mean X?" if a name is similar enough, else a full stop.</summary>
    public static string Hint(string written, IEnumerable<string> names)
    {
        var best = names.Distinct().Select(name => (Name: name, Distance: Distance(written.ToLowerInvariant(), name.ToLowerInvariant())))
            .DefaultIfEmpty((Name: "", Distance: int.MaxValue)).MinBy(static entry => entry.Distance);
        return best.Distance <= Math.Max(1, written.Length / 3) ? $"; did you mean {best.Name}?" : ".";
    }

    /// <summary>Returns the edit distance: the number of letters to change, insert, delete, or swap with the next one.</summary>
    private static int Distance(string a, string b)
    {
        int[] before = [], last = [], row = [.. Enumerable.Range(0, b.Length + 1)];
        for (int i = 1; i <= a.Length; i++)
        {
            (before, last, row) = (last, row, new int[row.Length]);
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                row[j] = Math.Min(Math.Min(last[j], row[j - 1]) + 1, last[j - 1] + (a[i - 1] == b[j - 1] ? 0 : 1));
                if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1]) row[j] = Math.Min(row[j], before[j - 2] + 1);
            }
        }

        return row[^1];
    }
}
