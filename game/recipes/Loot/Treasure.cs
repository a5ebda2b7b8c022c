/*
 * Builds a dropped item as a root object with a child "Body", which carries the mesh and a
 * component for rendering. Build takes the geometry from Shape, which picks it by Kind: some kinds
 * are modelled on the spot, the others in a method of their own. Nothing here is random, so a kind
 * has the same geometry each time.
 */
using Engine.Graphics;

namespace Recipes.Loot;

/// <summary>The kinds of dropped items: five treasures, from the least to the most valuable, and honey bread.</summary>
public enum TreasureKind
{
    Dew,
    Amber,
    RiverPearl,
    MoonGlass,
    LanternHeart,
    HoneyBread,
}

/// <summary>A dropped item, 20 to 30 cm in size, with a slight glow.</summary>
public sealed class Treasure : Recipe<GameObject>
{
    public TreasureKind Kind;

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        // The enum member's name becomes the name of the object and of the mesh, so renaming a
        // member renames them too.
        var treasure = context.CreateObject(Kind.ToString());
        var body = context.CreateObject("Body", treasure);
        context.AddMesh(body, Shape().ToMesh(Kind.ToString()), Surface);
        context.AddComponent(body, "MeshRenderInfo");
        return treasure;
    }

    /// <summary>
    /// The last case catches LanternHeart and also any kind without a case of its own, so a new
    /// kind looks like a heart until it gets one.
    /// </summary>
    private MeshBuilder Shape() => Kind switch
    {
        TreasureKind.Dew => new MeshBuilder { Color = new Color(0.55f, 0.78f, 0.92f), Glow = 0.07f, Crease = 25 }
            .Revolve([new(0, 0), new(0.075f, 0.03f), new(0.09f, 0.085f), new(0.055f, 0.155f), new(0, 0.25f)], sides: 7),
        TreasureKind.Amber => new MeshBuilder { Color = new Color(0.95f, 0.5f, 0.1f), Glow = 0.1f, Crease = 0 }.Sphere(new Vector3(0, 0.09f, 0), 0.11f, 1)
            .Deform(static place => (place * new Vector3(1.1f, 0.85f, 0.8f)) + (new Vector3(1, 0.6f, 0.4f) * (0.02f * MathF.Sin((place.X * 40) + (place.Z * 23))))),
        TreasureKind.RiverPearl => Shell().Add(new MeshBuilder { Color = new Color(0.95f, 0.9f, 0.93f), Glow = 0.12f, Crease = 60 }.Sphere(new Vector3(0, 0.085f, 0.01f), 0.055f, 2)),
        TreasureKind.MoonGlass => Crystals(),
        TreasureKind.HoneyBread => Loaf(),
        _ => Heart(),
    };

    /// <summary>Builds a loaf of honey bread, flat below, with honey in the cuts on its top.</summary>
    private static MeshBuilder Loaf() => new MeshBuilder { Color = new Color(0.78f, 0.47f, 0.2f), Glow = 0.03f, Crease = 35 }.Sphere(default, 1, 2)
        .Deform(static place => new Vector3(place.X * 0.15f, 0.05f + (MathF.Max(place.Y, -0.5f) * 0.09f), place.Z * 0.1f))
        .PaintFaces(static (place, facing, color) => facing.Y > 0.6f && MathF.Abs(MathF.Sin(place.X * 42)) > 0.75f ? new Color(1, 0.75f, 0.3f) : color);

    /// <summary>Builds a shell whose two halves stand open, pale inside.</summary>
    private static MeshBuilder Shell()
    {
        var shell = new MeshBuilder();
        foreach (var (inside, tilt) in (ReadOnlySpan<(float, float)>)[(1, 0), (-1, -68)])
        {
            // The sphere is cut flat on the side that inside names: 1 for the top, -1 for the
            // bottom. The lower half spans 0 to 0.0495 in height, the upper one 0.0405 to 0.09.
            // The flat face looks the way of inside, which is how PaintFaces finds it.
            var half = new MeshBuilder { Color = new Color(0.36f, 0.44f, 0.5f), Crease = 15 }.Sphere(default, 1, 1)
                .Deform(place => new Vector3(place.X * 0.13f, (inside * MathF.Min(place.Y * inside, 0.1f) * 0.045f) + 0.045f, (place.Z * 0.11f) + 0.1f))
                .PaintFaces((_, facing, color) => facing.Y * inside > 0.8f ? new Color(0.86f, 0.78f, 0.82f) : color);
            // Deform has moved each half 0.1 forward, so its back edge is near the origin and the
            // tilt opens it there like a hinge. The translation then takes the shift back.
            shell.Add(half, Matrix4x4.CreateFromQuaternion(Mathx.Euler(tilt, 0, 0)) * Matrix4x4.CreateTranslation(0, 0, -0.1f));
        }

        return shell;
    }

    private static MeshBuilder Crystals()
    {
        var glass = new MeshBuilder { Crease = 0 };
        // The right quaternion acts first, so a crystal leans and is then yawed. In the other
        // order yaw would only spin it about its own axis, and all would lean the same way.
        foreach (var (lean, yaw, size) in (ReadOnlySpan<(float, float, float)>)[(4, 0, 1), (34, 20, 0.66f), (38, 140, 0.72f), (30, 250, 0.58f)])
            glass.Add(new MeshBuilder { Color = new Color(0.62f, 0.55f, 0.98f), Glow = 0.18f, Crease = 0 }.Revolve([new(0.02f, 0), new(0.045f, 0.17f), new(0, 0.26f)], sides: 5),
                Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, yaw, 0) * Mathx.Euler(lean, 0, 0)));
        return glass;
    }

    /// <summary>Builds a lantern heart: a glowing ember in the frame of a small lantern.</summary>
    private static MeshBuilder Heart()
    {
        var heart = new MeshBuilder { Color = new Color(1, 0.6f, 0.13f), Glow = 0.5f, Crease = 0 }.Revolve([new(0, 0.05f), new(0.07f, 0.13f), new(0.055f, 0.19f), new(0, 0.23f)], sides: 6);
        heart.Color = new Color(0.72f, 0.52f, 0.24f);
        for (int i = 0; i < 4; i++)
        {
            // The half step puts the bars at 45, 135, 225 and 315 degrees. They bulge to 0.11
            // around the ember's 0.07 and meet above it at 0.29.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.PI / 2);
            heart.Tube(4, new(sin * 0.05f, 0.01f, cos * 0.05f, 0.012f), new(sin * 0.11f, 0.13f, cos * 0.11f, 0.01f), new(sin * 0.06f, 0.25f, cos * 0.06f, 0.01f), new(0, 0.29f, 0, 0.012f));
        }

        return heart.Revolve([new(0.06f, 0), new(0.07f, 0.02f), new(0, 0.025f)], sides: 8);
    }
}
