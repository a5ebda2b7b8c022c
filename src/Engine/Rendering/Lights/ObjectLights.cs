using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>Chooses up to four lights for each visible object: directional ones first, then those nearest relative to their range.</summary>
/// <remarks>Their indices are packed into one number: one in each byte, 255 for none.</remarks>
internal sealed class ObjectLights : IParallelWork
{
    public const int MaxLights = 4;
    private const int SlotsPerRange = 1024;
    private const uint None = 0xFF;

    private readonly List<(Vector3 Position, float Range, uint Number)> lamps = [];
    private int[] slots = [];
    private int most;

    /// <summary>Chooses the lights of each visible object, and writes them to its record.</summary>
    /// <param name="numbers">The index of each light in the shaders' arrays. Lights with -1, such as the sun, are never chosen.</param>
    /// <param name="limit">Maximum number of lights per object.</param>
    public void Write(int[] visible, int visibleCount, List<VisibleLight> lights, ReadOnlySpan<int> numbers, int limit)
    {
        most = Math.Clamp(limit, 0, MaxLights);
        lamps.Clear();
        for (int i = 0; i < lights.Count; i++)
        {
            if (numbers[i] < 0) continue;
            float range = lights[i].Kind == LightKind.Directional ? float.PositiveInfinity : lights[i].Range;
            lamps.Add((lights[i].Position, range, (uint)numbers[i]));
        }

        slots = visible;
        Workers.Run(this, visibleCount, SlotsPerRange);
    }

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) RenderWorld.SetAdditionalLights(slots[i], Choose(slots[i]));
    }

    private uint Choose(int slot)
    {
        var (center, extents) = (RenderWorld.CenterOf(slot), RenderWorld.ExtentsOf(slot));
        Span<float> strengths = stackalloc float[MaxLights];
        Span<uint> numbers = [None, None, None, None];
        strengths.Clear();
        foreach (var (position, range, number) in CollectionsMarshal.AsSpan(lamps))
        {
            var offset = Vector3.Max(Vector3.Abs(position - center) - extents, Vector3.Zero);
            float strength = float.IsInfinity(range) ? float.MaxValue : 1 - (offset.Length() / range);
            if (strength <= 0) continue;

            // Insert into the list of the strongest.
            uint moved = number;
            for (int i = 0; i < most; i++)
            {
                if (strengths[i] >= strength) continue;
                (strengths[i], strength) = (strength, strengths[i]);
                (numbers[i], moved) = (moved, numbers[i]);
            }
        }

        return numbers[0] | (numbers[1] << 8) | (numbers[2] << 16) | (numbers[3] << 24);
    }
}
