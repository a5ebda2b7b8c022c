using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws something at its object's position. Base class for meshes, sprites, lines, trails, particles and canvases.</summary>
/// <remarks>
/// Submesh n is drawn with material n, or not at all if there are fewer materials. Additional materials draw the last submesh again; empty
/// slots use the default material of the derived class, or draw nothing. Derived classes determine the mesh and its bounds, and can rebuild
/// it for each camera.
/// </remarks>
[Exposed]
public abstract class Renderer : Behaviour
{
    private Material?[] materials = [null];
    private List<Material>? ownMaterials;
    private bool receivesShadows = true;
    private int lightMapIndex = -1;
    private Vector4 lightMapPlacement = new(1, 1, 0, 0);

    /// <summary>The block for the whole renderer, then one for each material slot. Emptied blocks are kept for reuse.</summary>
    private MaterialBlock?[] blocks = [];

    // ---- Materials -------------------------------------------------------------------------------------------

    /// <summary>The first material, which other renderers may share.</summary>
    [Exposed]
    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set => SharedMaterials = [value, .. materials.AsSpan(Math.Min(1, materials.Length))];
    }

    /// <summary>The materials in the order of the submeshes. The array is a copy.</summary>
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

    /// <summary>The first material as an instance of this renderer: reading it copies all materials that are still shared.</summary>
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

    /// <summary>The renderer's own copies of its materials. Reading creates them; they are destroyed with the renderer.</summary>
    public Material?[] Materials
    {
        get
        {
            OwnMaterials();
            return SharedMaterials;
        }
        set => SharedMaterials = value;
    }

    /// <summary>The renderer's own materials, like <see cref="Materials"/> but without copying the array: to change them in each frame.</summary>
    public ReadOnlySpan<Material?> MaterialsInPlace
    {
        get
        {
            OwnMaterials();
            return materials;
        }
    }

    /// <summary>Overrides material properties for all submeshes by a copy of a block; null or an empty block removes the overrides.</summary>
    public void SetBlock(MaterialBlock? block) => SetBlockAt(0, block);

    /// <summary>Overrides material properties for one material slot by a copy of a block, in place of the whole renderer's block.</summary>
    public void SetBlock(MaterialBlock? block, int slot) => SetBlockAt(slot + 1, block);

    /// <summary>The material block of the whole renderer, not a copy, for changes in each frame.</summary>
    public MaterialBlock BlockInPlace
    {
        get
        {
            if (blocks.Length == 0) blocks = new MaterialBlock?[1];
            return blocks[0] ??= new MaterialBlock();
        }
    }

    /// <summary>Copies the whole renderer's material block into the given one, or clears that if there is none.</summary>
    public void GetBlock(MaterialBlock into)
    {
        if (blocks.Length > 0 && blocks[0] is { } own) into.CopyFrom(own);
        else into.Clear();
    }

    // ---- Sorting, light and shadows --------------------------------------------------------------------------

    /// <summary>The sorting layer. Higher ones are drawn later within the opaque or transparent pass, whatever the sorting order.</summary>
    [Exposed, Stored] public int SortingLayer { get; set; }

    /// <summary>The order within the sorting layer. Higher ones are drawn later within the opaque or transparent pass.</summary>
    [Exposed, Stored] public int SortingOrder { get; set; }

    [Exposed, Stored] public ShadowCasting ShadowCasting { get; set; } = ShadowCasting.On;

    [Exposed, Stored]
    public bool ReceivesShadows
    {
        get => receivesShadows;
        set => Change(ref receivesShadows, value);
    }

    /// <summary>The index of the light map that contains the renderer's baked light; -1 for none.</summary>
    [Exposed, Stored]
    public int LightMapIndex
    {
        get => lightMapIndex;
        set => Change(ref lightMapIndex, value);
    }

    /// <summary>The renderer's region of the light map: scale in x and y, offset in z and w.</summary>
    [Stored]
    public Vector4 LightMapPlacement
    {
        get => lightMapPlacement;
        set => Change(ref lightMapPlacement, value);
    }

    // ---- Bounds and visibility -------------------------------------------------------------------------------

    /// <summary>The bounding box in world space.</summary>
    public Bounds Bounds => LocalBounds.Transform(BoundsMatrix);

    /// <summary>Whether its bounding box is in the view of any camera. Also updated while the renderer is disabled.</summary>
    [Exposed] public bool IsVisible => Visibility.IsInView(Slot);

    // ---- For derived classes ---------------------------------------------------------------------------------
    // The engine reads mesh, matrices and bounds of many renderers in parallel on several threads, so these members
    // may access only the renderer's own data.

    /// <summary>The mesh to draw now; null for none.</summary>
    protected internal abstract Mesh? DrawnMesh { get; }

    /// <summary>The bounding box before <see cref="BoundsMatrix"/> is applied: by default that of the mesh; a point if there is no mesh.</summary>
    protected internal virtual Bounds LocalBounds => DrawnMesh.OrNull()?.Bounds ?? default;

    /// <summary>The world matrix of the mesh; the identity for a mesh that is built in world space.</summary>
    protected internal virtual Matrix4x4 DrawnMatrix => Transform.WorldMatrix;

    /// <summary>Transforms the local bounding box to world space.</summary>
    protected internal virtual Matrix4x4 BoundsMatrix => DrawnMatrix;

    /// <summary>The material for submeshes whose material slot is empty; null to skip them.</summary>
    protected internal virtual Material? DefaultMaterial => null;

    /// <summary>
    /// The quads that <see cref="BuildFor"/> writes; null for none. With quads, <see cref="DrawnMesh"/> must be <see cref="DynamicQuads.Mesh"/>.
    /// </summary>
    protected internal virtual DynamicQuads? DrawnShape => null;

    /// <summary>Whether <see cref="BuildFor"/> builds the shape for each camera. Queried only when the object becomes active.</summary>
    protected internal virtual bool BuildsForCamera => false;

    /// <summary>Builds the mesh or quads for a camera that has the renderer in view, before the camera's visible objects are drawn.</summary>
    protected internal virtual void BuildFor(Camera camera)
    {
    }

    /// <summary>Makes culling and drawing read the renderer again. Call it after a change of the mesh, its matrix or its bounds.</summary>
    protected internal void Changed() => RenderWorld.MarkChanged(this);

    /// <summary>Sets a field and marks the renderer as changed.</summary>
    protected void Change<T>(ref T field, T value)
    {
        field = value;
        Changed();
    }

    // ---- Internal --------------------------------------------------------------------------------------------

    /// <summary>The renderer's index in the <see cref="RenderWorld"/>; -1 while its object is inactive.</summary>
    internal int Slot { get; set; } = -1;

    internal ReadOnlySpan<Material?> MaterialSlots => materials;

    /// <summary>The vertices after skinning and blend shapes; null for a rigid mesh.</summary>
    internal virtual PosedMesh? Pose => null;

    /// <summary>A version number of the shape. When it changes, the next <see cref="RenderWorld.Refresh"/> updates the bounds.</summary>
    internal virtual int ShapeVersion => DrawnMesh.OrNull()?.Version ?? 0;

    /// <summary>Returns the block of a material slot, or else that of the whole renderer; null for none.</summary>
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

    internal override void OnBeforeRelease()
    {
        base.OnBeforeRelease();
        RenderWorld.Remove(this);
    }

    /// <summary>Copies the original's own materials, which are destroyed with it.</summary>
    internal override void OnCopied(Component original)
    {
        if (((Renderer)original).ownMaterials is { } theirs) OwnMaterials(theirs);
    }

    protected override void Release()
    {
        base.Release();
        if (ownMaterials is null) return;
        foreach (var material in ownMaterials) DestroyNow(material);
    }

    /// <summary>Replaces materials that others use, too, by the renderer's own copies.</summary>
    /// <param name="replaced">Replaces only these; null for all.</param>
    private void OwnMaterials(List<Material>? replaced = null)
    {
        for (int i = 0; i < materials.Length; i++)
        {
            if (materials[i].OrNull() is not { } source || ownMaterials?.Contains(source) == true || replaced?.Contains(source) == false) continue;
            var copy = new Material(source) { Name = replaced is null ? source.Name + " (Instance)" : source.Name };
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
        // An empty block of a slot stays empty, so that the whole renderer's block applies.
        if (index == 0 || !copy.IsEmpty) AddOwnValues(copy);
    }

    /// <summary>Writes the properties that the renderer itself sets, such as a sprite's texture, to a block, in place of the caller's.</summary>
    private protected virtual void AddOwnValues(MaterialBlock block)
    {
    }

    /// <summary>Updates the renderer's own shader properties, such as a sprite's texture.</summary>
    private protected void RefreshOwnValues()
    {
        AddOwnValues(BlockInPlace);
        for (int i = 1; i < blocks.Length; i++)
            if (blocks[i] is { IsEmpty: false } block) AddOwnValues(block);
    }
}
