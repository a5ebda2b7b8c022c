namespace Engine.Graphics;

/// <summary>A pool of copies of material blocks. A recorded draw call needs its own copy, since the caller may change the block.</summary>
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
