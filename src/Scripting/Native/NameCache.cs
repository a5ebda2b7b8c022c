using System.Runtime.CompilerServices;

namespace Scripting.Native;

/// <summary>A cache of interned Lua strings for the names that C# passes to Lua often, so that most need no encoding.</summary>
internal sealed unsafe class NameCache
{
    private const int LongestKept = 40;

    private readonly Entry[] kept = new Entry[2048];

    public void Push(nint lua, string text) => Push(lua, text, text);

    public void Push(nint lua, ReadOnlySpan<char> text) => Push(lua, text, null);

    /// <summary>Returns the address of a cached name in Lua, valid until another name replaces the entry; 0 when it isn't cached.</summary>
    public nint Find(string? text)
    {
        if (!Frame.IsKnown || string.IsNullOrEmpty(text)) return 0;
        ref readonly var entry = ref kept[PlaceOf(text)];
        return text == entry.Text && entry.Value.Tag == Frame.Tag.ShortText ? entry.Value.Address : 0;
    }

    private void Push(nint lua, ReadOnlySpan<char> text, string? whole)
    {
        if (!Frame.IsKnown || text.Length is 0 or > LongestKept)
        {
            Texts.Push(lua, text);
            return;
        }

        ref var entry = ref kept[PlaceOf(text)];
        if (!text.SequenceEqual(entry.Text)) Learn(lua, ref entry, whole ?? text.ToString());
        Frame.PushCopy(lua, entry.Value);
    }

    private int PlaceOf(ReadOnlySpan<char> text) =>
        ((text.Length * 923521) + (text[0] * 29791) + (text[text.Length / 3] * 961) + (text[text.Length / 2] * 31) + text[^1]) & (kept.Length - 1);

    private static void Learn(nint lua, ref Entry entry, string text)
    {
        Texts.Push(lua, text);
        entry.Value = *Frame.Last(lua);
        // The registry keeps it alive.
        if (entry.Key == 0) entry.Key = Lua.Reference(lua, Lua.RegistryIndex);
        else Lua.RawSetAt(lua, Lua.RegistryIndex, entry.Key);
        entry.Text = text;
    }

    private struct Entry
    {
        public string? Text;
        public int Key;
        public Frame.Value Value;
    }
}
