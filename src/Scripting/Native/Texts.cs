using System.Buffers;
using System.Text;

namespace Scripting.Native;

/// <summary>Passes strings between C# and Lua, which stores them as bytes. Text is converted to UTF-8, binary data stays unchanged.</summary>
internal static unsafe class Texts
{
    private const int OnStack = 384;

    public static void Push(nint lua, string? text)
    {
        if (text is null) Lua.PushNil(lua);
        else Push(lua, text.AsSpan());
    }

    public static void Push(nint lua, ReadOnlySpan<char> text)
    {
        int most = Encoding.UTF8.GetMaxByteCount(text.Length);
        byte[]? rented = most > OnStack ? ArrayPool<byte>.Shared.Rent(most) : null;
        var bytes = rented ?? stackalloc byte[OnStack];
        Push(lua, bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
        if (rented is not null) ArrayPool<byte>.Shared.Return(rented);
    }

    public static void Push(nint lua, byte[]? bytes)
    {
        if (bytes is null) Lua.PushNil(lua);
        else Push(lua, (ReadOnlySpan<byte>)bytes);
    }

    public static void Push(nint lua, ReadOnlySpan<byte> bytes)
    {
        fixed (byte* start = bytes) Lua.PushText(lua, start, bytes.Length);
    }

    /// <summary>Returns the bytes of a Lua string without copying them. Valid while the string is on the stack.</summary>
    public static ReadOnlySpan<byte> View(nint lua, int index)
    {
        nint length;
        byte* start = Lua.ToText(lua, index, &length);
        return new ReadOnlySpan<byte>(start, (int)length);
    }

    public static string Get(nint lua, int index) => TextCache.Get(View(lua, index));
}
