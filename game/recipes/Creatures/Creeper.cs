/*
 * Builds the mesh of a low, four-legged creature from tubes, shards and a reshaped sphere, and
 * holds the skeleton that moves it. The inherited Build reads Bones, calls Shape for the mesh and
 * then hangs the attachment points on the bones. Shape adds the torso and legs, tints them, and
 * only then adds the head and the mist, which bring their own colours. CreeperMoves records its
 * clips on the same Skeleton, so the places of the joints affect the mesh, the points and the
 * animations together.
 */
namespace Recipes.Creatures;

/// <summary>A creature that creeps through the grass on pointed feet and leaps: long and low, with a mane of mist that trails behind.</summary>
public sealed class Creeper : Creature
{
    /// <summary>
    /// Arm to Foot exist once for each side and are reached through Rig.Left and Rig.Right. Tail
    /// and Mane are chains, whose links Rig.LinkOf numbers from 0.
    /// </summary>
    internal const string Body = "Body", Hips = "Hips", Chest = "Chest", Neck = "Neck", Head = "Head", Tail = "Tail", Mane = "Mane", Arm = "Arm", Elbow = "Elbow", Paw = "Paw", Thigh = "Thigh", Hock = "Hock", Foot = "Foot";

    /// <summary>
    /// Places are in the space of the whole creature, not relative to the parent bone. Body must
    /// stay first, since Build takes the first bone as the root. The four places of the tail match
    /// the four links that CreeperMoves turns, and its Stand method measures foot offsets from the
    /// places of Paw and Foot.
    /// </summary>
    internal static readonly Rig Skeleton = new Rig()
        .Add(Body, "", new(0, 0.72f, 0)).Add(Hips, Body, new(0, 0.72f, -0.3f)).Add(Chest, Body, new(0, 0.74f, 0.16f)).Add(Neck, Chest, new(0, 0.84f, 0.46f)).Add(Head, Neck, new(0, 0.94f, 0.7f))
        .AddPair(Chest, (Arm, new(0.16f, 0.7f, 0.34f)), (Elbow, new(0.19f, 0.42f, 0.2f)), (Paw, new(0.18f, 0.02f, 0.36f)))
        .AddPair(Hips, (Thigh, new(0.15f, 0.7f, -0.42f)), (Hock, new(0.18f, 0.4f, -0.66f)), (Foot, new(0.17f, 0.02f, -0.46f)))
        .AddChain(Tail, Hips, 0.75f, new(0, 0.78f, -0.62f), new(0, 0.84f, -0.9f), new(0, 0.92f, -1.18f), new(0, 1.02f, -1.42f))
        .AddChain(Mane, Neck, 0.7f, new(0, 0.98f, 0.44f), new(0, 1.08f, 0.16f));

    protected override Rig Bones => Skeleton;

    /// <summary>
    /// Build subtracts the place of the bone from each place here. HP_head1 thus sits 0.36 above
    /// Head (1.3 - 0.94), and HP_reborn, at the origin, 0.72 below Body.
    /// </summary>
    protected override (string Name, string Bone, Vector3 Place)[] Points =>
    [
        ("HP_head1", Head, new(0, 1.3f, 0.7f)), ("HP_team_info", Body, new(0, 1.5f, 0.2f)), ("HP_camera_target", Body, new(0, 0.9f, 0)), ("HP_reborn", Body, default),
        ("HP_head_hit", Head, new(0, 0.95f, 0.9f)), ("HP_body_hit", Chest, new(0, 0.72f, 0.3f)), ("HP_back_hit", Hips, new(0, 0.72f, -0.4f)),
    ];

    protected override MeshBuilder Shape(Skin skin)
    {
        var body = new MeshBuilder { Color = MistShapes.Dark, Crease = 24 };
        // The fourth number of a ring is its radius. Squeezing X narrows the torso evenly because
        // its rings are centred on X = 0; the chest, with radius 0.23, ends up at most 0.19 wide
        // to either side.
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 24 }
            .Tube(7, new(0, 0.76f, -0.66f, 0.05f), new(0, 0.72f, -0.5f, 0.17f), new(0, 0.69f, -0.24f, 0.15f), new(0, 0.69f, 0.06f, 0.17f), new(0, 0.72f, 0.32f, 0.23f), new(0, 0.84f, 0.5f, 0.16f), new(0, 0.94f, 0.66f, 0.1f))
            .Deform(static place => place with { X = place.X * 0.82f })
            .Bind(skin.Along(0.12f, Hips, Chest, Neck)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddLegs(body, skin, side);
        // Must run after the legs and before the head and mist, or it would tint those too. A face
        // that looks straight up at height 0.9 gets 0.7 + 0.2 = 0.9 of Dusk, one that looks
        // sideways there only 0.2, and one that looks down stays dark.
        body.PaintFaces(static (place, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp((facing.Y * 0.7f) + ((place.Y - 0.5f) * 0.5f), 0, 0.9f)));
        AddHead(body, skin);
        AddMist(body, skin);
        return body;
    }

    /// <summary>Adds the front and the hind leg of one side. They are strong at the top, thin below, and end in a point.</summary>
    /// <param name="side">-1 for left, 1 for right.</param>
    private static void AddLegs(MeshBuilder body, Skin skin, float side)
    {
        bool left = side < 0;
        string Of(string name) => left ? Rig.Left(name) : Rig.Right(name);
        // The first ring is centred inside the torso, which hides the open joint between the two
        // shapes. The last has radius 0 and height 0, so the leg ends in a point on the ground.
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 24 }
            .Tube(5, new(0.1f * side, 0.78f, 0.3f, 0.13f), new(0.17f * side, 0.62f, 0.3f, 0.11f), new(0.19f * side, 0.42f, 0.2f, 0.055f), new(0.185f * side, 0.24f, 0.27f, 0.04f), new(0.18f * side, 0.1f, 0.33f, 0.05f), new(0.18f * side, 0, 0.4f, 0))
            .Bind(skin.Along(0.06f, Of(Arm), Of(Elbow), Of(Paw))));
        body.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 24 }
            .Tube(5, new(0.08f * side, 0.78f, -0.4f, 0.1f), new(0.16f * side, 0.6f, -0.47f, 0.13f), new(0.18f * side, 0.4f, -0.65f, 0.05f), new(0.175f * side, 0.22f, -0.56f, 0.038f), new(0.17f * side, 0.1f, -0.5f, 0.048f), new(0.17f * side, 0, -0.42f, 0))
            .Bind(skin.Along(0.06f, Of(Thigh), Of(Hock), Of(Foot))));
    }

    private static void AddHead(MeshBuilder body, Skin skin)
    {
        var head = new MeshBuilder { Color = MistShapes.Mask, Crease = 18 };

        // A narrow mask with a long nose and hollows for the eyes, and two ears like sickles.
        head.Add(new MeshBuilder { Color = MistShapes.Mask, Crease = 18 }.Sphere(default, 1, 2).Deform(static place =>
        {
            // On the unit sphere, front grows from 0 at the middle to 1 at the nose, and hollow
            // falls from 1 to 0 within 1 / 2.6 = 0.38 of an eye. Sign mirrors the eye; it is 0 at
            // X = 0, which has no effect, as hollow only scales X.
            float front = Math.Clamp(place.Z, 0, 1), hollow = Math.Clamp(1 - (Vector3.Distance(place, new Vector3(MathF.Sign(place.X) * 0.72f, 0.2f, 0.62f)) * 2.6f), 0, 1);
            return new Vector3(
                place.X * (0.12f - (0.03f * hollow)) * (1 - (0.66f * front)),
                0.965f + (place.Y * 0.1f * (1 - (0.5f * front))) - (0.08f * front * front),
                0.74f + (place.Z * (place.Z > 0 ? 0.3f : 0.1f)));
        }).PaintFaces(static (place, facing, color) =>
        {
            // These limits apply to the head after Deform, where the nose reaches Z = 0.74 + 0.3 =
            // 1.04. The back, the underside, the tip of the nose and the eye hollows become dark.
            bool isDark = place.Z < 0.73f || facing.Y < -0.55f || place.Z > 1 || MistShapes.IsHollow(place, new Vector3(0.07f, 0.985f, 0.86f), 0.055f);
            return isDark ? MistShapes.Dark : color;
        }));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            head.Eye(new Vector3(0.072f * side, 0.982f, 0.862f), 0.032f, 26 * side);
            head.Shard(new Vector3(0.06f * side, 1.02f, 0.7f), new Vector3(0.15f * side, 1.3f, 0.46f), 0.1f, Vector3.UnitZ, MistShapes.Dark, MistShapes.Pale, new Vector3(0, 0.03f, -0.1f));
        }

        body.Add(head.Bind(skin.On(Head)));
    }

    private static void AddMist(MeshBuilder body, Skin skin)
    {
        var dice = new SeededRandom(5);
        var mane = new MeshBuilder();
        for (int i = 0; i < 9; i++)
        {
            // Multiplying by 5 modulo 9 visits all nine sideways positions once, in the order -1,
            // 0.25, -0.75, 0.5 and so on, so that neighbours along the neck lie far apart. Another
            // number of shards needs a factor that shares no divisor with it.
            float along = i / 8f, side = ((i * 5) % 9 / 4f) - 1;
            var root = new Vector3(0.09f * side, Mathx.Lerp(1, 0.84f, along), Mathx.Lerp(0.6f, 0.18f, along));
            var tip = root + new Vector3((0.14f * side) + dice.Between(-0.04f, 0.04f), dice.Between(0.16f, 0.3f), -dice.Between(0.4f, 0.6f));
            mane.Shard(root, tip, dice.Between(0.12f, 0.18f), new Vector3(1, 0.5f * side, 0), MistShapes.Dusk, MistShapes.Pale, new Vector3(0, -0.1f, 0));
        }

        body.Add(mane.Bind(skin.Along(0.12f, (Neck, new Vector3(0, 0.9f, 0.5f)), (Rig.LinkOf(Mane, 0), new Vector3(0, 1, 0.34f)), (Rig.LinkOf(Mane, 1), new Vector3(0, 1.1f, 0.1f)))));

        var tail = new MeshBuilder { Color = MistShapes.Dusk, Crease = 24 }
            .Tube(5, new(0, 0.75f, -0.58f, 0.07f), new(0, 0.84f, -0.9f, 0.06f), new(0, 0.92f, -1.18f, 0.07f), new(0, 1.04f, -1.46f, 0))
            .PaintFaces(static (place, _, _) => Color.Lerp(MistShapes.Dark, MistShapes.Pale, (-place.Z - 0.6f) / 0.9f));
        for (int i = 0; i < 5; i++)
        {
            // The same trick for five shards: side runs through -1, 0, 1, -0.5, 0.5 while along
            // goes evenly from 0 to 1.
            float side = ((i * 2) % 5 / 2f) - 1, along = i / 4f;
            var root = Vector3.Lerp(new Vector3(0, 0.86f, -0.88f), new Vector3(0, 0.98f, -1.3f), along);
            tail.Shard(root, root + new Vector3(0.2f * side, 0.14f + (0.06f * along), -0.38f), 0.1f, Vector3.UnitX, MistShapes.Dusk, MistShapes.Pale, new Vector3(0, 0.08f, 0));
        }

        body.Add(tail.Bind(skin.Along(0.1f, Hips, Rig.LinkOf(Tail, 0), Rig.LinkOf(Tail, 1), Rig.LinkOf(Tail, 2), Rig.LinkOf(Tail, 3))));
    }
}
