/*
 * Builds the rig, the attachment points and the mesh of a heavy creature that stands on fists and
 * feet. Shape makes the trunk, then hands the same MeshBuilder to AddLimbs, AddHead and AddRuin,
 * which bind their own pieces to bones before adding them. BodySurfaceAt forms the trunk and also
 * tells AddRuin where the back is. Bones, points and mesh share one space: positive x is the
 * creature's right, y is the height above the ground, positive z is the front. HulkMoves animates
 * this Skeleton by the bone names declared here.
 */
namespace Recipes.Creatures;

/// <summary>A slow and heavy creature: a hill of mist that walks on its fists and carries stones of the ruin on its back.</summary>
public sealed class Hulk : Creature
{
    internal const string Body = "Body", Hips = "Hips", Chest = "Chest", Head = "Head", Arm = "Arm", Elbow = "Elbow", Fist = "Fist", Thigh = "Thigh", Knee = "Knee", Foot = "Foot", Beard = "Beard", Mantle = "Mantle";

    /// <summary>
    /// Joints are absolute places, not offsets from the parent: Foot is at height 0.08 though Hips
    /// is at 1.1. The tubes in AddLimbs follow these joints, so move both together.
    /// </summary>
    internal static readonly Rig Skeleton = new Rig()
        .Add(Body, "", new(0, 1.2f, -0.1f)).Add(Hips, Body, new(0, 1.1f, -0.38f)).Add(Chest, Body, new(0, 1.4f, 0.08f)).Add(Head, Chest, new(0, 1.4f, 0.56f))
        .AddPair(Chest, (Arm, new(0.62f, 1.6f, 0.2f)), (Elbow, new(0.88f, 0.98f, 0.1f)), (Fist, new(0.8f, 0.28f, 0.4f)))
        .AddPair(Hips, (Thigh, new(0.3f, 0.95f, -0.45f)), (Knee, new(0.4f, 0.5f, -0.24f)), (Foot, new(0.38f, 0.08f, -0.44f)))
        .AddChain(Beard, Head, 0.6f, new(0, 1.16f, 0.72f), new(0, 0.9f, 0.76f))
        .AddChain(Mantle, Chest, 0.7f, new(0, 1.3f, -0.72f), new(0, 0.95f, -0.98f));

    private static readonly Color stone = new(0.55f, 0.53f, 0.51f), moss = new(0.33f, 0.43f, 0.22f);

    protected override Rig Bones => Skeleton;

    /// <summary>
    /// HP_head1 and HP_team_info hang from Body, so a turn of the head does not swing them; 3.3
    /// clears the topmost stone, whose centre is at 3.
    /// </summary>
    protected override (string Name, string Bone, Vector3 Place)[] Points =>
    [
        ("HP_head1", Body, new(0, 3.3f, 0)), ("HP_team_info", Body, new(0, 3.3f, 0)), ("HP_camera_target", Body, new(0, 1.5f, 0)), ("HP_reborn", Body, default),
        ("HP_head_hit", Head, new(0, 1.4f, 0.8f)), ("HP_body_hit", Chest, new(0, 1.2f, 0.5f)), ("HP_back_hit", Chest, new(0, 1.5f, -0.7f)),
        ("HP_right_hand", Rig.Right(Fist), new(0.78f, 0.05f, 0.45f)), ("HP_left_hand", Rig.Left(Fist), new(-0.78f, 0.05f, 0.45f)),
    ];

    protected override MeshBuilder Shape(Skin skin)
    {
        var body = new MeshBuilder();
        // Painting follows Deform because it reads heights of the finished body: the top of the
        // back, at 1.98 and facing up, gets 0.6 + 0.31 = 0.91 of Dusk, while an upright face at
        // 1.2 stays Dark.
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }.Sphere(default, 1, 2).Deform(BodySurfaceAt)
            .PaintFaces(static (place, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp((facing.Y * 0.6f) + ((place.Y - 1.2f) * 0.4f), 0, 1)))
            .Bind(skin.Along(0.25f, Hips, Chest)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddLimbs(body, skin, side);
        AddHead(body, skin);
        AddRuin(body, skin);
        return body;
    }

    /// <summary>Maps a point of the unit sphere to the surface of the body: high shoulders, a hump, a narrow end.</summary>
    private static Vector3 BodySurfaceAt(Vector3 place)
    {
        float front = (place.Z * 0.5f) + 0.5f;
        // Needs a point of the unit sphere, so that front runs from 0 at the tail to 1 at the
        // chest. The top point (0, 1, 0) has front 0.5 and lands at height 1.34 + 0.52 + 0.12 =
        // 1.98.
        return new Vector3(place.X * Mathx.Lerp(0.4f, 0.74f, Mathx.SmoothStep(front * 1.5f)), 1.34f + (place.Y * Mathx.Lerp(0.38f, 0.66f, front)) + (0.24f * front), (place.Z * 0.74f) - 0.08f);
    }

    private static void AddLimbs(MeshBuilder body, Skin skin, float side)
    {
        string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
        // Each ring is a centre and a radius, from the shoulder to the ground. The arm thins to
        // 0.19 beside the elbow joint and swells to 0.29 below it.
        var arm = new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }
            .Tube(7, new(0.42f * side, 1.72f, 0.16f, 0.26f), new(0.66f * side, 1.58f, 0.2f, 0.34f), new(0.82f * side, 1.2f, 0.13f, 0.22f), new(0.88f * side, 0.94f, 0.1f, 0.19f),
                new(0.85f * side, 0.62f, 0.26f, 0.29f), new(0.8f * side, 0.3f, 0.4f, 0.25f), new(0.78f * side, 0.12f, 0.45f, 0.26f), new(0.78f * side, 0, 0.47f, 0.16f))
            .PaintFaces(static (place, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp((facing.Y * 0.6f) + ((place.Y - 1.1f) * 0.5f), 0, 1)));

        // Mist stands off the forearms like the fur of an ox.
        for (int i = 0; i < 4; i++)
        {
            var root = new Vector3((0.93f - (0.02f * i)) * side, 0.92f - (0.17f * i), 0.06f + (0.09f * i));
            arm.Shard(root, root + new Vector3(0.2f * side, -0.22f, -0.28f), 0.2f, new Vector3(0.3f * side, 1, 0), MistShapes.Dark, MistShapes.Pale, new Vector3(0, 0.08f, 0));
        }

        body.Add(arm.Bind(skin.Along(0.12f, Of(Arm), Of(Elbow), Of(Fist))));
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }
            .Tube(6, new(0.2f * side, 1.14f, -0.44f, 0.22f), new(0.32f * side, 0.86f, -0.42f, 0.26f), new(0.4f * side, 0.5f, -0.26f, 0.17f), new(0.38f * side, 0.16f, -0.42f, 0.16f), new(0.38f * side, 0, -0.36f, 0.2f))
            .Bind(skin.Along(0.1f, Of(Thigh), Of(Knee), Of(Foot))));
    }

    /// <summary>Adds the head: a broad mask that hangs low between the shoulders, with a beard of mist.</summary>
    private static void AddHead(MeshBuilder body, Skin skin)
    {
        var head = new MeshBuilder { Color = MistShapes.Mask, Crease = 20 }.Sphere(default, 1, 2)
            .Deform(static place => new Vector3(place.X * 0.27f * (1 - (0.4f * Math.Clamp(-place.Y, 0, 1))), 1.4f + (place.Y * 0.26f), 0.64f + (place.Z * (place.Z > 0 ? 0.17f : 0.22f)) - (0.05f * place.Y)))
            .PaintFaces(static (place, _, color) =>
            {
                bool isEye = MistShapes.IsHollow(place, new Vector3(0.115f, 1.42f, 0.78f), 0.1f);
                // A slanting line above height 1.47: its middle is at x = -0.06 at height 1.5 and
                // at -0.1 at 1.6.
                bool isCrack = MathF.Abs(place.X + 0.06f + ((place.Y - 1.5f) * 0.4f)) < 0.016f && place.Y > 1.47f;
                return place.Z < 0.64f || isEye || isCrack ? MistShapes.Dark : color;
            });
        head.Eye(new Vector3(-0.115f, 1.42f, 0.8f), 0.052f, -22).Eye(new Vector3(0.115f, 1.42f, 0.8f), 0.052f, 22);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            head.Shard(new Vector3(0.2f * side, 1.5f, 0.58f), new Vector3(0.62f * side, 1.62f, 0.86f), 0.16f, Vector3.UnitY, MistShapes.Dusk, MistShapes.Pale, new Vector3(-0.06f * side, 0.22f, 0));
        body.Add(head.Bind(skin.On(Head)));

        var beard = new MeshBuilder();
        for (int i = -2; i <= 2; i++)
            beard.Shard(new Vector3(0.08f * i, 1.26f, 0.7f), new Vector3(0.12f * i, 0.7f + (0.09f * MathF.Abs(i)), 0.78f), 0.16f, Vector3.UnitX, MistShapes.Dusk, MistShapes.Pale);
        // Runs from the head through both links, so the roots hold to the chin while the tips can
        // swing.
        body.Add(beard.Bind(skin.Along(0.1f, Head, Rig.LinkOf(Beard, 0), Rig.LinkOf(Beard, 1))));
    }

    /// <summary>Adds the hewn stones on the back, with grass in their joints, and ribbons of mist behind them.</summary>
    private static void AddRuin(MeshBuilder body, Skin skin)
    {
        // The fixed seed gives the same ruin in each build. Turns, shades and grass draw from it
        // in sequence, so an extra stone early on changes those after it.
        var dice = new SeededRandom(11);
        var ruin = new MeshBuilder { Crease = 0 };
        foreach (var (x, z, size) in (ReadOnlySpan<(float, float, Vector3)>)
        [
            (-0.5f, 0.3f, new(0.5f, 0.4f, 0.44f)), (0.52f, 0.26f, new(0.44f, 0.42f, 0.5f)), (0.05f, 0.46f, new(0.46f, 0.34f, 0.36f)),
            (-0.42f, -0.3f, new(0.46f, 0.4f, 0.42f)), (0.5f, -0.3f, new(0.4f, 0.36f, 0.44f)), (0.06f, -0.62f, new(0.5f, 0.36f, 0.4f)),
        ])
        {
            var on = BodySurfaceAt(Vector3.Normalize(new Vector3(x, 0.9f, z)));
            // The right factor acts first: the stone spins about its own upright axis, then leans
            // outwards with the back.
            var turn = Mathx.FromToRotation(Vector3.UnitY, Vector3.Normalize(new Vector3(x, 1, z * 0.7f))) * Mathx.Euler(0, dice.Between(-24f, 24f), 0);
            AddStone(on - new Vector3(0, size.Y * 0.1f, 0), size, turn);
        }

        // Half a window still stands.
        AddStone(new Vector3(-0.3f, 2.26f, -0.02f), new Vector3(0.24f, 0.36f, 0.28f), Mathx.Euler(0, 6, 5));
        AddStone(new Vector3(-0.34f, 2.6f, -0.02f), new Vector3(0.22f, 0.34f, 0.26f), Mathx.Euler(0, -5, 6));
        // From here the stones lean towards the middle, by 32 and then 78 degrees, as the start of
        // an arch that the lower right post does not meet.
        AddStone(new Vector3(-0.25f, 2.88f, -0.02f), new Vector3(0.24f, 0.3f, 0.27f), Mathx.Euler(0, 4, -32));
        AddStone(new Vector3(-0.01f, 3, -0.02f), new Vector3(0.24f, 0.26f, 0.26f), Mathx.Euler(0, -4, -78));
        AddStone(new Vector3(0.3f, 2.24f, -0.02f), new Vector3(0.25f, 0.4f, 0.28f), Mathx.Euler(0, -8, -6));
        AddStone(new Vector3(0.34f, 2.52f, 0), new Vector3(0.22f, 0.2f, 0.26f), Mathx.Euler(0, 12, -12));

        for (int i = 0; i < 9; i++)
        {
            var root = BodySurfaceAt(Vector3.Normalize(new Vector3(dice.Between(-0.5f, 0.5f), 0.9f, dice.Between(-0.6f, 0.5f)))) + new Vector3(0, 0.04f, 0);
            ruin.Shard(root, root + new Vector3(dice.Between(-0.1f, 0.1f), dice.Between(0.2f, 0.34f), dice.Between(-0.12f, 0.04f)), 0.06f, Vector3.UnitX, moss * 0.8f, moss * 1.3f);
        }

        // Bound to the chest alone, so the stones stay rigid while the trunk bends between Hips
        // and Chest.
        body.Add(ruin.Bind(skin.On(Chest)));

        var mantle = new MeshBuilder();
        for (int i = -3; i <= 3; i++)
        {
            var root = new Vector3(0.13f * i, 1.5f - (0.03f * i * i), -0.6f + (0.025f * i * i));
            mantle.Shard(root, new Vector3(0.2f * i, 0.52f + (0.06f * MathF.Abs(i)), -1.08f + (0.03f * i * i)), 0.26f, Vector3.UnitX, MistShapes.Dark, MistShapes.Pale, new Vector3(0, 0, -0.1f));
        }

        // Chest gets an explicit place at the back, since its joint lies far forward inside the
        // trunk. The other two places repeat the Mantle joints of Skeleton and must move with
        // them.
        body.Add(mantle.Bind(skin.Along(0.15f, (Chest, new Vector3(0, 1.55f, -0.5f)), (Rig.LinkOf(Mantle, 0), new Vector3(0, 1.3f, -0.72f)), (Rig.LinkOf(Mantle, 1), new Vector3(0, 0.95f, -0.98f)))));

        // Painted before it is turned, so moss marks the stone's own top, even on the one tipped
        // by 78 degrees. Rotation comes before translation, or the stone would swing around the
        // origin.
        void AddStone(Vector3 place, Vector3 size, Quaternion turn) => ruin.Add(
            new MeshBuilder { Color = dice.Shade(stone, 0.14f), Crease = 0 }.Box(default, size).PaintFaces(static (_, facing, color) => facing.Y > 0.9f ? Color.Lerp(color, moss, 0.6f) : color),
            Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(place));
    }
}
