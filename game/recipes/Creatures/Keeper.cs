/*
 * Builds the rig, the attachment points and the mesh of a giant that wears a bell as its body.
 * Shape passes one MeshBuilder through the Add methods; each makes its piece at its final place,
 * binds it to the bones that should carry it, and adds it. None of them reads what the others
 * added, so a piece can be changed by itself as long as it still fits the bell. The profile in
 * wall shapes the bell and, through OnBell, places the glowing crack on it. Positive x is the
 * creature's right, y is the height above the ground, positive z is the front.
 */
namespace Recipes.Creatures;

/// <summary>The boss of the vaults: mist inside the bell of the watchtower, with its battlements as a crown, and the clapper as a club.</summary>
public sealed class Keeper : Creature
{
    internal const string Body = "Body", Bell = "Bell", Head = "Head", Arm = "Arm", Elbow = "Elbow", Fist = "Fist", Thigh = "Thigh", Knee = "Knee", Foot = "Foot", Keys = "Keys", Mantle = "Mantle";

    /// <summary>
    /// Places are absolute, not relative to the parent. Head, arms, keys and mantle descend from
    /// Bell and swing with it, while the legs hang from Body and stay out of its turns.
    /// </summary>
    internal static readonly Rig Skeleton = new Rig()
        .Add(Body, "", new(0, 1.35f, 0)).Add(Bell, Body, new(0, 1.7f, 0)).Add(Head, Bell, new(0, 2.72f, 0.18f))
        .AddPair(Bell, (Arm, new(0.66f, 2.38f, 0)), (Elbow, new(1.16f, 1.72f, -0.1f)), (Fist, new(1.18f, 1, 0.3f)))
        .AddPair(Body, (Thigh, new(0.36f, 1.3f, 0)), (Knee, new(0.46f, 0.72f, 0.12f)), (Foot, new(0.46f, 0.1f, 0)))
        .AddChain(Keys, Bell, 0.7f, new(-0.62f, 1.5f, 0.5f), new(-0.68f, 1.2f, 0.54f))
        .AddChain(Mantle, Bell, 0.65f, new(0, 2.1f, -0.6f), new(0, 1.4f, -0.95f));

    private static readonly Color bronze = new(0.34f, 0.27f, 0.2f), patina = new(0.25f, 0.4f, 0.39f), iron = new(0.24f, 0.23f, 0.27f), stone = new(0.55f, 0.53f, 0.51f), moss = new(0.33f, 0.43f, 0.22f);

    /// <summary>The profile of the bell from the lip to the crown: radius and height.</summary>
    private static readonly Vector2[] wall = [new(0.98f, 1.02f), new(0.93f, 1.16f), new(0.76f, 1.44f), new(0.66f, 1.8f), new(0.61f, 2.2f), new(0.52f, 2.46f), new(0.3f, 2.62f), new(0, 2.66f)];

    protected override Rig Bones => Skeleton;

    /// <summary>
    /// The right hand point is not at the fist, which is at height 1, but out at the thick end of
    /// the club from AddClapper. HP_head1 at 3.8 clears the crown, whose merlons reach up to 3.59.
    /// </summary>
    protected override (string Name, string Bone, Vector3 Place)[] Points =>
    [
        ("HP_head1", Head, new(0, 3.8f, 0.1f)), ("HP_team_info", Body, new(0, 4, 0)), ("HP_camera_target", Body, new(0, 2, 0)), ("HP_reborn", Body, default),
        ("HP_head_hit", Head, new(0, 2.85f, 0.5f)), ("HP_body_hit", Bell, new(0, 1.7f, 0.75f)), ("HP_back_hit", Bell, new(0, 1.9f, -0.7f)),
        ("HP_right_hand", Rig.Right(Fist), new(1.18f, 0.3f, 1)), ("HP_left_hand", Rig.Left(Fist), new(-1.18f, 0.8f, 0.35f)),
    ];

    protected override MeshBuilder Shape(Skin skin)
    {
        var body = new MeshBuilder();
        AddBell(body, skin);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddLimbs(body, skin, side);
        AddHead(body, skin);
        AddBattlements(body, skin);
        AddClapper(body, skin);
        AddKeys(body, skin);
        AddMantle(body, skin);
        return body;
    }

    // ---- The bell --------------------------------------------------------------------------------------------

    /// <summary>Adds the bell: old bronze, green where the rain ran down, with a glowing crack.</summary>
    private static void AddBell(MeshBuilder body, Skin skin)
    {
        // The sine makes five streaks around the bell, and height adds more green. At 2.2 in the
        // middle of a streak the sum is 0.25 + 0.36 + 0.25 = 0.86, cut to 0.8 so that some bronze
        // shows through.
        var bell = new MeshBuilder { Color = bronze, Crease = 30 }.Revolve(wall, sides: 14)
            .Paint(static (place, _, color) => Color.Lerp(color, patina, Math.Clamp(0.25f + ((place.Y - 1.4f) * 0.45f) + (0.25f * MathF.Sin(MathF.Atan2(place.X, place.Z) * 5)), 0, 0.8f)));
        bell.Color = bronze * 1.2f;
        // The radii are matched to wall by hand: at height 1.5 the wall is 0.743 wide and the band
        // starts at 0.745. A new profile needs new radii, or the bands sink in or float.
        foreach (var (height, radius) in (ReadOnlySpan<(float, float)>)[(1.5f, 0.745f), (2.24f, 0.605f)])
            bell.Revolve([new(radius, height - 0.045f), new(radius + 0.035f, height), new(radius, height + 0.045f)], sides: 14);

        // The dark inside, visible through the opening below.
        bell.Color = MistShapes.Dark * 0.6f;
        // Runs from the axis out to 0.97, just within the lip at 0.98. That is the reverse
        // direction of wall, so the faces look down to the opening instead of outwards.
        bell.Revolve([new(0, 1.3f), new(0.6f, 1.26f), new(0.97f, 1.03f)], sides: 14);
        body.Add(bell.Bind(skin.On(Bell)));

        ReadOnlySpan<Vector2> crack = [new(0.2f, 1.06f), new(0.12f, 1.3f), new(0.24f, 1.46f), new(0.06f, 1.72f), new(0.16f, 1.94f), new(0.02f, 2.16f)];
        var light = new MeshBuilder { Color = MistShapes.Eyes, Glow = 0.85f, Crease = 0 };
        // Starts at 1 because each beam joins a point to the one before it: six points give five
        // beams, narrowing from 0.064 to 0.02 towards the top.
        for (int i = 1; i < crack.Length; i++)
            light.Beam(OnBell(crack[i - 1]), OnBell(crack[i]), 0.075f - (0.011f * i), 0.03f);
        body.Add(light.Bind(skin.On(Bell)));
    }

    /// <summary>Returns the position on the surface of the bell at an angle and a height.</summary>
    /// <param name="place">x is the angle in radians, 0 in front; y is the height in metres.</param>
    private static Vector3 OnBell(Vector2 place)
    {
        // Finds the first ring at or above the height, which relies on wall rising from entry to
        // entry. The height must be over 1.02 and at most 2.66; otherwise there is no pair of
        // rings and the index falls outside the array.
        int above = Array.FindIndex(wall, ring => ring.Y >= place.Y);
        var (low, high) = (wall[above - 1], wall[above]);
        // Straight line between the two rings: height 1.3 lies halfway from 1.16 to 1.44, so the
        // radius is 0.845, halfway from 0.93 to 0.76.
        float radius = Mathx.Lerp(low.X, high.X, (place.Y - low.Y) / (high.Y - low.Y));
        var (sin, cos) = MathF.SinCos(place.X);
        return new Vector3(sin * radius, place.Y, cos * radius);
    }

    // ---- Limbs and head --------------------------------------------------------------------------------------

    private static void AddLimbs(MeshBuilder body, Skin skin, float side)
    {
        string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
        // The first ring is 0.42 from the axis, inside the bell, whose wall is about 0.53 wide
        // there, so the open start of the arm is hidden.
        var arm = new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }
            .Tube(7, new(0.42f * side, 2.42f, 0, 0.2f), new(0.68f * side, 2.36f, 0, 0.27f), new(0.96f * side, 2, -0.06f, 0.19f), new(1.16f * side, 1.7f, -0.1f, 0.16f),
                new(1.18f * side, 1.4f, 0.08f, 0.23f), new(1.18f * side, 1.08f, 0.26f, 0.19f), new(1.18f * side, 0.92f, 0.34f, 0.21f), new(1.18f * side, 0.78f, 0.4f, 0.12f))
            .PaintFaces(static (place, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp((facing.Y * 0.6f) + ((place.Y - 1.4f) * 0.4f), 0, 1)));
        for (int i = 0; i < 4; i++)
        {
            var root = new Vector3(1.28f * side, 1.6f - (0.15f * i), -0.02f + (0.08f * i));
            arm.Shard(root, root + new Vector3(0.24f * side, -0.16f, -0.34f), 0.2f, new Vector3(0.3f * side, 1, 0), MistShapes.Dark, MistShapes.Pale, new Vector3(0, 0.1f, 0));
        }

        body.Add(arm.Bind(skin.Along(0.12f, Of(Arm), Of(Elbow), Of(Fist))));

        // The paint is applied before the shards are added, so they keep their own colours. The
        // top ring, at 1.5, is up inside the bell.
        var leg = new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }
            .Tube(7, new(0.3f * side, 1.5f, 0, 0.26f), new(0.4f * side, 1.1f, 0.06f, 0.28f), new(0.46f * side, 0.72f, 0.12f, 0.19f), new(0.46f * side, 0.3f, 0.02f, 0.2f), new(0.46f * side, 0.06f, 0.08f, 0.28f), new(0.46f * side, 0, 0.1f, 0.24f))
            .PaintFaces(static (_, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp(facing.Y * 0.7f, 0, 1)));
        for (int i = -1; i <= 1; i++)
        {
            var root = new Vector3((0.46f + (0.12f * i)) * side, 0.62f, -0.1f);
            leg.Shard(root, root + new Vector3(0.1f * i * side, -0.5f, -0.22f), 0.18f, Vector3.UnitX, MistShapes.Dark, MistShapes.Pale);
        }

        body.Add(leg.Bind(skin.Along(0.1f, Of(Thigh), Of(Knee), Of(Foot))));
    }

    /// <summary>Adds the head: a long mask in a hood of mist, cracked like the bell.</summary>
    private static void AddHead(MeshBuilder body, Skin skin)
    {
        var head = new MeshBuilder { Color = MistShapes.Dark, Crease = 22 }.Sphere(default, 1, 2)
            .Deform(static place => new Vector3(place.X * 0.33f, 2.86f + (place.Y * 0.38f), 0.1f + (place.Z * 0.3f)));
        // A builder of its own keeps the mask's paint off the hood. The mask reaches z = 0.44 and
        // the hood only 0.4, so the face stands out in front while the wider hood frames it.
        head.Add(new MeshBuilder { Color = MistShapes.Mask, Crease = 20 }.Sphere(default, 1, 2)
            .Deform(static place => new Vector3(place.X * 0.25f * (1 - (0.5f * Math.Clamp(-place.Y, 0, 1))), 2.84f + (place.Y * 0.36f), 0.27f + (place.Z * 0.17f) - (0.04f * place.Y)))
            .PaintFaces(static (place, _, color) =>
            {
                bool isEye = MistShapes.IsHollow(place, new Vector3(0.11f, 2.88f, 0.4f), 0.1f);
                // A slanting line above height 2.92: its middle is at x = 0.07 at height 3 and at
                // 0.12 at 3.1.
                bool isCrack = MathF.Abs(place.X - 0.07f - ((place.Y - 3) * 0.5f)) < 0.02f && place.Y > 2.92f;
                return place.Z < 0.27f || isEye || isCrack ? MistShapes.Dark : color;
            }));
        head.Eye(new Vector3(-0.11f, 2.88f, 0.43f), 0.06f, -20).Eye(new Vector3(0.11f, 2.88f, 0.43f), 0.06f, 20);
        // The middle tip, at height 2.12, comes forward to 0.62, the radius of the bell there, so
        // the beard falls over the bronze and not into it.
        for (int i = -2; i <= 2; i++)
            head.Shard(new Vector3(0.07f * i, 2.6f, 0.32f), new Vector3(0.1f * i, 2.12f + (0.08f * MathF.Abs(i)), 0.62f), 0.15f, Vector3.UnitX, MistShapes.Dusk, MistShapes.Pale);
        body.Add(head.Bind(skin.On(Head)));
    }

    // ---- Parts of the tower ----------------------------------------------------------------------------------

    /// <summary>Adds the crown: the top of a tower around the head, with gaps, and stones on the shoulders.</summary>
    private static void AddBattlements(MeshBuilder body, Skin skin)
    {
        var dice = new SeededRandom(5);
        var crown = new MeshBuilder { Crease = 0 };
        for (int i = 0; i < 16; i++)
        {
            // A course of stones all around, and a merlon on every other one, except for two gaps.
            float angle = i * 22.5f, height = i % 2 == 0 && i is not (6 or 12) ? dice.Between(0.42f, 0.52f) : 0.2f;
            // Half the height is added to 3.07 so that low and tall stones share one base. Sixteen
            // steps of 22.5 degrees close the circle; at radius 0.4 each has about 0.157 of the
            // way round, so stones 0.2 wide overlap. The same angle turns each stone to face
            // outwards.
            AddStone(crown, Vector3.Transform(new Vector3(0, 3.07f + (height / 2), 0.4f), Mathx.Euler(0, angle, 0)) + new Vector3(0, 0, 0.06f), new Vector3(0.2f, height, 0.17f), Mathx.Euler(dice.Between(-3f, 2f), angle + dice.Between(-4f, 4f), dice.Between(-2f, 2f)));
        }

        body.Add(crown.Bind(skin.On(Head)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            var shoulder = new MeshBuilder { Crease = 0 };
            AddStone(shoulder, new Vector3(0.7f * side, 2.62f, -0.02f), new Vector3(0.52f, 0.26f, 0.56f), Mathx.Euler(4, 8 * side, -20 * side));
            AddStone(shoulder, new Vector3(0.62f * side, 2.86f, -0.06f), new Vector3(0.26f, 0.3f, 0.3f), Mathx.Euler(-3, 20 * side, -14 * side));
            for (int i = 0; i < 4; i++)
            {
                var root = new Vector3((0.56f + (0.1f * i)) * side, 2.76f - (0.04f * i), 0.16f);
                shoulder.Shard(root, root + new Vector3(0.06f * side, -0.26f, 0.1f), 0.07f, Vector3.UnitX, moss * 1.2f, moss * 0.8f);
            }

            // Blends from Bell to the arm across the width of the shoulder, so the stones follow a
            // raised arm in part. Each side needs its own builder because the arm bone differs.
            body.Add(shoulder.Bind(skin.Along(0.3f, (Bell, new Vector3(0.3f * side, 2.5f, 0)), (side < 0 ? Rig.Left(Arm) : Rig.Right(Arm), new Vector3(0.95f * side, 2.5f, 0)))));
        }

        // Moss is painted while the box is still upright, then the stone is turned and moved. Each
        // shade also advances dice, so the order of calls decides the look.
        void AddStone(MeshBuilder stones, Vector3 place, Vector3 size, Quaternion turn) => stones.Add(
            new MeshBuilder { Color = dice.Shade(stone, 0.14f), Crease = 0 }.Box(default, size).PaintFaces(static (_, facing, color) => facing.Y > 0.9f ? Color.Lerp(color, moss, 0.5f) : color),
            Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(place));
    }

    /// <summary>Adds the club: the clapper of the bell, as long as a man.</summary>
    private static void AddClapper(MeshBuilder body, Skin skin)
    {
        // Radius 0 at both ends closes the tube to a point. The line passes close to the right
        // fist joint and slopes forward to the ground, thickest with 0.28 at height 0.22.
        var clapper = new MeshBuilder { Color = iron, Crease = 28 }
            .Tube(7, new(1.18f, 1.2f, 0.02f, 0), new(1.18f, 1.18f, 0.04f, 0.07f), new(1.18f, 0.86f, 0.38f, 0.055f), new(1.18f, 0.44f, 0.82f, 0.075f), new(1.18f, 0.36f, 0.91f, 0.2f), new(1.18f, 0.22f, 1.06f, 0.28f), new(1.18f, 0.1f, 1.19f, 0.2f), new(1.18f, 0.02f, 1.27f, 0.08f), new(1.18f, 0, 1.29f, 0))
            .PaintFaces(static (place, facing, color) => color * (0.85f + (0.35f * facing.Y) + (place.Y > 0.5f ? 0.1f : 0)));
        body.Add(clapper.Bind(skin.On(Rig.Right(Fist))));
    }

    private static void AddKeys(MeshBuilder body, Skin skin)
    {
        var keys = new MeshBuilder { Color = bronze * 1.6f, Crease = 20 };
        keys.Beam(new Vector3(-0.62f, 1.56f, 0.5f), new Vector3(-0.68f, 1.22f, 0.55f), 0.025f, 0.025f);
        for (int i = -1; i <= 1; i++)
        {
            var ring = new Vector3(-0.68f + (0.05f * i), 1.2f, 0.56f);
            var tip = ring + new Vector3(0.09f * i, -0.34f + (0.04f * i * i), 0.02f);
            keys.Beam(ring, tip, 0.03f, 0.03f).Box(tip + new Vector3(0.04f, 0.03f, 0), new Vector3(0.09f, 0.07f, 0.02f));
        }

        // The upper end holds to the bell and the keys hang on the links, so they can swing after
        // it.
        body.Add(keys.Bind(skin.Along(0.1f, Bell, Rig.LinkOf(Keys, 0), Rig.LinkOf(Keys, 1))));
    }

    private static void AddMantle(MeshBuilder body, Skin skin)
    {
        var mantle = new MeshBuilder();
        for (int i = -4; i <= 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.3f);
            // The nine roots span 1.2 radians to either side of the back, since -cos points to the
            // rear. The vector (cos, 0, sin) runs along that arc and sets each strip broadside to
            // it. Tips rise from 0.5 in the middle to 0.9 at the edges.
            mantle.Shard(new Vector3(sin * 0.56f, 2.52f, -cos * 0.5f), new Vector3(sin * 1.15f, 0.5f + (0.1f * MathF.Abs(i)), -cos * 1.25f), 0.42f, new Vector3(cos, 0, sin), MistShapes.Dark, MistShapes.Pale, new Vector3(0, 0, -0.12f));
        }

        body.Add(mantle.Bind(skin.Along(0.25f, (Bell, new Vector3(0, 2.5f, -0.5f)), (Rig.LinkOf(Mantle, 0), new Vector3(0, 2, -0.7f)), (Rig.LinkOf(Mantle, 1), new Vector3(0, 1.3f, -0.95f)))));
    }
}
