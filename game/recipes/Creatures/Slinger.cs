namespace Recipes.Creatures;

/// <summary>A ranged attacker that hovers over the grass: a bell of mist with a crown like a lily, thin arms, and ribbons that hang to the ground.</summary>
public sealed class Slinger : Creature
{
    internal const string Body = "Body", Chest = "Chest", Head = "Head", Arm = "Arm", Elbow = "Elbow", Hand = "Hand", Ribbon = "Ribbon", Crown = "Crown";
    internal const int Ribbons = 5;

    internal static readonly Rig Skeleton = Create();

    protected override Rig Bones => Skeleton;

    protected override (string Name, string Bone, Vector3 Place)[] Points =>
    [
        ("HP_head1", Head, new(0, 2.4f, 0)), ("HP_team_info", Body, new(0, 2.6f, 0)), ("HP_camera_target", Body, new(0, 1.5f, 0)), ("HP_reborn", Body, default),
        ("HP_head_hit", Head, new(0, 1.96f, 0.2f)), ("HP_body_hit", Chest, new(0, 1.4f, 0.2f)),
        ("HP_right_hand", Rig.Right(Hand), new(0.42f, 0.86f, 0.24f)), ("HP_left_hand", Rig.Left(Hand), new(-0.42f, 0.86f, 0.24f)),
    ];

    internal static string RibbonOf(int number) => $"{Ribbon} {"ABCDE"[number]}";

    protected override MeshBuilder Shape(Skin skin)
    {
        var body = new MeshBuilder();
        AddBell(body, skin);
        AddHead(body, skin);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddArm(body, skin, side);
        for (int i = 0; i < Ribbons; i++) AddRibbon(body, skin, i);
        return body;
    }

    /// <summary>Adds the body: petals in two rows around a narrow waist, like a hanging flower.</summary>
    private static void AddBell(MeshBuilder body, Skin skin)
    {
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 20 }
            .Revolve([new(0, 0.86f), new(0.13f, 0.95f), new(0.16f, 1.2f), new(0.2f, 1.45f), new(0.13f, 1.66f), new(0.05f, 1.76f)], sides: 8)
            .Bind(skin.Along(0.15f, Body, Chest)));
        foreach (var (count, from, to, wide, turn) in (ReadOnlySpan<(int, Vector2, Vector2, float, float)>)[(8, new(0.14f, 1.52f), new(0.52f, 0.8f), 0.3f, 0), (7, new(0.1f, 1.7f), new(0.44f, 1.2f), 0.27f, 0.5f)])
        {
            var petals = new MeshBuilder();
            for (int i = 0; i < count; i++)
            {
                var (sin, cos) = MathF.SinCos((i + turn) * MathF.Tau / count);
                petals.Shard(new Vector3(sin * from.X, from.Y, cos * from.X), new Vector3(sin * to.X, to.Y, cos * to.X), wide, new Vector3(cos, 0, -sin),
                    MistShapes.Dark, Color.Lerp(MistShapes.Dusk, MistShapes.Pale, 0.5f + (turn * 0.6f)), new Vector3(sin, 0.3f, cos) * 0.12f);
            }

            body.Add(petals.Bind(skin.Along(0.2f, Body, Chest)));
        }
    }

    /// <summary>Adds the head: a long mask in the shadow of a hood, and a crown of shards that opens behind it like a lily.</summary>
    private static void AddHead(MeshBuilder body, Skin skin)
    {
        var head = new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }.Sphere(default, 1, 1)
            .Deform(static place => new Vector3(place.X * 0.13f, 1.96f + (place.Y * 0.21f), (place.Z * 0.13f) - 0.04f));
        head.Add(new MeshBuilder { Color = MistShapes.Mask, Crease = 20 }.Sphere(default, 1, 2)
            .Deform(static place => new Vector3(place.X * 0.105f * (1 - (0.62f * Math.Clamp(-place.Y, 0, 1))), 1.95f + (place.Y * 0.2f), 0.03f + (place.Z * 0.075f)))
            .PaintFaces(static (place, _, color) => place.Z < 0.03f || MistShapes.IsHollow(place, new Vector3(0.046f, 1.98f, 0.09f), 0.045f) ? MistShapes.Dark : color));
        head.Eye(new Vector3(-0.044f, 1.98f, 0.102f), 0.028f, -26).Eye(new Vector3(0.044f, 1.98f, 0.102f), 0.028f, 26);
        body.Add(head.Bind(skin.On(Head)));

        var crown = new MeshBuilder();
        for (int i = -3; i <= 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.5f);
            float length = 0.66f - (0.09f * MathF.Abs(i));
            var root = new Vector3(sin * 0.06f, 1.96f + (cos * 0.06f), -0.1f);
            crown.Shard(root, root + (new Vector3(sin, cos, -0.3f) * length), 0.17f, new Vector3(cos, -sin, 0), MistShapes.Dark, MistShapes.Pale, new Vector3(sin * 0.06f, 0, 0.2f));
        }

        body.Add(crown.Bind(skin.Along(0.1f, (Head, new Vector3(0, 1.9f, -0.1f)), (Rig.LinkOf(Crown, 0), new Vector3(0, 2.12f, -0.12f)), (Rig.LinkOf(Crown, 1), new Vector3(0, 2.34f, -0.2f)))));
    }

    private static void AddArm(MeshBuilder body, Skin skin, float side)
    {
        string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
        var arm = new MeshBuilder { Color = MistShapes.Dark, Crease = 24 }
            .Tube(5, new(0.2f * side, 1.53f, 0, 0), new(0.25f * side, 1.42f, 0, 0.045f), new(0.36f * side, 1.2f, 0, 0.03f), new(0.41f * side, 0.97f, 0.16f, 0.028f), new(0.42f * side, 0.92f, 0.2f, 0.045f), new(0.42f * side, 0.86f, 0.24f, 0.02f));
        for (int finger = -1; finger <= 1; finger++)
        {
            var root = new Vector3((0.42f + (0.025f * finger)) * side, 0.9f, 0.21f);
            arm.Shard(root, root + new Vector3(0.07f * finger * side, -0.21f + (0.03f * MathF.Abs(finger)), 0.09f), 0.035f, Vector3.UnitX, MistShapes.Dusk, MistShapes.Pale, new Vector3(0, 0, 0.05f));
        }

        body.Add(arm.Bind(skin.Along(0.05f, Of(Arm), Of(Elbow), Of(Hand))));
    }

    private static void AddRibbon(MeshBuilder body, Skin skin, int number)
    {
        string chain = RibbonOf(number);
        var joints = Enumerable.Range(0, 3).Select(link => JointOf(number, link)).ToArray();
        var (sin, cos) = MathF.SinCos(number * MathF.Tau / Ribbons);
        var ribbon = new MeshBuilder { Color = MistShapes.Dusk }
            .Shard(joints[0] + new Vector3(0, 0.14f, 0), joints[2] + new Vector3(sin * 0.05f, -0.48f - (0.1f * (number % 2)), cos * 0.05f), 0.13f, new Vector3(cos, 0, -sin), MistShapes.Dark, MistShapes.Pale)
            .SetAlpha(static place => 0.9f + (0.1f * place.Y));
        body.Add(ribbon.Bind(skin.Along(0.12f, (Body, joints[0] + new Vector3(0, 0.2f, 0)), (Rig.LinkOf(chain, 0), joints[0]), (Rig.LinkOf(chain, 1), joints[1]), (Rig.LinkOf(chain, 2), joints[2]))));
    }

    private static Vector3 JointOf(int ribbon, int link)
    {
        var (sin, cos) = MathF.SinCos(ribbon * MathF.Tau / Ribbons);
        return new Vector3(sin * (0.1f + (0.04f * link)), 0.95f - (0.22f * link), cos * (0.1f + (0.04f * link)));
    }

    private static Rig Create()
    {
        var rig = new Rig().Add(Body, "", new(0, 1.05f, 0)).Add(Chest, Body, new(0, 1.35f, 0)).Add(Head, Chest, new(0, 1.75f, 0))
            .AddPair(Chest, (Arm, new(0.2f, 1.54f, 0)), (Elbow, new(0.36f, 1.2f, 0)), (Hand, new(0.42f, 0.92f, 0.2f)))
            .AddChain(Crown, Head, 0.5f, new(0, 2.12f, -0.12f), new(0, 2.34f, -0.2f));
        for (int i = 0; i < Ribbons; i++) rig.AddChain(RibbonOf(i), Body, 0.85f, JointOf(i, 0), JointOf(i, 1), JointOf(i, 2));
        return rig;
    }
}
