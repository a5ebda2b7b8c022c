/*
 * Replays Lua's backtracking pattern search over raw bytes, charging its work to a step budget,
 * and answers whether that budget sufficed instead of handing out the match. IsWithinLimit tries
 * one start position after another through Match, which guards the depth and calls MatchItems.
 * That loop walks the pattern and goes back into Match wherever the rest of the pattern must be
 * tried before a choice is final. These calls share the capture list and the counters, so a failed
 * branch has to undo its capture changes. Exceptions end the search from any depth.
 */
namespace Scripting.Native;

/// <summary>
/// Tries out a Lua pattern search with a limited number of steps. Lua's own search can't be interrupted, and takes practically for ever with
/// some patterns.
/// </summary>
internal ref struct PatternCostLimit(ReadOnlySpan<byte> text, ReadOnlySpan<byte> pattern)
{
    private const int MaxSteps = 50_000_000;
    private const int MaxLevels = 200;
    private const int MaxCaptures = 32;
    /// <summary>
    /// Marks a capture whose closing bracket hasn't been reached. It must be negative, because a
    /// finished capture can have length 0.
    /// </summary>
    private const int Open = -1;

    private readonly ReadOnlySpan<byte> text = text;
    private readonly ReadOnlySpan<byte> pattern = pattern;
    private readonly (int Start, int Length)[] captures = new (int, int)[MaxCaptures];
    private int captureCount;
    private int levels;
    private int steps;

    /// <summary>Whether the search stays within the limit. True for an invalid pattern, since Lua itself rejects it.</summary>
    /// <param name="start">The index in the text at which the search begins.</param>
    /// <param name="all">Whether to find all matches, not only the first.</param>
    public bool IsWithinLimit(int start, bool all)
    {
        bool isAnchored = pattern.StartsWith((byte)'^');
        try
        {
            while (start <= text.Length)
            {
                // The steps are deliberately not reset here: the budget covers the whole search,
                // not a single start position.
                captureCount = levels = 0;
                int end = Match(start, isAnchored ? 1 : 0);
                if (isAnchored || (end >= 0 && !all)) break;
                // A failure (-1) or an empty match moves on by one byte, so the loop always ends.
                // With a* on "aab", the match from 0 ends at 2, the empty one at 2 leads to 3, and
                // the empty one at 3 ends the search.
                start = Math.Max(start + 1, end);
            }
        }
        catch (IndexOutOfRangeException)
        {
            // The pattern is invalid: it ends too early, has unbalanced captures, or is too complex for Lua.
        }
        catch (TimeoutException)
        {
            return false;
        }

        return true;
    }

    /// <summary>Matches the rest of the pattern with the text. Returns the index after the match; -1 when there is none.</summary>
    /// <param name="at">The start index in the text.</param>
    /// <param name="item">The start index in the pattern.</param>
    private int Match(int at, int item)
    {
        // Bounds the recursion, since .NET can't catch a stack overflow. Exceeding it counts as an
        // invalid pattern, so IsWithinLimit returns true.
        if (++levels > MaxLevels) throw new IndexOutOfRangeException();
        int end = MatchItems(at, item);
        levels--;
        return end;
    }

    private int MatchItems(int at, int item)
    {
        while (item < pattern.Length)
        {
            Count(1);
            switch (pattern[item])
            {
                case (byte)'(':
                    // The pair () captures a position. It gets length 0 at once, so a later
                    // closing bracket doesn't take it for an open capture.
                    return pattern[item + 1] == ')' ? MatchCapture(at, item + 2, 0) : MatchCapture(at, item + 1, Open);
                case (byte)')':
                    return MatchEndOfCapture(at, item + 1);
                // Elsewhere in the pattern, $ leaves this switch and is matched below as an
                // ordinary character.
                case (byte)'$' when item + 1 == pattern.Length:
                    return at == text.Length ? at : -1;
                case (byte)'%' when pattern[item + 1] == 'b':
                    if ((at = SkipBalanced(at, pattern[item + 2], pattern[item + 3])) < 0) return -1;
                    item += 4;
                    continue;
                case (byte)'%' when pattern[item + 1] == 'f':
                    int set = item + 2;
                    item = EndOfClass(set);
                    // The byte before must be outside the set and the next one inside; both edges
                    // of the text count as byte 0. EndOfClass returns the index after the bracket,
                    // hence item - 1 for the bracket itself.
                    if (IsInSet(at == 0 ? (byte)0 : text[at - 1], set, item - 1) || !IsInSet(at < text.Length ? text[at] : (byte)0, set, item - 1)) return -1;
                    continue;
                case (byte)'%' when char.IsAsciiDigit((char)pattern[item + 1]):
                    // %1 refers to captures[0]. %0 gives index -1, whose exception marks the
                    // pattern as invalid.
                    if ((at = SkipRepeated(at, captures[pattern[item + 1] - '1'])) < 0) return -1;
                    item += 2;
                    continue;
            }

            int end = EndOfClass(item);
            Count(end - item);
            switch (end < pattern.Length ? pattern[end] : 0)
            {
                case '?':
                    // Tries with the item first. If the rest then fails, the loop goes on without
                    // it, which costs no further level.
                    if (IsMatch(at, item, end) && Match(at + 1, end + 1) is >= 0 and var found) return found;
                    item = end + 1;
                    break;
                case '+':
                    return IsMatch(at, item, end) ? MatchMost(at + 1, item, end) : -1;
                case '*':
                    return MatchMost(at, item, end);
                case '-':
                    return MatchFewest(at, item, end);
                default:
                    if (!IsMatch(at, item, end)) return -1;
                    at++;
                    item = end;
                    break;
            }
        }

        return at;
    }

    private int MatchMost(int at, int item, int end)
    {
        // Takes as many as possible, then gives back one at a time until the rest fits. With a*ab
        // on "aaab", count starts at 3 and fails, then 2 leaves "ab" and the match ends at 4.
        int count = 0;
        while (IsMatch(at + count, item, end)) count++;
        for (; count >= 0; count--)
            if (Match(at + count, end + 1) is >= 0 and var found) return found;
        return -1;
    }

    private int MatchFewest(int at, int item, int end)
    {
        while (true)
        {
            if (Match(at, end + 1) is >= 0 and var found) return found;
            if (!IsMatch(at, item, end)) return -1;
            at++;
        }
    }

    private int MatchCapture(int at, int item, int length)
    {
        captures[captureCount++] = (at, length);
        int end = Match(at, item);
        // Frees the slot, so that the next attempt numbers its captures from the same place.
        if (end < 0) captureCount--;
        return end;
    }

    private int MatchEndOfCapture(int at, int item)
    {
        // Finds the innermost open capture. With ((a)b) on "ab", the first closing bracket sets
        // captures[1] to length 1, the second skips it and sets captures[0] to length 2. Without
        // an open one, the index falls to -1 and throws.
        int last = captureCount - 1;
        while (captures[last].Length != Open) last--;
        captures[last].Length = at - captures[last].Start;
        int end = Match(at, item);
        // Reopens the capture, since backtracking may reach this bracket again at another text
        // index.
        if (end < 0) captures[last].Length = Open;
        return end;
    }

    private int SkipBalanced(int at, byte opening, byte closing)
    {
        if (at == text.Length || text[at] != opening) return -1;
        int open = 1;
        while (++at < text.Length)
        {
            Count(1);
            // Closing is tested before opening, so that when both are the same byte, its next
            // occurrence ends the match.
            if (text[at] == closing)
            {
                if (--open == 0) return at + 1;
            }
            else if (text[at] == opening)
            {
                open++;
            }
        }

        return -1;
    }

    private int SkipRepeated(int at, (int Start, int Length) capture)
    {
        Count(capture.Length);
        return capture.Length >= 0 && text[at..].StartsWith(text.Slice(capture.Start, capture.Length)) ? at + capture.Length : -1;
    }

    private bool IsMatch(int at, int item, int end)
    {
        // Charged by the length of the item, since a set may be scanned to its end for one byte.
        Count(end - item);
        if (at >= text.Length) return false;
        return pattern[item] switch
        {
            (byte)'.' => true,
            (byte)'%' => IsOfClass(text[at], pattern[item + 1]),
            (byte)'[' => IsInSet(text[at], item, end - 1),
            var exact => exact == text[at],
        };
    }

    private readonly int EndOfClass(int item)
    {
        if (pattern[item] == '%') return item + 2;
        if (pattern[item++] != '[') return item;
        if (pattern[item] == '^') item++;
        // The first member is consumed before looking for the end, so []] is a set containing a
        // closing bracket. A set without an end runs past the pattern and throws.
        do
        {
            if (pattern[item++] == '%') item++;
        }
        while (pattern[item] != ']');
        return item + 1;
    }

    /// <summary>
    /// Here end is the index of the closing bracket, not the one after it.
    /// </summary>
    private readonly bool IsInSet(byte letter, int set, int end)
    {
        bool isIn = pattern[set + 1] != '^';
        for (int at = isIn ? set + 1 : set + 2; at < end; at++)
        {
            if (pattern[at] == '%')
            {
                // A hit returns isIn, which is false for a set that starts with ^; no hit returns
                // the opposite.
                if (IsOfClass(letter, pattern[++at])) return isIn;
            }
            else if (pattern[at + 1] == '-' && at + 2 < end)
            {
                // A hyphen directly before the closing bracket makes no range: [a-] contains a and
                // the hyphen.
                if (pattern[at] <= letter && letter <= pattern[at + 2]) return isIn;
                at += 2;
            }
            else if (pattern[at] == letter)
            {
                return isIn;
            }
        }

        return !isIn;
    }

    private static bool IsOfClass(byte letter, byte name)
    {
        char sign = (char)letter;
        bool? isOf = (name | 0x20) switch
        {
            'a' => char.IsAsciiLetter(sign),
            'c' => char.IsControl(sign) && char.IsAscii(sign),
            'd' => char.IsAsciiDigit(sign),
            'g' => sign is > ' ' and < '\x7f',
            'l' => char.IsAsciiLetterLower(sign),
            'p' => sign is > ' ' and < '\x7f' && !char.IsAsciiLetterOrDigit(sign),
            's' => sign is ' ' or (>= '\t' and <= '\r'),
            'u' => char.IsAsciiLetterUpper(sign),
            'w' => char.IsAsciiLetterOrDigit(sign),
            'x' => char.IsAsciiHexDigit(sign),
            _ => null,
        };
        // An upper-case name negates its class: %D with '5' gives true != true, so false. A name
        // without a class, as in %., stands for itself.
        return isOf is null || !char.IsAsciiLetter((char)name) ? name == letter : isOf.Value != char.IsAsciiLetterUpper((char)name);
    }

    private void Count(int more)
    {
        if ((steps += more) > MaxSteps) throw new TimeoutException();
    }
}
