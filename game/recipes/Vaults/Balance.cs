/*
 * Builds the slab as the parent of the ball, the hollow and its glow, so that tilting the slab
 * carries them all along. Build sets up the objects and their materials, while BuildSlab supplies
 * only the visible mesh. Heights are relative to the surface of the slab, which is at y = 0 in
 * both the mesh and the collider. Nothing here tilts the slab or rolls the ball.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Vaults;

/// <summary>A puzzle: a round slab that tilts under the hero, who has to roll its child "Ball" into its child "Hollow".</summary>
public sealed class Balance : Recipe<GameObject>
{
    public float Radius = 2.4f;

    /// <summary>Position of the hollow on the slab: x and z from the centre, in metres.</summary>
    public Vector2 Hollow = new(-0.9f, -1.3f);
    public Color Stone = new(0.5f, 0.53f, 0.62f);
    public Color Bronze = new(0.62f, 0.46f, 0.24f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var slab = context.CreateObject(nameof(Balance));
        slab.Layer = context.FindLayer("Ground");
        context.AddMesh(slab, BuildSlab().ToMesh("Slab"), Surface);
        // The collider is a plain disc with a flat top at y = 0. Kerb and hollow exist only in the
        // mesh, so physics doesn't feel them.
        context.AddCollider(slab, new MeshBuilder().Revolve([new(0, -0.2f), new(Radius, -0.2f), new(Radius, 0), new(0, 0)], sides: 20), "Slab");

        var ball = context.CreateObject("Ball", slab, new Vector3(0, 0.2f, 0));
        // The ball's radius equals its height above the slab, so it rests on the surface. The dark
        // bands around x = 0 and y = 0 make its rolling visible.
        context.AddMesh(ball, new MeshBuilder { Color = Bronze, Crease = 40 }.Sphere(default, 0.2f, 2).PaintFaces(static (place, _, color) => MathF.Abs(place.X) < 0.035f || MathF.Abs(place.Y) < 0.035f ? color * 0.45f : color).ToMesh("Ball"), Surface);
        var glow = context.CreateObject("Glow", context.CreateObject("Hollow", slab, new Vector3(Hollow.X, 0.012f, Hollow.Y)));
        context.AddMesh(glow, new MeshBuilder { Color = new Color(1, 0.74f, 0.36f), Glow = 0.8f, Crease = 0 }.Revolve([new(0.34f, 0), new(0.2f, 0)], sides: 16).ToMesh("Glow"), Surface, ShadowCasting.Off);
        // The glow starts switched off. Once active, it shows only outside the bronze rim, from
        // about 0.26 to 0.34 m, because the rim is higher.
        glow.SetActive(false);
        return slab;
    }

    /// <summary>Builds the slab: stones in rings, a kerb that keeps the ball in, and the hollow with its rim of bronze.</summary>
    private MeshBuilder BuildSlab()
    {
        var (dice, slab) = (new SeededRandom(9), new MeshBuilder { Crease = 0, Color = Stone * 0.6f });
        slab.Revolve([new(0, -0.22f), new(Radius, -0.2f), new(Radius, -0.01f), new(0, -0.01f)], sides: 24);
        // The last ring ends at Radius - 0.16, where the foot of the kerb begins, so Radius has to
        // stay above 1.66.
        foreach (var (inner, outer, count) in (ReadOnlySpan<(float, float, int)>)[(0, 0.7f, 6), (0.7f, 1.5f, 11), (1.5f, Radius - 0.16f, 16)])
            for (int i = 0; i < count; i++)
            {
                const float joint = 0.025f;
                // Dividing by the outer radius turns the joint from metres into an angle. In the
                // ring that ends at 0.7 m, 0.025 / 0.7 is about 0.036 rad on either side of a
                // stone, which leaves 5 cm between neighbours at the outer edge and less further
                // in. The darker base, 1 cm lower, shows through.
                float from = (i * MathF.Tau / count) + (joint / outer), to = ((i + 1) * MathF.Tau / count) - (joint / outer);
                slab.Color = dice.Shade(Stone, 0.13f);
                slab.Quad(At(from, inner + joint), At(from, outer), At(to, outer), At(to, inner + joint));
            }

        slab.Color = Stone * 0.85f;
        slab.Revolve([new(Radius, -0.02f), new(Radius, 0.07f), new(Radius - 0.14f, 0.07f), new(Radius - 0.16f, 0)], sides: 24);
        slab.Color = Bronze;
        // Rim and floor of the hollow lie a few millimetres above the stones, since at y = 0 they
        // would share a plane with them and flicker.
        slab.Revolve([new(0.27f, 0.002f), new(0.25f, 0.02f), new(0.2f, 0.02f), new(0.19f, 0.004f)], new Vector3(Hollow.X, 0, Hollow.Y), sides: 16);
        slab.Color = Stone * 0.3f;
        return slab.Revolve([new(0.19f, 0.005f), new(0, 0.004f)], new Vector3(Hollow.X, 0, Hollow.Y), sides: 16);

        static Vector3 At(float angle, float reach) => new(MathF.Sin(angle) * reach, 0, MathF.Cos(angle) * reach);
    }
}
