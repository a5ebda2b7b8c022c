namespace Engine.Graphics;

/// <summary>Copies of blocks whose owners may refill them before they are drawn with.</summary>
internal sealed class BlockPool
{
    private readonly List<MaterialBlock> blocks = [];
    private int used;

    /// <summary>Copies a block; an empty one counts as none.</summary>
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
