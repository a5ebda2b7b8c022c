using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>What strewn things are in the game.</summary>
public enum ScatterForm
{
    Object,

    /// <summary>Only seen: thousands of them cost little. They need a mesh, and may throw shadows.</summary>
    Still,

    /// <summary>There only while somebody is near: for things that sound, move or shine. They need a template.</summary>
    Streamed,
}

/// <summary>One kind of thing that is strewn: how it looks from near and far, and what one bumps into.</summary>
[Record]
public sealed class ScatterKind
{
    public string Name = "Thing";
    public ScatterForm As;

    /// <summary>How often it comes, beside the others.</summary>
    public float Share = 1;

    public Mesh? Mesh;

    /// <summary>Takes the place of the mesh from farther away.</summary>
    public Mesh? Far;

    /// <summary>Throws the shadow in place of the mesh. It should be a little smaller.</summary>
    public Mesh? Shadow;
    public bool ThrowsShadow = true;

    public Material? Surface;

    /// <summary>What streamed things look like, sound like and do.</summary>
    public GameObject? Template;

    /// <summary>The smallest and the largest size, as factors.</summary>
    public Vector2 Size = new(0.8f, 1.2f);

    /// <summary>The height of the mesh, by which it is chosen when to show which.</summary>
    public float Height = 8;

    /// <summary>The share of the picture's height below which the far form is shown, and below which nothing is.</summary>
    public float FarBelow = 0.75f;
    public float GoneBelow;

    /// <summary>How thick the post is that one bumps into; 0 for none.</summary>
    public float Trunk;

    public float Lean = 3;

    /// <summary>Whether still things stand square on a slope, as herbs and stones do.</summary>
    public bool LeansWithGround;

    /// <summary>How deep it stands in the ground.</summary>
    public float Sunk = 0.05f;

    internal void Dress(GameObject thing, RecipeContext context)
    {
        if (Trunk > 0) AddPost(thing);
        if (As != ScatterForm.Object) return;
        var ownShadow = Shadow is null && ThrowsShadow ? ShadowCasting.On : ShadowCasting.Off;
        List<Renderer> near = [context.AddMesh(thing, Mesh, Surface, ownShadow)];
        if (Shadow is not null)
        {
            // What disappears with the distance throws its shadow only from near.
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
