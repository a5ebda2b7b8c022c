using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>Whether scattered objects are game objects, drawn by instancing, or streamed.</summary>
public enum ScatterForm
{
    Object,

    /// <summary>Scenery drawn by instancing: thousands of objects cost little. They need a mesh, and may cast shadows.</summary>
    Still,

    /// <summary>Game objects that are loaded only near the hero: for objects with sounds, animations or lights. They need a template.</summary>
    Streamed,
}

/// <summary>A kind of scattered object: its meshes for each distance, and its collider.</summary>
[Record]
public sealed class ScatterKind
{
    public string Name = "Thing";
    public ScatterForm As;

    /// <summary>How often this kind of object is placed, relative to the other kinds.</summary>
    public float Share = 1;

    public Mesh? Mesh;

    /// <summary>The mesh for the lower level of detail (LOD); null for none. Only for <see cref="ScatterForm.Object"/>.</summary>
    public Mesh? Far;

    /// <summary>A simpler, smaller mesh that casts the shadow; null if the visible one does. Only for <see cref="ScatterForm.Object"/>.</summary>
    public Mesh? Shadow;
    public bool ThrowsShadow = true;

    public Material? Surface;

    /// <summary>The template of <see cref="ScatterForm.Streamed"/> objects.</summary>
    public GameObject? Template;

    /// <summary>Minimum and maximum of the random scale of each object.</summary>
    public Vector2 Size = new(0.8f, 1.2f);

    /// <summary>Height of the mesh in metres, from which its height on the screen is calculated.</summary>
    public float Height = 8;

    /// <summary>The height on the screen below which the lower level of detail is used, as a fraction of the image.</summary>
    public float FarBelow = 0.75f;

    /// <summary>
    /// The height on the screen below which the object is hidden, as a fraction of the image; 0 for never. Only for
    /// <see cref="ScatterForm.Object"/>.
    /// </summary>
    public float GoneBelow;

    /// <summary>Radius of the object's collider, an upright capsule, in metres at scale 1; 0 for no collider.</summary>
    public float Trunk;

    public float Lean = 3;

    /// <summary>Whether <see cref="ScatterForm.Still"/> objects are aligned to the slope, like herbs and stones.</summary>
    public bool LeansWithGround;

    /// <summary>Depth to which the object is sunk into the ground, in metres.</summary>
    public float Sunk = 0.05f;

    internal void Dress(GameObject thing, RecipeContext context)
    {
        if (Trunk > 0) AddPost(thing);
        if (As != ScatterForm.Object) return;
        var ownShadow = Shadow is null && ThrowsShadow ? ShadowCasting.On : ShadowCasting.Off;
        List<Renderer> near = [context.AddMesh(thing, Mesh, Surface, ownShadow)];
        if (Shadow is not null)
        {
            // Objects that are hidden at a distance cast shadows only nearby.
            var shadow = context.AddMesh(thing, Shadow, Surface, ShadowCasting.ShadowsOnly);
            if (GoneBelow > 0) near.Add(shadow);
        }

        if (Far is not null) AddLevels(thing, (FarBelow, near), (GoneBelow, [context.AddMesh(thing, Far, Surface, ownShadow)]));
        else if (GoneBelow > 0) AddLevels(thing, (GoneBelow, near));
    }

    private void AddLevels(GameObject thing, params (float Below, List<Renderer> Renderers)[] levels)
    {
        var group = thing.AddComponent<DetailGroup>();
        group.Size = Height;
        group.Levels = Array.ConvertAll(levels, static level => new DetailLevel { ScreenHeight = level.Below, Renderers = [.. level.Renderers] });
    }

    private void AddPost(GameObject thing)
    {
        var post = thing.AddComponent<CapsuleCollider>();
        post.Radius = Trunk;
        post.Height = 4;
        post.Center = new Vector3(0, 1.6f, 0);
    }
}
