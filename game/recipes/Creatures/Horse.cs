/*
 * Builds a horse with saddle, reins and lantern as one mesh, together with its skeleton and
 * attachment points. The inherited Build calls Shape, which adds the torso, neck and legs, shades
 * them, and then adds the head, hair and saddle in their final colours. Each part is made in a
 * MeshBuilder of its own and bound to its bones before it joins the horse, because the parts
 * follow different bones. Coat, Hair and Blanket can vary from horse to horse, while the skeleton
 * and the other colours are shared.
 */
namespace Recipes.Creatures;

/// <summary>The miller's horse: sturdy, with long hair down to its hooves, a saddle and a lantern.</summary>
public sealed class Horse : Creature
{
    /// <summary>
    /// Arm to Foot name pairs of bones, which AddLegs resolves with Rig.Left or Rig.Right. Tail and
    /// Mane name chains, which AddHair reaches link by link.
    /// </summary>
    internal const string Body = "Body", Hips = "Hips", Chest = "Chest", Neck = "Neck", Crest = "Crest", Head = "Head", Arm = "Arm", Knee = "Knee", Hoof = "Hoof", Thigh = "Thigh", Hock = "Hock", Foot = "Foot", Tail = "Tail", Mane = "Mane";

    public Color Coat = new(0.5f, 0.29f, 0.17f);
    public Color Hair = new(0.86f, 0.76f, 0.6f);
    public Color Blanket = new(0.66f, 0.22f, 0.18f);

    /// <summary>
    /// Body comes first because Build uses the first bone as the root. The leg rings in AddLegs
    /// repeat the heights of these joints, such as 0.56 for Knee and 0.58 for Hock, so move both
    /// together or the legs bend in the wrong place.
    /// </summary>
    internal static readonly Rig Skeleton = new Rig()
        .Add(Body, "", new(0, 1.22f, 0)).Add(Hips, Body, new(0, 1.22f, -0.42f)).Add(Chest, Body, new(0, 1.2f, 0.34f))
        .Add(Neck, Chest, new(0, 1.38f, 0.58f)).Add(Crest, Neck, new(0, 1.68f, 0.82f)).Add(Head, Crest, new(0, 1.93f, 0.96f))
        .AddPair(Chest, (Arm, new(0.17f, 1.08f, 0.5f)), (Knee, new(0.18f, 0.56f, 0.53f)), (Hoof, new(0.18f, 0.12f, 0.5f)))
        .AddPair(Hips, (Thigh, new(0.17f, 1.12f, -0.58f)), (Hock, new(0.18f, 0.58f, -0.8f)), (Foot, new(0.18f, 0.12f, -0.7f)))
        .AddChain(Tail, Hips, 0.75f, new(0, 1.36f, -0.86f), new(0, 1.14f, -1.04f), new(0, 0.82f, -1.1f))
        .AddChain(Mane, Crest, 0.65f, new(-0.08f, 1.74f, 0.7f), new(-0.14f, 1.52f, 0.68f));

    private static readonly Color hoof = new(0.2f, 0.16f, 0.15f), leather = new(0.3f, 0.17f, 0.11f), brass = new(0.72f, 0.52f, 0.24f);

    protected override Rig Bones => Skeleton;

    /// <summary>
    /// Places are in the space of the whole horse; Build turns them into offsets from the bone.
    /// HP_mount_sit ends up 0.28 above Body (1.5 - 1.22), and HP_mount_run_sit 0.02 higher still.
    /// </summary>
    protected override (string Name, string Bone, Vector3 Place)[] Points =>
    [
        ("HP_head1", Head, new(0, 2.3f, 1)), ("HP_team_info", Body, new(0, 2.5f, 0)), ("HP_camera_target", Body, new(0, 1.7f, 0)), ("HP_reborn", Body, default),
        ("HP_body_hit", Chest, new(0, 1.2f, 0.6f)), ("HP_mount_sit", Body, new(0, 1.5f, 0.02f)), ("HP_mount_run_sit", Body, new(0, 1.52f, 0.02f)),
    ];

    protected override MeshBuilder Shape(Skin skin)
    {
        var horse = new MeshBuilder { Color = Coat, Crease = 26 };
        // The rings of radius 0 close the torso at both ends.
        horse.Add(new MeshBuilder { Color = Coat, Crease = 26 }
            .Tube(9, new(0, 1.3f, -0.94f, 0), new(0, 1.27f, -0.84f, 0.2f), new(0, 1.23f, -0.56f, 0.33f), new(0, 1.18f, -0.16f, 0.32f), new(0, 1.17f, 0.22f, 0.32f), new(0, 1.22f, 0.54f, 0.27f), new(0, 1.25f, 0.72f, 0.12f), new(0, 1.25f, 0.76f, 0))
            .Deform(Flatten).Bind(skin.Along(0.2f, Hips, Body, Chest)));
        // The neck starts inside the torso, so the two need no common vertices.
        horse.Add(new MeshBuilder { Color = Coat, Crease = 26 }
            .Tube(7, new(0, 1.2f, 0.4f, 0.2f), new(0, 1.4f, 0.6f, 0.21f), new(0, 1.66f, 0.8f, 0.14f), new(0, 1.9f, 0.94f, 0.1f), new(0, 1.98f, 0.98f, 0.07f))
            .Deform(Flatten).Bind(skin.Along(0.12f, Chest, Neck, Crest, Head)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddLegs(horse, skin, side);
        // Faces that look up get 1.04 times their colour, those that look down 0.76 times. It has
        // to come before the head, hair and saddle, which would otherwise be shaded as well.
        horse.PaintFaces(static (_, facing, color) => color * (0.9f + (0.14f * facing.Y)));
        AddHead(horse, skin);
        AddHair(horse, skin);
        AddSaddle(horse, skin);
        return horse;
    }

    /// <summary>
    /// Scales towards X = 0, so it suits only shapes centred there: a leg at 0.18 would also move
    /// inwards, to 0.155. The blanket goes through it too, and so keeps fitting around the torso.
    /// </summary>
    private static Vector3 Flatten(Vector3 place) => place with { X = place.X * 0.86f };

    private void AddLegs(MeshBuilder horse, Skin skin, float side)
    {
        string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
        // Rings are given for the right side, and X is multiplied by side to mirror them.
        foreach (var (upper, lower, end, rings) in (ReadOnlySpan<(string, string, string, Ring[])>)
        [
            (Arm, Knee, Hoof, [new(0.13f, 1.26f, 0.46f, 0.13f), new(0.17f, 1.02f, 0.5f, 0.125f), new(0.18f, 0.76f, 0.53f, 0.078f), new(0.18f, 0.56f, 0.54f, 0.068f), new(0.18f, 0.26f, 0.51f, 0.048f)]),
            (Thigh, Hock, Foot, [new(0.12f, 1.3f, -0.56f, 0.16f), new(0.17f, 1.04f, -0.6f, 0.18f), new(0.18f, 0.8f, -0.7f, 0.1f), new(0.18f, 0.58f, -0.8f, 0.07f), new(0.18f, 0.26f, -0.72f, 0.05f)]),
        ])
        {
            // The hair and the hoof take X and Z from the last ring, so they follow when it moves.
            // Their heights are fixed.
            var (ankle, z) = (rings[^1], rings[^1].Z);
            var leg = new MeshBuilder { Color = Coat, Crease = 26 }.Tube(6, rings.Select(ring => ring with { X = ring.X * side }).ToArray());

            // Long hair falls over the hooves.
            leg.Color = Hair;
            // Begins at 0.32, above the end of the leg at 0.26, and widens from 0.046 to 0.098, so
            // that it covers the end of the leg and the top of the hoof.
            leg.Tube(6, new(ankle.X * side, 0.32f, z, 0.046f), new(ankle.X * side, 0.14f, z, 0.088f), new(ankle.X * side, 0.08f, z + 0.01f, 0.098f));
            leg.Color = hoof;
            leg.Tube(6, new(ankle.X * side, 0.1f, z + 0.02f, 0.07f), new(ankle.X * side, 0, z + 0.03f, 0.095f));
            horse.Add(leg.Bind(skin.Along(0.07f, Of(upper), Of(lower), Of(end))));
        }
    }

    private void AddHead(MeshBuilder horse, Skin skin)
    {
        // The painting sees the head after it was narrowed, and before the eyes, ears and straps
        // are added, so these keep their colours. The muzzle beyond Z = 1.4 is darkened; otherwise
        // a strip 0.07 wide along the top of the nose takes the colour of the hair.
        var head = new MeshBuilder { Color = Coat, Crease = 26 }
            .Tube(7, new(0, 2.02f, 0.9f, 0.05f), new(0, 1.97f, 0.99f, 0.115f), new(0, 1.9f, 1.12f, 0.125f), new(0, 1.78f, 1.28f, 0.086f), new(0, 1.68f, 1.4f, 0.078f), new(0, 1.63f, 1.46f, 0.05f))
            .Deform(static place => place with { X = place.X * 0.8f })
            .PaintFaces((place, facing, color) => place.Z > 1.4f ? color * 0.55f : MathF.Abs(place.X) < 0.035f && facing.Y > 0.35f && place.Z > 1.02f ? Hair : color);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            head.Add(new MeshBuilder { Color = hoof * 0.6f, Crease = 60 }.Sphere(default, 0.021f, 1), new Vector3(0.088f * side, 1.93f, 1.13f));
            head.Shard(new Vector3(0.06f * side, 2.02f, 0.95f), new Vector3(0.1f * side, 2.2f, 0.97f), 0.075f, Vector3.UnitX, Coat, Coat * 0.7f);
        }

        head.Color = leather;
        // Two short tubes form the straps around the nose and behind the forehead. They come after
        // the narrowing and stay round, so they stand out at the sides: 0.128 against 0.115 * 0.8
        // = 0.092 for the head.
        head.Tube(7, new(0, 1.752f, 1.295f, 0.091f), new(0, 1.735f, 1.318f, 0.091f)).Tube(7, new(0, 1.985f, 0.985f, 0.128f), new(0, 1.972f, 1.012f, 0.128f));
        horse.Add(head.Bind(skin.On(Head)));
    }

    private void AddHair(MeshBuilder horse, Skin skin)
    {
        var dice = new SeededRandom(3);
        var mane = new MeshBuilder();
        for (int i = 0; i < 9; i++)
        {
            float along = i / 8f;
            var root = Vector3.Lerp(new Vector3(0, 2.03f, 0.9f), new Vector3(0, 1.52f, 0.5f), along) + new Vector3(0, 0.03f * MathF.Sin(along * 3), 0);
            // The tips all go towards negative X, so the mane falls to the left, where the links
            // of the Mane chain are. The fixed seed repeats the same strands in each build, as
            // long as the order of the draws stays the same.
            mane.Shard(root, root + new Vector3(-0.2f - (0.05f * along), -0.34f - dice.Between(0f, 0.08f), -0.04f), 0.15f, Vector3.UnitZ, Hair * 0.92f, Hair * dice.Between(1, 1.1f), new Vector3(0.09f, 0, 0));
        }

        mane.Shard(new Vector3(0, 2.05f, 0.96f), new Vector3(0.03f, 1.86f, 1.2f), 0.12f, Vector3.UnitX, Hair, Hair, new Vector3(0, 0.03f, 0.04f));
        horse.Add(mane.Bind(skin.Along(0.08f, (Crest, new Vector3(0.06f, 1.9f, 0.75f)), (Rig.LinkOf(Mane, 0), new Vector3(-0.09f, 1.72f, 0.72f)), (Rig.LinkOf(Mane, 1), new Vector3(-0.16f, 1.5f, 0.68f)))));

        var tail = new MeshBuilder();
        // The square of i shapes the end of the tail: the middle strand hangs down to 0.46, the
        // outermost ones only to 0.46 + 0.05 * 4 = 0.66.
        for (int i = -2; i <= 2; i++)
            tail.Shard(new Vector3(0.02f * i, 1.38f, -0.86f), new Vector3(0.075f * i, 0.46f + (0.05f * i * i), -1.14f), 0.17f, Vector3.UnitX, Hair * 0.88f, Hair * 1.05f, new Vector3(0, 0, 0.03f * i * i));
        horse.Add(tail.Bind(skin.Along(0.1f, Hips, Rig.LinkOf(Tail, 0), Rig.LinkOf(Tail, 1), Rig.LinkOf(Tail, 2))));
    }

    private void AddSaddle(MeshBuilder horse, Skin skin)
    {
        // The blanket is a tube slightly wider than the torso, 0.345 against about 0.32. Faces
        // below 1.06 are removed to leave the belly free, and so are those within 0.29 of the
        // axis; dividing X by 0.86 undoes Flatten for that distance. The outer 0.06 at each end
        // becomes a brass border.
        var saddle = new MeshBuilder { Color = Blanket, Crease = 26 }
            .Tube(12, new(0, 1.18f, -0.32f, 0.345f), new(0, 1.18f, -0.26f, 0.345f), new(0, 1.18f, 0.2f, 0.345f), new(0, 1.18f, 0.26f, 0.345f)).Deform(Flatten)
            .RemoveFaces(static place => place.Y < 1.06f || Vector2.Distance(new Vector2(place.X / 0.86f, place.Y), new Vector2(0, 1.18f)) < 0.29f)
            .PaintFaces((place, _, color) => place.Z is < -0.26f or > 0.2f ? brass : color);
        // Bends a unit sphere into a seat: the Z² term raises the front and back by 0.13, and the
        // X² term lowers the sides by 0.16 to follow the back of the horse.
        saddle.Add(new MeshBuilder { Color = leather, Crease = 30 }.Sphere(default, 1, 2).Deform(static place =>
            new Vector3(place.X * 0.19f, 1.49f + (place.Y * 0.05f) + (0.13f * place.Z * place.Z) - (0.16f * place.X * place.X), (place.Z * 0.27f) - 0.02f)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            saddle.Color = leather;
            saddle.Beam(new Vector3(0.24f * side, 1.42f, 0.06f), new Vector3(0.335f * side, 0.98f, 0.1f), 0.035f, 0.012f);
            saddle.Color = brass;
            // A stirrup from three boxes: a sole and two uprights, 0.055 to either side of its
            // centre, which reach up to the end of the strap.
            saddle.Box(new Vector3(0.34f * side, 0.885f, 0.1f), new Vector3(0.12f, 0.016f, 0.08f)).Box(new Vector3(0.285f * side, 0.935f, 0.1f), new Vector3(0.014f, 0.1f, 0.03f)).Box(new Vector3(0.395f * side, 0.935f, 0.1f), new Vector3(0.014f, 0.1f, 0.03f));
        }

        // The miller's lantern, which is always there.
        var lamp = new Vector3(0.33f, 1.22f, -0.4f);
        saddle.Color = brass;
        // Profile points are radius and height around the lamp. The base ends at -0.065 and the
        // roof begins at 0.06, which leaves the gap that the glowing body fills.
        saddle.Revolve([new(0.05f, -0.09f), new(0.055f, -0.07f), new(0.03f, -0.065f)], lamp, 6).Revolve([new(0.05f, 0.06f), new(0.02f, 0.11f), new(0, 0.13f)], lamp, 6);
        (saddle.Color, saddle.Glow) = (new Color(1, 0.6f, 0.13f), 0.35f);
        saddle.Revolve([new(0, -0.065f), new(0.036f, -0.065f), new(0.036f, 0.06f), new(0, 0.06f)], lamp, 6);
        horse.Add(saddle.Bind(skin.On(Body)));

        // The reins need a builder of their own: the saddle follows Body alone, while they run
        // from the nose strap to the front of the seat and must stretch between Head and Body when
        // the neck moves.
        var reins = new MeshBuilder { Color = leather };
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            reins.Tube(4, new(0.07f * side, 1.74f, 1.31f, 0.009f), new(0.17f * side, 1.55f, 0.95f, 0.009f), new(0.2f * side, 1.5f, 0.6f, 0.009f), new(0.03f * side, 1.62f, 0.24f, 0.009f));
        horse.Add(reins.Bind(skin.Along(0.25f, (Body, new Vector3(0, 1.5f, 0.2f)), (Neck, new Vector3(0, 1.5f, 0.5f)), (Crest, new Vector3(0, 1.55f, 0.85f)), (Head, new Vector3(0, 1.7f, 1.2f)))));
    }
}
