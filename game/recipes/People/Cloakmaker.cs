using Engine.Graphics;

namespace Recipes.People;

/// <summary>Builds what people wear on their shoulders: cloak and hood, scarf, satchel.</summary>
internal sealed class Cloakmaker(PersonLook look, Skin skin)
{
    private const int Folds = 12, Rows = 9;
    private const float Top = 1.4f, Hem = 0.44f;

    private readonly MeshBuilder all = new();

    public MeshBuilder Sew()
    {
        if (look.Cloak)
        {
            AddCloak();
            AddMantle();
            AddHood();
        }

        if (look.Scarf) AddScarf();
        if (look.Satchel) AddSatchel();
        return all;
    }

    /// <summary>Adds the cloak: a sheet around the back, open in front, with folds that get deeper towards the hem.</summary>
    private void AddCloak()
    {
        var cloak = new MeshBuilder { Crease = 22 };
        for (int row = 0; row < Rows; row++)
        {
            for (int fold = 0; fold < Folds; fold++)
            {
                cloak.Color = row == Rows - 1 ? look.Trim : look.CloakColor;
                cloak.Quad(At(fold, row + 1, 0), At(fold + 1, row + 1, 0), At(fold + 1, row, 0), At(fold, row, 0));
                cloak.Color = look.CloakColor * 0.62f;
                cloak.Quad(At(fold, row, 0.012f), At(fold + 1, row, 0.012f), At(fold + 1, row + 1, 0.012f), At(fold, row + 1, 0.012f));
            }
        }

        all.Add(cloak.Bind(BoneWeightsAt));
    }

    /// <summary>Returns a position on the cloak. Folds are counted from the right edge to the left one, rows from the top down.</summary>
    /// <param name="inside">The distance from the outer surface inwards, in metres.</param>
    private static Vector3 At(int fold, int row, float inside)
    {
        float down = row == Rows ? 1 : row / (Rows - 0.6f), across = (fold / (float)Folds * 2) - 1;
        float round = across * Mathx.Lerp(102, 84, down) * Mathx.DegreesToRadians;
        float pleat = 1 + (0.1f * down * MathF.Cos(fold * MathF.PI));
        var size = Vector2.Lerp(new Vector2(0.185f, 0.125f), new Vector2(0.3f, 0.27f), MathF.Pow(down, 0.8f)) * pleat;
        size -= new Vector2(inside);
        return new Vector3(-MathF.Sin(round) * size.X, Mathx.Lerp(Top, Hem, down) + (0.05f * down * MathF.Abs(across)), (-MathF.Cos(round) * size.Y) - 0.015f);
    }

    /// <summary>Returns the bone weights of a position on the cloak, which hangs from the chest and moves with three chains of bones.</summary>
    private BoneWeight BoneWeightsAt(Vector3 place)
    {
        float across = Math.Clamp(place.X / 0.2f, -1, 1);
        var (near, far) = (StringOf(across < 0 ? 0 : 2), StringOf(1));
        return Skin.Mix(far, near, _ => Mathx.SmoothStep(MathF.Abs(across)))(place);
    }

    private Func<Vector3, BoneWeight> StringOf(int number)
    {
        return skin.Along(0.1f, (Skeleton.Chest, new Vector3(0, Top, 0)), Link(0), Link(1), Link(2));

        (string, Vector3) Link(int link) => (Person.CloakBone(number, link), Person.CloakJoint(number, link));
    }

    /// <summary>Adds the part of the cloak that covers the shoulders, and moves partly with the arms.</summary>
    private void AddMantle()
    {
        var mantle = new MeshBuilder { Color = look.CloakColor, Crease = 26 }
            .Revolve([new(0.5f, 1.27f), new(1, 1.262f), new(1.02f, 1.3f), new(0.92f, 1.37f), new(0.62f, 1.425f), new(0.36f, 1.455f)], sides: 14)
            .PaintFaces((place, _, color) => place.Y is > 1.264f and < 1.295f && place.Z > -0.6f ? look.Trim : color)
            .Deform(static place =>
            {
                float back = Math.Clamp(-place.Z, 0, 1);
                return new Vector3(place.X * 0.238f, place.Y - (0.05f * back) + (0.03f * MathF.Abs(place.X)), (place.Z * 0.158f) - 0.016f);
            });
        var (left, right) = (skin.On(Skeleton.Of(true, Skeleton.UpperArm)), skin.On(Skeleton.Of(false, Skeleton.UpperArm)));
        all.Add(mantle.Bind(Skin.Mix(
            skin.On(Skeleton.Chest), place => place.X < 0 ? left(place) : right(place), static place => 0.6f * Math.Clamp((MathF.Abs(place.X) - 0.1f) / 0.12f, 0, 1))));
    }

    /// <summary>Adds the hood, folded on the back.</summary>
    private void AddHood()
    {
        var hood = new MeshBuilder { Color = look.CloakColor * 1.08f, Crease = 30 }
            .Sphere(default, 1, 2)
            .PaintFaces((place, _, color) => place.Y > 0.62f ? look.CloakColor * 0.5f : color)
            .Deform(static place =>
            {
                // The top is sunk in, as the opening for the head.
                float opening = Mathx.SmoothStep((place.Y - 0.45f) * 3.5f);
                float point = place.Y < 0 ? 0.035f * (1 - MathF.Abs(place.X)) : 0;
                float narrow = 1 - (0.45f * Math.Clamp(-place.Y, 0, 1));
                return new Vector3(place.X * 0.145f * narrow, ((place.Y - (0.75f * opening)) * 0.1f) - point, place.Z * 0.064f);
            });
        all.Add(hood.Bind(skin.On(Skeleton.Chest)), Matrix4x4.CreateFromQuaternion(Mathx.Euler(-18, 0, 0)) * Matrix4x4.CreateTranslation(0, 1.372f, -0.132f));
    }

    private void AddScarf()
    {
        var scarf = new MeshBuilder { Color = look.ScarfColor, Crease = 35 };
        const int parts = 10;
        var ring = new Ring[parts + 1];
        for (int i = 0; i <= parts; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / parts);
            ring[i] = new Ring(sin * 0.078f, 1.452f - (0.018f * cos), (cos * 0.075f) - 0.005f, 0.033f + (0.004f * (i % 3)));
        }

        scarf.Tube(6, ring);
        scarf.Tube(5, new(0.03f, 1.44f, 0.075f, 0.02f), new(0.05f, 1.36f, 0.125f, 0.032f), new(0.055f, 1.27f, 0.135f, 0.036f), new(0.06f, 1.2f, 0.132f, 0.03f));
        all.Add(scarf.Bind(skin.On(Skeleton.Chest)));
    }

    private void AddSatchel()
    {
        var strap = new MeshBuilder { Color = look.Leather * 0.85f, Crease = 30 };
        const int parts = 14;
        for (int i = 0; i < parts; i++)
        {
            var (a, b) = (Belt(i), Belt(i + 1));
            var wide = new Vector3(0, 0.018f, 0);
            strap.Quad(a - wide, a + wide, b + wide, b - wide);
        }

        all.Add(strap.Bind(skin.Along(0.06f, Skeleton.Pelvis, Skeleton.Waist, Skeleton.Chest)));
        // In front of the cloak's edge.
        var bag = new MeshBuilder { Color = look.Leather, Crease = 20 }.Box(default, new Vector3(0.06f, 0.15f, 0.19f));
        bag.Color = look.Leather * 1.18f;
        bag.Box(new Vector3(-0.006f, 0.035f, 0), new Vector3(0.062f, 0.09f, 0.2f));
        bag.Color = look.Trim;
        bag.Box(new Vector3(-0.04f, -0.008f, 0), new Vector3(0.012f, 0.026f, 0.026f));
        all.Add(bag.Bind(skin.On(Skeleton.Pelvis)), Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 30, -7)) * Matrix4x4.CreateTranslation(-0.176f, 0.85f, 0.108f));

        // Returns a point of the satchel's strap, a loop over the right shoulder and around the left hip.
        static Vector3 Belt(int step)
        {
            float round = step * MathF.Tau / parts;
            var (sin, cos) = MathF.SinCos(round);
            float up = 0.5f + (0.5f * cos);
            return new Vector3(Mathx.Lerp(-0.165f, 0.115f, up), Mathx.Lerp(0.93f, 1.415f, up), sin * Mathx.Lerp(0.135f, 0.125f, up) * (up is > 0.95f ? 0.6f : 1));
        }
    }
}
