using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>How a static instance is shown.</summary>
[Exposed]
public enum Shown
{
    Nowhere = 0,
    ShadowOnly = 1,
    Everywhere = 2,
}

/// <summary>Many static instances of one mesh. They have no game objects, and cost nothing per frame except for culling and drawing.</summary>
/// <remarks>Arrays in the material block hold the values of each instance. All instances are shown at first.</remarks>
public sealed class StaticInstances : IDisposable
{
    private int[] slots;
    private readonly uint layer;
    private readonly ShadowCasting casting;

    public StaticInstances(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, MaterialBlock? own = null, int layer = 0,
        ShadowCasting casting = ShadowCasting.On)
    {
        Mesh = mesh;
        Materials = [material];
        (this.layer, this.casting) = (1u << layer, casting);
        if (own is { IsEmpty: false }) (Block = new MaterialBlock()).CopyFrom(own);
        slots = new int[places.Length];
        for (int i = 0; i < places.Length; i++)
        {
            slots[i] = RenderWorld.Add(this, i, places[i]);
            Show(i, Shown.Everywhere);
        }
    }

    public int Count => slots.Length;

    internal Mesh Mesh { get; }

    internal Material?[] Materials { get; }

    internal MaterialBlock? Block { get; }

    internal int Layer => BitOperations.TrailingZeroCount(layer);

    public void Show(int place, Shown how)
    {
        bool isSeen = how == Shown.Everywhere && casting != ShadowCasting.ShadowsOnly, throwsShadow = how != Shown.Nowhere && casting != ShadowCasting.Off;
        RenderWorld.SetLayers(slots[place], isSeen ? layer : 0, throwsShadow ? layer : 0);
    }

    public void Dispose()
    {
        foreach (int slot in slots) RenderWorld.Remove(slot);
        slots = [];
    }
}
