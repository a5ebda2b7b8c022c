/*
 * Decides whether a line may end between two neighbouring cells, which TextLayout asks while it
 * adds up the widths of a line.
 */
using System.Buffers;

namespace Engine.UI.Fonts;

/// <summary>The rules for line breaks: between words, after hyphens, and next to images and Chinese characters, except at some punctuation.</summary>
internal static class LineBreaks
{
    private static readonly SearchValues<char> neverFirst = SearchValues.Create(
        "!%),.:;?]}¢°·’”…‰℃、。々〉》」』】〕〗〞︰︱︳﹐﹑﹒﹔﹕﹖﹗！％），．：；？］｝～￠ー");

    private static readonly SearchValues<char> neverLast = SearchValues.Create("$([{£¥‘“〈《「『【〔〖〝﹙﹛（［｛￥");

    public static bool IsAllowed(in TextCell before, in TextCell after)
    {
        // Spaces stay on the line before them, so in a row of spaces only the last allows a break
        // after it.
        if (after.Kind == CellKind.Space) return false;
        if (before.Kind == CellKind.Space) return true;
        // Tested before the rules below, so that a comma after an image or a Chinese character
        // stays on its line.
        if (neverFirst.Contains((char)after.Codepoint) || neverLast.Contains((char)before.Codepoint)) return false;
        return before.Kind == CellKind.Picture || after.Kind == CellKind.Picture
            || IsIdeographic(before.Codepoint) || IsIdeographic(after.Codepoint) || before.Codepoint == '-';
    }

    private static bool IsIdeographic(int codepoint) => codepoint is
        (>= 0x2E80 and <= 0x9FFF) or (>= 0xAC00 and <= 0xD7AF) or (>= 0xF900 and <= 0xFAFF) or (>= 0xFE30 and <= 0xFE4F)
        or (>= 0xFF00 and <= 0xFFEF) or (>= 0x20000 and <= 0x3FFFF);
}
