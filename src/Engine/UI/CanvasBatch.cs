using Engine.Graphics;

namespace Engine.UI;

/// <summary>A run of neighbouring elements that are drawn at once.</summary>
internal sealed class CanvasBatch
{
    /// <summary>How many textures the interface shader can choose from.</summary>
    public const int MostTextures = 8;

    private readonly Texture?[] textures = new Texture?[MostTextures];

    public int FirstIndex { get; set; }

    public int IndexCount { get; set; }

    /// <summary>An element's own material; null for the common one.</summary>
    public Material? Material { get; private set; }

    /// <summary>Bits that this batch writes into the stencil instead of drawing anything; 0 for batches that draw.</summary>
    public int StencilValue { get; private set; }

    public int TextureCount { get; private set; }

    public bool HasPictures { get; private set; }

    public bool HasBoxes { get; private set; }

    public ReadOnlySpan<Texture?> Textures => textures.AsSpan(0, TextureCount);

    public void Begin(int firstIndex, Material? material, int stencilValue)
    {
        Array.Clear(textures);
        (FirstIndex, IndexCount, TextureCount) = (firstIndex, 0, 0);
        (Material, StencilValue) = (material, stencilValue);
        HasPictures = HasBoxes = false;
    }

    /// <summary>Finds or takes a place for the texture of an element. False when all are taken.</summary>
    public bool TryAdd(DrawKind kind, Texture? texture, out int slot)
    {
        if (!TryAdd(texture, out slot)) return false;
        HasPictures |= kind == DrawKind.Picture;
        HasBoxes |= kind == DrawKind.Box;
        return true;
    }

    private bool TryAdd(Texture? texture, out int slot)
    {
        slot = 0;
        if (!texture) return true;
        slot = Array.IndexOf(textures, texture, 0, TextureCount);
        if (slot >= 0) return true;
        if (TextureCount == MostTextures) return false;
        slot = TextureCount;
        textures[TextureCount++] = texture;
        return true;
    }
}
