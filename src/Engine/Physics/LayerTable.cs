namespace Engine.Physics;

/// <summary>The layer collision matrix: which object layers collide with and trigger one another. By default all do.</summary>
public sealed class LayerTable
{
    private readonly LayerMask[] rows = new LayerMask[GameObject.LayerCount];

    public LayerTable() => Reset();

    public bool this[int layer, int other]
    {
        get => rows[layer].Contains(other);
        set
        {
            Set(layer, other, value);
            Set(other, layer, value);
        }
    }

    /// <summary>Returns the layers that collide with the given one.</summary>
    public LayerMask Of(int layer) => rows[layer];

    /// <summary>Lets all layers collide again.</summary>
    public void Reset() => Array.Fill(rows, LayerMask.All);

    private void Set(int layer, int other, bool meet)
    {
        uint bit = 1u << other;
        rows[layer] = new LayerMask(meet ? rows[layer].Bits | bit : rows[layer].Bits & ~bit);
    }
}
