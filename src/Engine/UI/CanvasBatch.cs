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

    /// <summary>Whether it is of large elements that are all read in the same way, from the same texture: few shader steps for many pixels.</summary>
    public bool IsUniform { get; private set; }

    public ReadOnlySpan<Texture?> Textures => textures.AsSpan(0, TextureCount);

    public void Begin(int firstIndex, Material? material, int stencilValue)
    {
        Array.Clear(textures);
        (FirstIndex, IndexCount, TextureCount) = (firstIndex, 0, 0);
        (Material, StencilValue) = (material, stencilValue);
        HasPictures = HasBoxes = IsUniform = false;
    }

    /// <summary>Finds or takes a place for the texture of an element. False when all are taken, or when it is to be drawn with others.</summary>
    public bool TryAdd(DrawKind kind, Texture? texture, bool isLarge, out int slot)
    {
        slot = 0;
        bool isFirst = IndexCount == 0;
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
        if (TextureCount == MostTextures) return false;
        slot = TextureCount;
        textures[TextureCount++] = texture;
        return true;
    }
}
