/*
 * Assembles a lantern from a post, a glass and a flame, with a collider, a light and a sound. The
 * private override creates an object for a single lantern and passes it to the internal Build,
 * which other recipes can call repeatedly with objects they have placed themselves. Meshes are
 * made on the first call and reused, while colliders, lights and sounds are added for each
 * lantern.
 */
using Engine.Audio;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Buildings;

/// <summary>A lantern on a bent post, lit by default. Scripts light and extinguish it by its object "Flame", which is active while lit.</summary>
public sealed class Lantern : Recipe<GameObject>
{
    public float Height = 2.6f;
    public Color Wood = new(0.42f, 0.31f, 0.22f);
    public Color Iron = new(0.25f, 0.24f, 0.27f);
    public Color Glass = new(0.3f, 0.31f, 0.38f);
    public Color Flame = new(1, 0.72f, 0.36f);
    public bool IsLit = true;
    public Material? Surface;

    /// <summary>
    /// Filled by the first build and kept. Height and the colours must be set before it, since
    /// later changes don't reach these meshes; IsLit and Surface are read in every build.
    /// </summary>
    private Mesh? post, glass, flame;

    /// <summary>
    /// Centre of the lamp relative to the foot of the post. Glass, flame, ironwork and light are
    /// placed from it, so they move together.
    /// </summary>
    private Vector3 Lamp => new(0.5f, Height - 0.5f, 0);

    protected override GameObject Build(RecipeContext context) => Build(context, context.CreateObject(nameof(Lantern)));

    /// <summary>Adds the parts of the lantern to an object and returns it. All lanterns built by this instance share their meshes.</summary>
    internal GameObject Build(RecipeContext context, GameObject lantern)
    {
        context.AddMesh(lantern, post ??= BuildPost(), Surface);
        // The capsule covers just the upright, not the arm. With the default Height it spans -0.1
        // to 2.5.
        var body = lantern.AddComponent<CapsuleCollider>();
        (body.Center, body.Height, body.Radius) = (new Vector3(0, 1.2f, 0), Height, 0.2f);
        context.AddMesh(context.CreateObject("Glass", lantern), glass ??= BuildLight(Glass, 1, glow: 0), Surface, ShadowCasting.Off);

        var burning = context.CreateObject("Flame", lantern);
        // The flame is the glass's shape made 6% wider, so it covers the dark glass while active
        // and reveals it when switched off.
        context.AddMesh(burning, flame ??= BuildLight(Flame, 1.06f, glow: 0.6f), Surface, ShadowCasting.Off);
        // As a child of the flame, this object goes on and off with it, taking light and sound
        // along.
        var fire = context.CreateObject("Light", burning, Lamp);
        fire.AddComponent<SoundSource>().Event = "event:/Nature/Embers";
        var light = fire.AddComponent<Light>();
        (light.Kind, light.Color, light.Intensity, light.Range) = (LightKind.Point, new Color(1, 0.72f, 0.4f), 2.2f, 9);
        burning.SetActive(IsLit);
        return lantern;
    }

    private Mesh BuildPost()
    {
        // This local builder hides the field of the same name, which the caller assigns.
        var post = new MeshBuilder { Crease = 20, Color = Wood };
        post.Sweep([new(0, -0.4f, 0), new(0, Height * 0.7f, 0), new(0.08f, Height * 0.93f, 0), new(0.34f, Height, 0), new(0.58f, Height - 0.04f, 0)], [0.1f, 0.075f, 0.065f, 0.055f, 0.04f], sides: 6);
        post.Beam(new(0, Height * 0.66f, 0), new(0.36f, Height - 0.03f, 0), 0.06f, 0.06f);
        post.Color = Iron;
        post.Beam(Lamp + new Vector3(0, 0.2f, 0), Lamp + new Vector3(0, 0.46f, 0), 0.025f, 0.025f);
        // The hood starts at 0.14, where the glass ends, and is wider than it. The plate's top at
        // -0.145 slightly overlaps the glass's lower end at -0.15.
        post.Revolve([new(0.17f, 0.14f), new(0.04f, 0.26f), new(0, 0.27f)], Lamp, sides: 6).Box(Lamp - new Vector3(0, 0.17f, 0), new Vector3(0.22f, 0.05f, 0.22f));
        post.Occlude(reach: 0.5f, strength: 0.4f, rays: 20);
        return post.ToMesh("Post");
    }

    private Mesh BuildLight(Color color, float size, float glow) =>
        new MeshBuilder { Crease = 20, Color = color, Glow = glow }.Revolve([new(0.1f * size, -0.15f), new(0.13f * size, 0.14f)], Lamp, sides: 6).ToMesh("Light");
}
