namespace Engine.Audio;

/// <summary>Sound propagation: volume and stereo panning by position relative to the listener.</summary>
internal static class SoundPropagation
{
    /// <summary>The distance in metres below which panning decreases: near sounds are heard on both sides.</summary>
    private const float HeadRoom = 1;

    /// <param name="right">The direction that is heard on the right.</param>
    /// <returns>The volume factor: 1 up to the distance <paramref name="near"/>, then decreasing to 0 at <paramref name="far"/>.</returns>
    /// <param name="side">The panning: -1 is left, 1 is right.</param>
    public static float GetVolume(Vector3 position, Vector3 listener, Vector3 right, float near, float far, out float side)
    {
        var offset = position - listener;
        float distance = offset.Length();
        side = distance < 1e-3f ? 0 : Vector3.Dot(offset, right) / MathF.Max(distance, HeadRoom);
        if (distance <= near) return 1;
        if (distance >= far) return 0;

        // The volume decreases with distance as in the open air, and fades to zero towards the far end.
        float remaining = 1 - ((distance - near) / (far - near));
        return near / distance * MathF.Min(1, remaining * 3);
    }
}
