namespace Engine.Graphics;

/// <summary>A pool of copies of material blocks, since their owners may change them before the recorded draw call runs.</summary>
internal sealed class MaterialBlockPool
{
    private readonly List<MaterialBlock> blocks = [];
    private int used;

    /// <summary>Returns a copy of a block that is valid until the pool is reset; null for an empty one.</summary>
    public MaterialBlock? Keep(MaterialBlock? block)
    {
        if (block is null || block.IsEmpty) return null;
        if (used == blocks.Count) blocks.Add(new MaterialBlock());
        var copy = blocks[used++];
        copy.CopyFrom(block);
        return copy;
    }

    public void Reset() => used = 0;
}
