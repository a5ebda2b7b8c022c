using Engine.Graphics;

namespace Engine.UI;

/// <summary>A batch of consecutive elements that one draw call covers.</summary>
internal sealed class CanvasBatch
{
    /// <summary>The number of textures that the interface shader supports per draw call.</summary>
    public const int MaxTextures = 8;

    private readonly Texture?[] textures = new Texture?[MaxTextures];

    public int FirstIndex { get; set; }

    public int IndexCount { get; set; }

    /// <summary>The custom material that all elements of the batch share; null for the standard one.</summary>
    public Material? Material { get; private set; }

    /// <summary>The bits that this batch writes into the stencil buffer instead of drawing; 0 for batches that draw.</summary>
    public int StencilValue { get; private set; }

    public int TextureCount { get; private set; }

    public bool HasPictures { get; private set; }

    public bool HasBoxes { get; private set; }

    /// <summary>Whether the batch has only large elements of one kind and texture, for which a simpler shader variant saves time per pixel.</summary>
    public bool IsUniform { get; private set; }

    public ReadOnlySpan<Texture?> Textures => textures.AsSpan(0, TextureCount);

    public void Begin(int firstIndex, Material? material, int stencilValue)
    {
        Array.Clear(textures);
        (FirstIndex, IndexCount, TextureCount) = (firstIndex, 0, 0);
        (Material, StencilValue) = (material, stencilValue);
        HasPictures = HasBoxes = IsUniform = false;
    }

    /// <summary>Adds an element's kind and texture to the batch. False if the element needs another batch.</summary>
    /// <param name="slot">The texture's slot in the batch; also 0 without a texture.</param>
    public bool TryAdd(DrawKind kind, Texture? texture, bool isLarge, out int slot)
    {
        slot = 0;
        bool isFirst = IndexCount == 0;
        // Large elements share a batch only with large ones of the same kind and texture.
        if (!isFirst && (IsUniform != isLarge || (isLarge && !IsLike(kind, texture)))) return false;
        if (!TryAdd(texture, out slot)) return false;
        if (isFirst) IsUniform = isLarge;
        HasPictures |= kind == DrawKind.Picture;
        HasBoxes |= kind == DrawKind.Box;
        return true;
    }

    private bool IsLike(DrawKind kind, Texture? texture) => HasPictures == (kind == DrawKind.Picture) && HasBoxes == (kind == DrawKind.Box) && ReferenceEquals(textures[0], texture);

    private bool TryAdd(Texture? texture, out int slot)
    {
        slot = 0;
        if (!texture) return true;
        slot = Array.IndexOf(textures, texture, 0, TextureCount);
        if (slot >= 0) return true;
        if (TextureCount == MaxTextures) return false;
        slot = TextureCount;
        textures[TextureCount++] = texture;
        return true;
    }
}
