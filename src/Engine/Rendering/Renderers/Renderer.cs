using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Shows something at its object's place: the base of meshes, sprites, lines, trails, particles and canvases.</summary>
/// <remarks>
/// Part n of the mesh is drawn with material n. Materials past the last part draw that part again; empty slots draw nothing.
/// What derives from this says which mesh is drawn and how far it reaches, and may build it anew for each camera.
/// </remarks>
[Exposed]
public abstract class Renderer : Behaviour
{
    private Material?[] materials = [null];
    private List<Material>? ownMaterials;
    private bool receivesShadows = true;
    private int lightMapIndex = -1;
    private Vector4 lightMapPlacement = new(1, 1, 0, 0);

    /// <summary>The values of the whole renderer, then those of each slot. Emptied ones are kept for the next filling.</summary>
    private MaterialBlock?[] blocks = [];

    // ---- Looks -----------------------------------------------------------------------------------------------

    /// <summary>The first material, shared with whoever else uses it.</summary>
    [Exposed]
    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set => SharedMaterials = [value, .. materials.AsSpan(Math.Min(1, materials.Length))];
    }

    /// <summary>The materials in the order of the mesh's parts. The list itself is a copy.</summary>
    [Stored]
    public Material?[] SharedMaterials
    {
        get => (Material?[])materials.Clone();
        set
        {
            materials = (Material?[])value.Clone();
            Changed();
        }
    }

    /// <summary>The first material, for this renderer alone: the first look copies all of them.</summary>
    [Exposed]
    public Material? Material
    {
        get
        {
            OwnMaterials();
            return SharedMaterial;
        }
        set => SharedMaterial = value;
    }

    /// <summary>The materials for this renderer alone. The copies are named after their sources, and die with the renderer.</summary>
    public Material?[] Materials
    {
        get
        {
            OwnMaterials();
            return SharedMaterials;
        }
        set => SharedMaterials = value;
    }

    /// <summary>The same without a copy of the list, for whoever changes them in each frame.</summary>
    public ReadOnlySpan<Material?> MaterialsInPlace
    {
        get
        {
            OwnMaterials();
            return materials;
        }
    }

    /// <summary>Gives all parts values that go before those of their materials; null or an empty block takes them back.</summary>
    public void SetBlock(MaterialBlock? block) => SetBlockAt(0, block);

    /// <summary>Gives one material slot values that replace those of the whole renderer.</summary>
    public void SetBlock(MaterialBlock? block, int slot) => SetBlockAt(slot + 1, block);

    /// <summary>The values of the whole renderer without a copy, for whoever changes them in each frame.</summary>
    public MaterialBlock BlockInPlace
    {
        get
        {
            if (blocks.Length == 0) blocks = new MaterialBlock?[1];
            return blocks[0] ??= new MaterialBlock();
        }
    }

    /// <summary>Copies the renderer's values into a block.</summary>
    public void GetBlock(MaterialBlock into)
    {
        if (blocks.Length > 0 && blocks[0] is { } own) into.CopyFrom(own);
        else into.Clear();
    }

    // ---- Order, light and shadow -----------------------------------------------------------------------------

    /// <summary>Higher layers are drawn later, whatever their order within the layer.</summary>
    [Exposed, Stored] public int SortingLayer { get; set; }

    /// <summary>Higher ones are drawn later.</summary>
    [Exposed, Stored] public int SortingOrder { get; set; }

    [Exposed, Stored] public ShadowCasting ShadowCasting { get; set; } = ShadowCasting.On;

    [Exposed, Stored]
    public bool ReceivesShadows
    {
        get => receivesShadows;
        set => Change(ref receivesShadows, value);
    }

    /// <summary>The scene's light map that holds its baked light, or -1.</summary>
    [Exposed, Stored]
    public int LightMapIndex
    {
        get => lightMapIndex;
        set => Change(ref lightMapIndex, value);
    }

    /// <summary>Its part of the light map: scale in x and y, offset in z and w.</summary>
    [Stored]
    public Vector4 LightMapPlacement
    {
        get => lightMapPlacement;
        set => Change(ref lightMapPlacement, value);
    }

    // ---- Where it is -----------------------------------------------------------------------------------------

    /// <summary>The box around it in the world.</summary>
    public Bounds Bounds => LocalBounds.Transform(BoundsMatrix);

    /// <summary>Whether a camera has it in view, by its box, also while it is switched off.</summary>
    [Exposed] public bool IsVisible => Visibility.IsInView(Slot);

    // ---- For those that derive -------------------------------------------------------------------------------
    // The layer reads mesh, matrices and box of many renderers at once, on several threads: what they do may only touch
    // the renderer's own things.

    /// <summary>What is drawn now; null for nothing. It still counts as a point at its place then.</summary>
    protected internal abstract Mesh? DrawnMesh { get; }

    /// <summary>The box around it before <see cref="DrawnMatrix"/> moves it.</summary>
    protected internal virtual Bounds LocalBounds => DrawnMesh.OrNull()?.Bounds ?? default;

    /// <summary>Takes the mesh to the world. The unit matrix, for a mesh that is built there.</summary>
    protected internal virtual Matrix4x4 DrawnMatrix => Transform.WorldMatrix;

    /// <summary>Takes the local box to the world.</summary>
    protected internal virtual Matrix4x4 BoundsMatrix => DrawnMatrix;

    /// <summary>Stands in for empty material slots; null leaves those parts out.</summary>
    protected internal virtual Material? DefaultMaterial => null;

    /// <summary>Stands in the place of the mesh, which is <see cref="FrameShape.Mesh"/> then: what <see cref="BuildFor"/> has made.</summary>
    protected internal virtual FrameShape? DrawnShape => null;

    /// <summary>Whether <see cref="BuildFor"/> is to be called. Asked when the renderer becomes active.</summary>
    protected internal virtual bool BuildsForCamera => false;

    /// <summary>Builds mesh or shape for a camera that has the renderer in view, right before it draws.</summary>
    protected internal virtual void BuildFor(Camera camera)
    {
    }

    /// <summary>Tells that the mesh, its matrix or the box around it is another from now on.</summary>
    protected internal void Changed() => RenderWorld.Touch(this);

    /// <summary>Sets a value of the renderer and tells the layer.</summary>
    protected void Change<T>(ref T field, T value)
    {
        field = value;
        Changed();
    }

    // ---- For the layer ---------------------------------------------------------------------------------------

    /// <summary>The renderer's place in the <see cref="RenderWorld"/>, or -1.</summary>
    internal int Slot { get; set; } = -1;

    internal ReadOnlySpan<Material?> MaterialSlots => materials;

    /// <summary>The mesh as bones and blend shapes bend it; null for one that keeps its shape.</summary>
    internal virtual PosedMesh? Pose => null;

    /// <summary>Another number when something that the box follows has changed, beside the renderer's own transform.</summary>
    internal virtual int ShapeVersion => DrawnMesh.OrNull()?.Version ?? 0;

    /// <summary>The values of a slot: its own ones, or else those of the whole renderer; null for none.</summary>
    internal MaterialBlock? BlockOf(int slot)
    {
        if (blocks.Length == 0) return null;
        if (slot + 1 < blocks.Length && blocks[slot + 1] is { IsEmpty: false } own) return own;
        return blocks[0] is { IsEmpty: false } common ? common : null;
    }

    internal override void Activate()
    {
        RenderWorld.Add(this);
        base.Activate();
    }

    internal override void Deactivate()
    {
        base.Deactivate();
        RenderWorld.Remove(this);
    }

    internal override void Farewell()
    {
        base.Farewell();
        RenderWorld.Remove(this);
    }

    protected override void Release()
    {
        base.Release();
        if (ownMaterials is null) return;
        foreach (var material in ownMaterials) DestroyNow(material);
    }

    private void OwnMaterials()
    {
        for (int i = 0; i < materials.Length; i++)
        {
            if (materials[i].OrNull() is not { } source || ownMaterials?.Contains(source) == true) continue;
            var copy = new Material(source) { Name = source.Name + " (Instance)" };
            (ownMaterials ??= []).Add(copy);
            materials[i] = copy;
            Changed();
        }
    }

    private void SetBlockAt(int index, MaterialBlock? block)
    {
        if (index >= blocks.Length)
        {
            if (block is null || block.IsEmpty) return;
            Array.Resize(ref blocks, index + 1);
        }

        var copy = blocks[index] ??= new MaterialBlock();
        if (block is null) copy.Clear();
        else copy.CopyFrom(block);
        AddOwnValues(copy);
    }

    /// <summary>Puts the renderer's own values back into its block, after somebody else has set it.</summary>
    private protected virtual void AddOwnValues(MaterialBlock block)
    {
    }

    /// <summary>Has <see cref="AddOwnValues"/> called for the block of the whole renderer.</summary>
    private protected void RefreshOwnValues() => AddOwnValues(BlockInPlace);
}
