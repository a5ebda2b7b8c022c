/*
 * Turns the batches of a CanvasMesh into materials, one per batch at the same index. Refresh
 * completes the source mesh if it has changed and prepares each batch's material; otherwise it
 * only brings outdated copies of custom materials up to date. Materials are kept by batch index
 * and reused when the mesh is rebuilt, so Prepare must set each value that depends on the batch
 * again. Free ends the use of the source mesh too.
 */
using Engine.Graphics;

namespace Engine.UI;

/// <summary>The GPU mesh of a canvas, and a material for each of its batches.</summary>
internal sealed class CanvasMaterials(CanvasMesh source)
{
    private static readonly PropertyId[] textures = [.. Enumerable.Range(0, CanvasBatch.MaxTextures).Select(static slot => (PropertyId)$"_Texture{slot}")];
    private static readonly PropertyId depthTest = "_ZTest", colorMask = "_ColorMask";
    private static readonly PropertyId stencil = "_Stencil", stencilWriteMask = "_StencilWriteMask", stencilPass = "_StencilPass";

    private readonly List<Material> standardMaterials = [];

    /// <summary>A copy of each batch's custom material, since batches with the same material can have different textures.</summary>
    private readonly List<Copy> copies = [];

    /// <summary>
    /// Versions holds the source's two version numbers at the last copy. A default entry, for a
    /// batch without custom material, has no Source and so matches none.
    /// </summary>
    private record struct Copy(Material? Material, Material? Source, (int, int) Versions);

    public Mesh Mesh => source.Mesh;

    /// <summary>The material of each batch, in drawing order.</summary>
    public Material?[] Materials { get; private set; } = [];

    /// <summary>Whether objects in front of the canvas hide it.</summary>
    public bool TestsDepth { get; init; }

    /// <summary>Applies changes of the source mesh and of custom materials. True when the entries of <see cref="Materials"/> have changed.</summary>
    public bool Refresh()
    {
        if (!source.HasChanges)
        {
            UpdateCopies();
            return false;
        }

        // Finish clears HasChanges, so the next Refresh takes the short path unless the mesh
        // changes again.
        source.Finish();
        bool changed = Materials.Length != source.BatchCount;
        if (changed) Materials = new Material?[source.BatchCount];
        for (int i = 0; i < source.BatchCount; i++)
        {
            var material = Prepare(source[i], i);
            // Compared by reference: new values in the same material don't count as a change.
            changed |= !ReferenceEquals(Materials[i], material);
            Materials[i] = material;
        }

        return changed;
    }

    public void Free()
    {
        EngineObject.DestroyNow(Mesh);
        foreach (var material in standardMaterials) EngineObject.DestroyNow(material);
        foreach (var copy in copies) EngineObject.DestroyNow(copy.Material);
    }

    private Material Prepare(CanvasBatch batch, int index)
    {
        while (standardMaterials.Count <= index) standardMaterials.Add(Create());
        var material = batch.Material.OrNull() is { } brought ? CopyMaterial(brought, index) : standardMaterials[index];
        for (int slot = 0; slot < batch.TextureCount; slot++)
            if (material.GetTexture(textures[slot]) != batch.Textures[slot]) material.SetTexture(textures[slot], batch.Textures[slot]);
        // The reused material may still hold the texture of an earlier batch at this index.
        if (batch is { IsUniform: true, TextureCount: 0 }) material.SetTexture(textures[0], null);

        material.SetKeyword("MANY_TEXTURES", batch.TextureCount > 2);
        // A custom material keeps its own stencil and color mask values; only textures and the
        // keyword above are set on it.
        if (batch.Material.OrNull() is not null) return material;
        material.SetKeyword("ONLY_PICTURE", batch.IsUniform && batch.HasPictures);
        material.SetKeyword("ONLY_BOX", batch.IsUniform && batch.HasBoxes);
        material.SetKeyword("NO_PICTURES", !batch.IsUniform && !batch.HasPictures);
        // A batch of only glyphs that isn't uniform gets both NO_ keywords; one with pictures but
        // no boxes gets neither.
        material.SetKeyword("NO_BOXES", !batch.HasPictures && !batch.HasBoxes);
        Set(material, colorMask, batch.StencilValue != 0 ? 0 : 15);
        Set(material, stencil, batch.StencilValue);
        // The value is also the write mask, so a mask with value 4 replaces only that bit and
        // keeps those of other masks. With 0, no bit is written.
        Set(material, stencilWriteMask, batch.StencilValue);
        Set(material, stencilPass, batch.StencilValue != 0 ? (float)StencilOperation.Replace : 0);
        return material;
    }

    private Material CopyMaterial(Material brought, int index)
    {
        while (copies.Count <= index) copies.Add(default);
        var (copy, source, versions) = copies[index];
        var now = (brought.Version, brought.Values.Version);
        if (ReferenceEquals(source, brought) && versions == now) return copy!;
        copy ??= new Material(brought);
        if (copy.Shader != brought.Shader) copy.Shader = brought.Shader;
        copy.CopyFrom(brought);
        copies[index] = new Copy(copy, brought, now);
        return copy;
    }

    /// <summary>Updates the copies of custom materials that have changed.</summary>
    private void UpdateCopies()
    {
        // The list of copies reaches only to the last batch that had a custom material, so it may
        // be shorter. Prepare updates the existing copy in place, which keeps Materials valid.
        for (int i = 0; i < Materials.Length && i < copies.Count; i++)
            if (source[i].Material.OrNull() is { } brought && copies[i].Versions != (brought.Version, brought.Values.Version)) Prepare(source[i], i);
    }

    private Material Create()
    {
        var material = new Material(Shader.Find("Engine/Interface")!);
        material.SetFloat(depthTest, (float)(TestsDepth ? Comparison.LessEqual : Comparison.Always));
        return material;
    }

    private static void Set(Material material, PropertyId id, float value)
    {
        if (material.GetFloat(id) != value) material.SetFloat(id, value);
    }
}
