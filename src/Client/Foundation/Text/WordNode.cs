namespace KX.Utility;

/// <summary>A node in the prefix tree (trie) of the words that the profanity filter masks.</summary>
public sealed class WordNode
{
    /// <summary>The child nodes by their character; null if there are none.</summary>
    private Dictionary<char, WordNode>? node;

    /// <summary>Whether one of the filter's words ends at this node.</summary>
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

    /// <summary>Finds the shortest listed word at a position, ignoring special characters before and within it.</summary>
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
