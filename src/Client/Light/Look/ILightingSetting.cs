using System.Runtime.InteropServices;

namespace KX;

/// <summary>One part of how a scene is lit, as a value that can be read, shown and blended.</summary>
internal interface ILightingSetting<T> where T : struct, ILightingSetting<T>, IEquatable<T>
{
    static abstract T Read(LitScene scene);

    void Show(LitScene scene);

    /// <summary>A part of the way to another value.</summary>
    T Lerp(in T target, float t);
}

internal static class Look
{
    /// <summary>Blends all numbers of a value alike.</summary>
    public static T Lerp<T>(T from, in T to, float t) where T : unmanaged
    {
        var values = MemoryMarshal.Cast<T, float>(new Span<T>(ref from));
        var targets = MemoryMarshal.Cast<T, float>(new ReadOnlySpan<T>(in to));
        for (int i = 0; i < values.Length; i++) values[i] = Mathx.Lerp(values[i], targets[i], t);
        return from;
    }
}
