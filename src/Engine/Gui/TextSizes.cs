using Engine.UI.Fonts;

namespace Engine.Gui;

/// <summary>A cache of text sizes and layouts, since most texts are the same as in the last frame.</summary>
internal static class TextSizes
{
    /// <summary>The minimum number of frames for which an unused entry is kept.</summary>
    private const int FramesToKeep = 120;

    private const int MaxSpare = 512;

    private static readonly Dictionary<Key, Entry> sizes = [];
    private static readonly Dictionary<Key, (TextLayout Layout, int LastUse)> layouts = [];
    private static readonly Stack<TextLayout> spare = new(MaxSpare);
    private static readonly TextLayout measure = new();

    private readonly record struct Key(string Text, int FontSize, Color Color, float Width, int Alignment);

    private struct Entry
    {
        public Vector2 Size;
        public int LastUse;
    }

    /// <summary>Returns the size of a text, without the padding of its style.</summary>
    /// <param name="width">The width at which lines wrap, for a style that wraps; 0 for no limit.</param>
    public static Vector2 Measure(string text, GuiStyle style, float width)
    {
        ref var entry = ref System.Runtime.InteropServices.CollectionsMarshal.GetValueRefOrAddDefault(sizes, KeyOf(text, style, width), out bool known);
        entry.LastUse = Time.FrameCount;
        if (known) return entry.Size;
        measure.Update(text.AsMemory(), style.For(text, width));
        return entry.Size = new Vector2(measure.Width, measure.Height);
    }

    public static TextLayout Get(string text, GuiStyle style, float width)
    {
        var key = KeyOf(text, style, width);
        if (!layouts.TryGetValue(key, out var found))
        {
            found.Layout = spare.TryPop(out var free) ? free : new TextLayout();
            found.Layout.Update(text.AsMemory(), style.For(text, width));
        }

        layouts[key] = (found.Layout, Time.FrameCount);
        return found.Layout;
    }

    public static void ForgetOld()
    {
        if (Time.FrameCount % FramesToKeep != 0) return;
        foreach (var (key, entry) in sizes)
            if (Time.FrameCount - entry.LastUse > FramesToKeep) sizes.Remove(key);
        foreach (var (key, (layout, lastUse)) in layouts)
        {
            if (Time.FrameCount - lastUse <= FramesToKeep) continue;
            layouts.Remove(key);
            if (spare.Count < MaxSpare) spare.Push(layout);
        }
    }

    private static Key KeyOf(string text, GuiStyle style, float width) =>
        new(text, style.FontSize, style.TextColor, width, ((int)style.Alignment * 2) + (style.Wrap ? 1 : 0));
}
