namespace KX.Utility;

/// <summary>A place in the tree of listed words, which share their beginnings.</summary>
public sealed class WordNode
{
    /// <summary>What can follow here; null while nothing does.</summary>
    private Dictionary<char, WordNode>? node;

    /// <summary>A listed word ends here.</summary>
    private bool isEnd;

    public void Add(ReadOnlySpan<char> word)
    {
        var at = this;
        foreach (char next in word)
        {
            at.node ??= [];
            if (!at.node.TryGetValue(next, out var child)) at.node.Add(next, child = new WordNode());
            at = child;
        }

        at.isEnd |= !word.IsEmpty;
    }

    /// <summary>Follows a text from a place on, past special characters, to the end of the first listed word.</summary>
    /// <returns>The index of the word's last character, or -1.</returns>
    public int checkAndGetEndIndex(ReadOnlySpan<char> text, int start)
    {
        var at = this;
        for (int i = start; i < text.Length; i++)
        {
            if (FilterHelper.checkSpecialSym(text[i])) continue;
            if (at.node is null || !at.node.TryGetValue(text[i], out at)) return -1;
            if (at.isEnd) return i;
        }

        return -1;
    }
}
