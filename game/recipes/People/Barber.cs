namespace Recipes.People;

/// <summary>Makes heads: a face that can be read from afar, hair, beards and hats.</summary>
/// <param name="hasEyes">False for heads that are given eyes of their own, which can look around.</param>
internal sealed class Barber(PersonLook look, Skin skin, bool hasEyes)
{
    private static readonly Vector3 middle = new(0, 1.607f, 0.01f);

    public MeshBuilder Cut()
    {
        var head = new MeshBuilder();
        AddFace(head);
        if (look.Hair != HairStyle.None) AddHair(head);
        if (look.Beard) AddBeard(head);
        if (look.Hat != Hat.None) head.Add(look.Hat == Hat.Straw ? PlaitHat() : FeltHat(), Matrix4x4.CreateFromQuaternion(Mathx.Euler(-9, 0, 3)) * Matrix4x4.CreateTranslation(0, 1.682f, -0.004f));
        head.Bind(skin.On(Skeleton.Head));
        if (look.Hair is HairStyle.Tied or HairStyle.Long) AddTail(head);
        return head;
    }

    private void AddFace(MeshBuilder head)
    {
        head.Add(new MeshBuilder { Color = look.Skin, Crease = 50, LightMap = static place => Face.Lay(Shape(place)) }.Sphere(default, 1, 2).Bend(Shape));
        head.LightMap = Face.Lay;
        head.Color = look.Skin * 0.97f;
        head.Crease = 30;
        Vector3 root = new(0, 1.617f, 0.1f), tip = new(0, 1.588f, 0.128f), left = new(-0.014f, 1.58f, 0.1f), right = new(0.014f, 1.58f, 0.1f);
        head.Triangle(root, tip, left).Triangle(root, right, tip).Triangle(left, tip, right);
        head.LightMap = null;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            AddBall(new Vector3(0.09f * side, 1.6f, 0), new Vector3(0.0095f, 0.025f, 0.017f), look.Skin * 0.94f);
            if (hasEyes) AddBall(new Vector3(0.036f * side, 1.612f, 0.1f), new Vector3(0.0098f, 0.0155f, 0.0046f), new Color(0.16f, 0.11f, 0.1f));
            var brow = new MeshBuilder { Color = look.HairColor * 0.8f }.Box(default, new Vector3(0.034f, 0.008f, 0.01f));
            head.Add(brow, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 14 * side, -7 * side)) * Matrix4x4.CreateTranslation(0.037f * side, 1.64f, 0.1f));
        }

        if (look.Beard) return;
        head.Color = look.Skin * 0.62f;
        head.Box(new Vector3(0, 1.558f, 0.0965f), new Vector3(0.026f, 0.005f, 0.008f));

        void AddBall(Vector3 at, Vector3 size, Color color) =>
            head.Add(new MeshBuilder { Color = color, Crease = 60 }.Sphere(default, 1, 1).Bend(place => place * size), at);
    }

    /// <summary>A ball becomes a head: flat cheeks, a narrow chin, a high back.</summary>
    private static Vector3 Shape(Vector3 place)
    {
        float down = Math.Clamp(-place.Y, 0, 1), front = Math.Clamp(place.Z, 0, 1);
        return middle + new Vector3(
            place.X * 0.088f * (1 - (0.34f * down * (0.5f + (0.5f * front)))),
            (place.Y * 0.116f) - (0.012f * down * front),
            (place.Z * 0.104f * (1 - (0.06f * front))) - (0.012f * down * (1 - front)));
    }

    /// <summary>A cap that dives under the skin where the face begins, with strands brushed to one side.</summary>
    private void AddHair(MeshBuilder head)
    {
        var noise = new Noise(3);
        head.Add(new MeshBuilder { Color = look.HairColor, Crease = 28 }.Sphere(default, 1, 2).Bend(place =>
        {
            float hairline = 0.42f + (0.12f * place.X) - (0.5f * MathF.Abs(place.X));
            float face = Mathx.SmoothStep((place.Z - 0.1f) * 3) * Mathx.SmoothStep((hairline - place.Y) * 4);
            float nape = Mathx.SmoothStep((-0.45f - place.Y) * 5);
            float thick = 1.14f + (0.05f * noise.At(place * 2.4f)) - (0.4f * MathF.Max(face, nape));
            return Shape(place * thick) + new Vector3(0, 0.006f, 0);
        }).PaintFaces((place, normal, color) => color * (0.9f + (0.25f * Math.Clamp(normal.Y, 0, 1)) + (0.06f * noise.At(place * 40)))));

        if (look.Hat != Hat.None) return;
        head.Crease = 30;
        foreach (var (from, over, to, width) in (ReadOnlySpan<(Vector3, Vector3, Vector3, float)>)
        [
            (new(-0.03f, 1.715f, 0.06f), new(0.03f, 1.722f, 0.118f), new(0.078f, 1.66f, 0.1f), 0.026f),
            (new(-0.035f, 1.71f, 0.07f), new(-0.012f, 1.708f, 0.122f), new(0.034f, 1.664f, 0.122f), 0.022f),
            (new(-0.04f, 1.712f, 0.05f), new(-0.075f, 1.7f, 0.09f), new(-0.095f, 1.64f, 0.066f), 0.024f),
            (new(0.06f, 1.69f, 0.04f), new(0.1f, 1.66f, 0.05f), new(0.1f, 1.59f, 0.035f), 0.022f),
            (new(0.02f, 1.715f, -0.03f), new(0.012f, 1.74f, -0.075f), new(0.0f, 1.722f, -0.128f), 0.028f),
            (new(-0.03f, 1.68f, -0.08f), new(-0.04f, 1.64f, -0.125f), new(-0.035f, 1.575f, -0.128f), 0.036f),
            (new(0.03f, 1.66f, -0.085f), new(0.045f, 1.62f, -0.12f), new(0.05f, 1.555f, -0.118f), 0.036f),
            (new(0, 1.63f, -0.09f), new(0.004f, 1.585f, -0.112f), new(0.006f, 1.525f, -0.1f), 0.036f),
            (new(-0.065f, 1.64f, -0.05f), new(-0.086f, 1.6f, -0.07f), new(-0.082f, 1.54f, -0.07f), 0.032f),
            (new(0.065f, 1.64f, -0.05f), new(0.09f, 1.6f, -0.065f), new(0.088f, 1.545f, -0.062f), 0.032f),
        ])
        {
            head.Color = look.HairColor * 1.08f;
            head.Sweep([from, over, to], [width, width * 0.9f, 0], 5);
        }
    }

    private void AddBeard(MeshBuilder head)
    {
        head.Add(new MeshBuilder { Color = look.HairColor, Crease = 28 }.Sphere(default, 1, 2).Bend(static place =>
        {
            float jaw = -0.3f + (0.45f * MathF.Max(0, MathF.Abs(place.X) - 0.45f));
            float chin = Mathx.SmoothStep((jaw - place.Y) * 7) * Mathx.SmoothStep((place.Z + 0.15f) * 4);
            return Shape(place * (0.9f + (0.26f * chin))) - new Vector3(0, 0.035f * chin * Math.Clamp(-place.Y, 0, 1), 0);
        }));
    }

    private MeshBuilder PlaitHat()
    {
        // Every other strip is lighter.
        static float Plait(Vector3 place) => ((int)((MathF.Atan2(place.Z, place.X) * 12 / MathF.Tau) + 12) & 1) == 0 ? 0.94f : 1.04f;
        return new MeshBuilder { Color = new Color(0.87f, 0.72f, 0.42f), Crease = 25 }
            .Revolve(
                [new(0.1f, 0), new(0.235f, -0.022f), new(0.24f, -0.014f), new(0.118f, 0.014f), new(0.113f, 0.042f), new(0.1f, 0.075f), new(0.06f, 0.1f), new(0, 0.105f)],
                sides: 12)
            .PaintFaces((place, _, color) => place.Y is > 0.016f and < 0.04f ? look.ScarfColor : color * Plait(place));
    }

    /// <summary>A pointed crown that has slumped, a brim turned up at the sides, and a feather.</summary>
    private MeshBuilder FeltHat()
    {
        var hat = new MeshBuilder { Color = look.CloakColor * 0.8f, Crease = 30 }
            .Revolve([new(0.1f, 0), new(0.19f, -0.012f), new(0.195f, -0.002f), new(0.116f, 0.016f), new(0.108f, 0.05f), new(0.088f, 0.1f), new(0.045f, 0.17f), new(0, 0.2f)], sides: 12)
            .PaintFaces((place, _, color) => place.Y is > 0.018f and < 0.046f ? look.Leather : color)
            .Bend(static place => place + new Vector3(0, MathF.Max(0, MathF.Abs(place.X) - 0.11f) * 0.7f, -1.6f * MathF.Max(0, place.Y - 0.08f) * place.Y));
        hat.Color = look.Trim;
        return hat.Sweep([new(0.1f, 0.03f, 0.03f), new(0.125f, 0.11f, -0.02f), new(0.12f, 0.19f, -0.1f), new(0.1f, 0.23f, -0.2f)], [0.004f, 0.016f, 0.02f, 0.002f], sides: 4);
    }

    /// <summary>Hair that hangs free, on bones of its own.</summary>
    private void AddTail(MeshBuilder head)
    {
        bool isLong = look.Hair == HairStyle.Long;
        var start = isLong ? new Vector3(0, 1.64f, -0.09f) : new Vector3(0, 1.665f, -0.1f);
        var tail = new MeshBuilder { Color = look.HairColor, Crease = 30 };
        if (isLong)
        {
            tail.Tube(8, Ring.At(start, 0.085f), new(0, 1.56f, -0.115f, 0.1f), new(0, 1.44f, -0.125f, 0.08f), new(0, 1.32f, -0.125f, 0))
                .Bend(place => place with { Z = start.Z - 0.02f + ((place.Z - start.Z) * 0.42f) });
        }
        else
        {
            tail.Tube(7, Ring.At(start, 0.024f), new(0, 1.675f, -0.15f, 0.034f), new(0, 1.6f, -0.185f, 0.042f), new(0, 1.5f, -0.185f, 0.032f), new(0, 1.41f, -0.165f, 0));
            tail.Color = look.ScarfColor;
            tail.Tube(7, new(0, 1.667f, -0.118f, 0.032f), new(0, 1.672f, -0.14f, 0.032f));
        }

        head.Add(tail.Bind(skin.Along(
            0.05f, (Skeleton.Head, start), (Person.HairTop, start + new Vector3(0, -0.03f, -0.05f)), (Person.HairEnd, start + new Vector3(0, -0.14f, -0.07f)))));
    }
}
