/*
 * Assembles a portal from a static ring, a flat whirl and a point light under one parent whose
 * origin is on the ground. Whirl and light sit at the shared centre of the ring, and the whirl's
 * mesh is built around its own origin, so that rotating the object spins it in place. BuildRing
 * and BuildWhirl only return geometry, and Build turns it into objects. The rotation itself isn't
 * done here.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Vaults;

/// <summary>A portal: an upright ring of hewn stones around "Whirl", a rotating whirl of light. Visible from both sides.</summary>
public sealed class Portal : Recipe<GameObject>
{
    private const float Radius = 1.25f;
    private const int Stones = 11, Arms = 7;

    /// <summary>
    /// The centre is at a height of 1.37 m, less than the outer radius of the stones, so the lowest
    /// stone reaches 5 to 9 cm into the ground.
    /// </summary>
    private static readonly Vector3 middle = new(0, Radius + 0.12f, 0);

    public Color Stone = new(0.53f, 0.57f, 0.66f);
    public Color Light = new(1, 0.76f, 0.36f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var portal = context.CreateObject(nameof(Portal));
        var ring = context.CreateObject("Ring", portal);
        context.AddMesh(ring, BuildRing().ToMesh("Ring"), Surface);
        context.AddComponent(ring, "MeshRenderInfo");
        var whirl = context.CreateObject("Whirl", portal, middle);
        context.AddMesh(whirl, BuildWhirl().ToMesh("Whirl"), Surface, ShadowCasting.Off);
        context.AddComponent(whirl, "MeshRenderInfo");
        var light = context.CreateObject("Light", portal, middle).AddComponent<Light>();
        (light.Kind, light.Color, light.Intensity, light.Range) = (LightKind.Point, Light, 2.4f, 9);
        return portal;
    }

    /// <summary>Builds the ring, with a glowing rune on each stone.</summary>
    private MeshBuilder BuildRing()
    {
        var (dice, ring) = (new SeededRandom(12), new MeshBuilder { Crease = 0 });
        for (int i = 0; i < Stones; i++)
        {
            // The half step puts stone 5 at exactly 180 degrees, the very bottom, where the
            // threshold covers its lower part.
            float angle = (i + 0.5f) * 360 / Stones;
            // Each stone is built upright above the origin, since the rotation further down turns
            // it about that point. At a width of 0.62 m, neighbours nearly touch at their inner
            // edges and leave wedges outside.
            var stone = new MeshBuilder { Color = dice.Shade(Stone, 0.14f), Crease = 0 }.Box(new Vector3(0, Radius, 0), new Vector3(0.62f, dice.Between(0.34f, 0.42f), dice.Between(0.4f, 0.48f)));
            (stone.Color, stone.Glow) = (Light, 0.75f);
            // The deepest stone ends 0.24 m from its middle, so runes at 0.245 m are never buried
            // in it, on either side.
            foreach (float side in (ReadOnlySpan<float>)[-0.245f, 0.245f])
                stone.Beam(new Vector3(-0.08f, Radius - 0.07f, side), new Vector3(0.02f, Radius + 0.09f, side), 0.035f, 0.012f).Beam(new Vector3(0.02f, Radius + 0.09f, side), new Vector3(0.09f, Radius - 0.05f, side), 0.035f, 0.012f);
            // Rotation has to come before translation, or the stones would circle the origin on
            // the ground instead of the ring's centre.
            ring.Add(stone, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 0, angle)) * Matrix4x4.CreateTranslation(middle));
        }

        ring.Color = Stone * 0.8f;
        return ring.Box(new Vector3(0, 0.08f, 0), new Vector3(1.7f, 0.16f, 0.9f));
    }

    /// <summary>Builds the whirl: arms of light that wind inwards.</summary>
    private MeshBuilder BuildWhirl()
    {
        const int steps = 9;
        var whirl = new MeshBuilder { Crease = 0 };
        for (int arm = 0; arm < Arms; arm++)
            for (int i = 0; i < steps; i++)
            {
                float near = i / (float)steps, far = (i + 1f) / steps;
                (whirl.Color, whirl.Glow) = (Color.Lerp(Color.White, Light, near), 0.88f - (0.5f * near));
                Vector3 a = At(arm, near, -1), b = At(arm, near, 1), c = At(arm, far, 1), d = At(arm, far, -1);
                // The second quad has the reverse winding, so that the whirl is visible from
                // behind as well.
                whirl.Quad(a, b, c, d).Quad(d, c, b, a);
            }

        return whirl;

        static Vector3 At(int arm, float reach, float side)
        {
            // Points turn further the closer they are to the centre: by 2.4 rad at reach 0 and not
            // at all at the edge, which bends the arms into spirals. Each arm spans 0.4 rad of the
            // 0.9 rad available to it, so gaps remain between arms.
            var (sin, cos) = MathF.SinCos((arm * MathF.Tau / Arms) + (2.4f * (1 - reach)) + (side * 0.2f));
            // The arms end at 1.05 m, about where the inner faces of the stones are. At reach 0
            // both sides meet in the centre, so the innermost quads shrink to triangles.
            return new Vector3(sin, cos, 0) * (reach * (Radius - 0.2f));
        }
    }
}
