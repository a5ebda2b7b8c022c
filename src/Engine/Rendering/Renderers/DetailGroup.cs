namespace Engine.Rendering;

/// <summary>Switches an object between levels of detail (LOD) by its size on the screen, and culls it below the last one.</summary>
[Exposed]
public sealed class DetailGroup : Behaviour
{
    private static readonly List<DetailGroup> all = [];

    /// <summary>From the highest to the lowest level of detail.</summary>
    [Exposed, Stored] public DetailLevel[] Levels { get; set; } = [];

    /// <summary>The height of the object in world units at scale 1.</summary>
    [Exposed, Stored] public float Size { get; set; } = 1;

    /// <summary>Marks the renderers of all levels of detail that a camera doesn't show.</summary>
    /// <param name="hidden">The array of marks, indexed by <see cref="Renderer.Slot"/>.</param>
    /// <param name="mark">The value to write for a hidden renderer.</param>
    internal static void Hide(in CullingParameters parameters, int[] hidden, int mark)
    {
        if (all.Count == 0) return;
        Matrix4x4.Invert(parameters.View, out var eye);
        foreach (var group in all) group.HideBut(group.LevelFor(parameters, eye.Translation), hidden, mark);
    }

    /// <summary>Marks the renderers of all levels of detail except the lowest as hidden: writes <paramref name="mark"/> at their slots in
    /// <paramref name="hidden"/>.</summary>
    internal static void HideFiner(int[] hidden, int mark)
    {
        foreach (var group in all) group.HideBut(group.Levels.Length - 1, hidden, mark);
    }

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);

    private int LevelFor(in CullingParameters parameters, Vector3 eye)
    {
        float size = Size * MathF.Abs(Transform.WorldScale.Y) * Quality.Current.DetailBias * parameters.Projection.M22 / 2;
        if (!parameters.IsOrthographic) size /= MathF.Max(Vector3.Distance(Transform.Position, eye), 1e-3f);
        for (int level = Math.Min(Quality.Current.FinestDetail, Levels.Length - 1); level >= 0 && level < Levels.Length; level++)
            if (size >= Levels[level].ScreenHeight) return level;
        return Levels.Length;
    }

    private void HideBut(int shown, int[] hidden, int mark)
    {
        for (int level = 0; level < Levels.Length; level++)
        {
            if (level == shown) continue;
            foreach (var renderer in Levels[level].Renderers)
                if (renderer && renderer!.Slot >= 0 && !Shows(shown, renderer)) hidden[renderer.Slot] = mark;
        }
    }

    private bool Shows(int level, Renderer renderer) => level < Levels.Length && Array.IndexOf(Levels[level].Renderers, renderer) >= 0;
}
