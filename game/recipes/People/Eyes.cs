using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.People;

/// <summary>A pair of eyes for the bone of the head, as separate objects that can look around. The player chooses the colour of the iris.</summary>
public sealed class Eyes : Recipe<GameObject>
{
    /// <summary>Height of the eyes relative to their width: 1 for round ones.</summary>
    public float Openness = 1;

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var eyes = context.CreateObject(nameof(Eyes));

        // The client limits the rotation of the eyes to some degrees around 180.
        var turned = context.CreateObject("Turned", eyes, yaw: 180);
        var mesh = Eyeball.Draw(Color.White).Deform(Narrow).ToMesh(nameof(Eyes));
        mesh.Uvs = mesh.GetUvs(1);
        mesh.SetUvs(1, []);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            var eye = context.CreateObject(side < 0 ? "Left" : "Right", turned);
            eye.Transform.Position = (Head.Eye * new Vector3(side, 1, 1)) - Skeleton.PlaceOf(Skeleton.Head);
            eye.Transform.Rotation = Quaternion.Identity;
            var ball = context.CreateObject("Ball", eye);
            context.AddMesh(ball, mesh, Surface, ShadowCasting.Off);
            context.AddComponent(ball, "MeshRenderInfo");
        }

        return eyes;

        // Reduces the height of the eye to the fraction Openness. The lower edge moves more than the upper one.
        Vector3 Narrow(Vector3 place) => new(place.X, (place.Y * Openness) + (0.4f * Head.EyeRadius * (1 - Openness)), place.Z);
    }
}

/// <summary>The mesh of the visible part of an eyeball. Its origin is the centre of the eyeball.</summary>
/// <remarks>The texture coordinates of channel 1 mark the iris, whose colour the player chooses: (1, 1) there, (0, 0) elsewhere.</remarks>
internal static class Eyeball
{
    private const int Sides = 10;

    public static MeshBuilder Draw(Color iris)
    {
        var eye = new MeshBuilder { Crease = 180 };
        AddRing(new Color(0.95f, 0.93f, 0.89f), 27, 72, 1);
        eye.Uv1 = static _ => Vector2.One;
        AddRing(iris * 0.5f, 24, 30, 1.004f);
        AddRing(iris, 11, 24, 1.004f);
        eye.Uv1 = null;
        AddRing(new Color(0.06f, 0.05f, 0.06f), 0, 12, 1.01f);

        // A highlight, which is emissive.
        (eye.Color, eye.Glow) = (Color.White, 0.15f);
        eye.Quad(At(0, 0.32f), At(-0.2f, 0.3f), At(-0.18f, 0.12f), At(-0.02f, 0.14f));
        return eye.Deform(static place => place * Head.EyeRadius);

        static Vector3 At(float x, float y) => Vector3.Normalize(new Vector3(x, y, 1)) * 1.03f;

        void AddRing(Color color, float inner, float outer, float size)
        {
            eye.Color = color;
            for (int i = 0; i < Sides; i++)
            {
                var (a, b, c, d) = (On(i, outer), On(i + 1, outer), On(i + 1, inner), On(i, inner));
                eye.Triangle(a, b, c);
                if (inner > 0) eye.Triangle(a, c, d);
            }

            Vector3 On(int side, float angle)
            {
                var (sin, cos) = MathF.SinCos(angle * Mathx.DegreesToRadians);
                var (y, x) = MathF.SinCos((side + 0.5f) * MathF.Tau / Sides);
                return new Vector3(x * sin, y * sin, cos) * size;
            }
        }
    }
}
