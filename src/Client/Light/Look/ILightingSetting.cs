using System.Runtime.InteropServices;

namespace KX;

/// <summary>One part of a scene's lighting, as a value that can be read, applied and blended.</summary>
internal interface ILightingSetting<T> where T : struct, ILightingSetting<T>, IEquatable<T>
{
    static abstract T Read(LitScene scene);

    void Show(LitScene scene);

    /// <summary>Interpolates towards another value, with t from 0 to 1.</summary>
    T Lerp(in T target, float t);
}

internal static class Look
{
    /// <summary>Interpolates all fields of a value, which must consist of floats.</summary>
    public static T Lerp<T>(T from, in T to, float t) where T : unmanaged
    {
        var values = MemoryMarshal.Cast<T, float>(new Span<T>(ref from));
        var targets = MemoryMarshal.Cast<T, float>(new ReadOnlySpan<T>(in to));
        for (int i = 0; i < values.Length; i++) values[i] = Mathx.Lerp(values[i], targets[i], t);
        return from;
    }
}
