namespace Engine.Audio;

/// <summary>How a sound reaches the ears from where it is.</summary>
internal static class Hearing
{
    /// <summary>Sounds nearer than this are heard on both sides, however they lie.</summary>
    private const float HeadRoom = 1;

    /// <returns>What distance leaves of it, 0 to 1.</returns>
    /// <param name="side">-1 from the left, 1 from the right.</param>
    public static float At(Vector3 position, Transform ear, float near, float far, out float side)
    {
        var way = position - ear.Position;
        float distance = way.Length();
        side = distance < 1e-3f ? 0 : Vector3.Dot(way, ear.Right) / MathF.Max(distance, HeadRoom);
        if (distance <= near) return 1;
        if (distance >= far) return 0;

        // Falls off as sound does in the open, and softly to nothing at the far end.
        float left = 1 - ((distance - near) / (far - near));
        return near / distance * MathF.Min(1, left * 3);
    }
}
