/*
 * Generates meshes for decorations, which callers reach through the list All: they pick an entry
 * and call its function with a random generator. Each function returns a new builder with its
 * geometry already in the place the origin demands, with the wall at z = 0 and the floor at y = 0.
 * The generator is the only source of variety, so the same seed gives the same prop. Adding or
 * reordering draws changes everything that is drawn afterwards, including later props that share
 * the generator.
 */
namespace Recipes.Vaults;

/// <summary>Props for the corridors of a dungeon. Their origin is on the floor at a wall: x runs along it, z away from it.</summary>
internal static class Remains
{
    private static readonly Color wood = new(0.4f, 0.29f, 0.2f), iron = new(0.24f, 0.23f, 0.26f), stone = new(0.47f, 0.5f, 0.58f);

    /// <summary>The kinds of props, each with the function that builds its mesh.</summary>
    /// <remarks>
    /// They have no colliders. Characters would climb onto them, since the navigation mesh is built before the props are activated, and so
    /// doesn't lead around them.
    /// </remarks>
    public static IReadOnlyList<(string Name, Func<SeededRandom, MeshBuilder> Build)> All { get; } =
        [("Roots", BuildRoots), ("Rubble", BuildRubble), ("Cart", BuildCart), ("Web", BuildWeb), ("Lichen", BuildLichen)];

    /// <summary>Builds roots that grow down from a joint between the stones.</summary>
    private static MeshBuilder BuildRoots(SeededRandom dice)
    {
        var roots = new MeshBuilder { Crease = 40 };
        // Both arrays are refilled for each root, which works only as long as Sweep doesn't hold
        // on to them.
        var (path, radii) = (new Vector3[5], new float[5]);
        for (int i = 0; i < 7; i++)
        {
            roots.Color = dice.Shade(wood * 0.9f, 0.15f);
            // The roots fan out: sideways drift runs from -0.3 m per step for the first to 0.3 m
            // for the last. Four steps of 0.35 to 0.6 m down from 3.4 m put the tips 1 to 2 m
            // above the floor.
            Vector3 at = new(dice.Between(-0.5f, 0.5f), 3.4f, 0), way = new((i - 3) * 0.1f, -0.45f, 0);
            float thick = dice.Between(0.05f, 0.1f);
            for (int k = 0; k < path.Length; k++)
            {
                (path[k], radii[k]) = (at, thick * (1 - (k / 4f)));
                at += way + new Vector3(dice.Between(-0.18f, 0.18f), dice.Between(-0.15f, 0.1f), 0);
                // Replaces the depth instead of adding to it, so that a root can't drift into the
                // wall. Points 1 and 3 bulge out, points 2 and 4 return to the stones. The radius
                // shrinks by a quarter per point, down to 0 at the tip.
                at.Z = k % 2 == 0 ? dice.Between(0.1f, 0.22f) : 0.03f;
            }

            roots.Sweep(path, radii, 5);
        }

        return roots;
    }

    private static MeshBuilder BuildRubble(SeededRandom dice)
    {
        var rubble = new MeshBuilder { Crease = 0 };
        for (int i = 0; i < 16; i++)
        {
            // The largest lie where they fell, the small ones have rolled on.
            float size = Mathx.Lerp(0.44f, 0.1f, i / 15f), far = 0.25f + (i / 15f);
            // Scatter grows as size falls: block 0 (0.44 m) stays within 0.23 m of the middle,
            // block 15 (0.1 m) within 1.13 m. Blocks 3 to 6 are raised by 0.3 m as a second layer
            // on the first ones. The others have their centres at 0.35 instead of 0.5 of their
            // size, so they sink in a little and don't seem to hover when tilted.
            var place = new Vector3(dice.Between(-0.9f, 0.9f) * far, (size * 0.35f) + (i is > 2 and < 7 ? 0.3f : 0), 0.15f + (dice.Between(0, 0.6f) * far));
            var block = new MeshBuilder { Color = dice.Shade(stone, 0.15f), Crease = 0 }.Box(default, new Vector3(size * 1.5f, size, size));
            // The block is centred on the origin, so rotating first turns it in place, and only
            // then is it moved.
            rubble.Add(block, Matrix4x4.CreateFromQuaternion(Mathx.Euler(dice.Between(-25f, 25f), dice.Between(0f, 360f), dice.Between(-25f, 25f))) * Matrix4x4.CreateTranslation(place));
        }

        return rubble;
    }

    /// <summary>Builds a broken cart, which has lost a wheel.</summary>
    private static MeshBuilder BuildCart(SeededRandom dice)
    {
        var cart = new MeshBuilder { Crease = 10 };
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            for (int board = 0; board < 2; board++)
            {
                cart.Color = dice.Shade(wood, 0.14f);
                cart.Box(new Vector3(0, 0.62f + (board * 0.19f), 0.31f * side), new Vector3(1.3f, 0.17f, 0.04f));
                cart.Box(new Vector3(0.63f * side, 0.62f + (board * 0.19f), 0), new Vector3(0.04f, 0.17f, 0.58f));
            }

            cart.Color = wood * 0.8f;
            // These beams carry the box and extend 0.6 m beyond its end at x = 0.65, as shafts.
            cart.Beam(new Vector3(-0.7f, 0.5f, 0.24f * side), new Vector3(1.25f, 0.5f, 0.24f * side), 0.07f, 0.07f);
        }

        cart.Color = wood * 0.7f;
        cart.Box(new Vector3(0, 0.53f, 0), new Vector3(1.26f, 0.03f, 0.6f));
        for (int i = 0; i < 7; i++)
        {
            cart.Color = dice.Shade(stone, 0.15f);
            // The load: coarse spheres that pass for rocks, kept far enough from the boards not to
            // poke through them.
            cart.Sphere(new Vector3(dice.Between(-0.45f, 0.45f), 0.72f, dice.Between(-0.15f, 0.15f)), dice.Between(0.12f, 0.19f), 0);
        }

        // The cart is built level and centred on the wall line, then tilted as a whole and moved
        // 0.5 m into the corridor. The wheels are added to the outer builder afterwards, so the
        // tilt doesn't apply to them.
        var leaning = new MeshBuilder().Add(cart, Matrix4x4.CreateFromQuaternion(Mathx.Euler(-9, 0, -7)) * Matrix4x4.CreateTranslation(0, -0.07f, 0.5f));
        leaning.Add(BuildWheel(), new Vector3(-0.2f, 0.36f, 0.9f));
        return leaning.Add(BuildWheel(), Matrix4x4.CreateFromQuaternion(Mathx.Euler(-72, 0, 0)) * Matrix4x4.CreateTranslation(1.1f, 0.34f, 0.12f));
    }

    /// <summary>
    /// Builds a wheel in the xy plane around the origin, so that callers can tilt it before they
    /// place it.
    /// </summary>
    private static MeshBuilder BuildWheel()
    {
        var wheel = new MeshBuilder { Crease = 10 };
        for (int i = 0; i < 10; i++)
        {
            wheel.Color = i % 5 == 0 ? iron : wood * 0.9f;
            // The rim is a ten-sided polygon. The last beam ends at step 10, a full turn, which
            // closes it at step 0.
            wheel.Beam(At(i, 0.34f), At(i + 1, 0.34f), 0.06f, 0.06f);
            if (i % 2 == 0) wheel.Beam(default, At(i, 0.33f), 0.04f, 0.04f);
        }

        return wheel;

        static Vector3 At(int step, float reach) => new(MathF.Cos(step * MathF.Tau / 10) * reach, MathF.Sin(step * MathF.Tau / 10) * reach, 0);
    }

    /// <summary>Builds a cobweb, with its spider, between the wall and the beams above.</summary>
    private static MeshBuilder BuildWeb(SeededRandom dice)
    {
        // The threads fan out over a quarter circle in steps of 15 degrees: the first hangs down
        // the wall from 3.3 m to 2.2 m, the last runs straight out from it. No dice are rolled, so
        // all webs are alike.
        const int threads = 7, rings = 5;
        var web = new MeshBuilder { Color = new Color(0.7f, 0.74f, 0.8f), Crease = 0 };
        for (int i = 0; i < threads; i++)
        {
            Thread(At(i, 0), At(i, 1));
            // Cross threads link each spoke to the next, so the last spoke starts none. Dividing
            // by 5.5 instead of 5 puts the outermost at 0.91 of the length, which leaves loose
            // ends beyond it.
            for (int ring = 1; i + 1 < threads && ring <= rings; ring++) Thread(At(i, ring / (rings + 0.5f)), At(i + 1, ring / (rings + 0.5f)));
        }

        web.Color = iron * 0.6f;
        return web.Sphere(At(3, 0.62f) + new Vector3(0, -0.02f, 0.02f), 0.05f, 0);

        void Thread(Vector3 from, Vector3 to)
        {
            // Offsets the edges by 5 mm to either side, at right angles to the thread. A thread
            // parallel to x would have a cross product of zero and no valid direction; here they
            // all extend in y or z.
            var wide = Vector3.Normalize(Vector3.Cross(to - from, Vector3.UnitX)) * 0.005f;
            web.Quad(from - wide, from + wide, to + wide, to - wide).Quad(to - wide, to + wide, from + wide, from - wide);
        }

        static Vector3 At(int thread, float far)
        {
            var (sin, cos) = MathF.SinCos(thread * MathF.PI / 2 / (threads - 1));
            return new Vector3(0.1f * sin, 3.3f - (cos * far * 1.1f), 0.02f + (sin * far * 1.1f));
        }
    }

    /// <summary>Builds patches of glowing lichen on the wall.</summary>
    private static MeshBuilder BuildLichen(SeededRandom dice)
    {
        var lichen = new MeshBuilder { Crease = 0 };
        for (int i = 0; i < 26; i++)
        {
            float size = dice.Between(0.04f, 0.15f), turn = dice.Between(0, MathF.Tau);
            // Multiplying two draws crowds the patches towards the middle: an offset of 0.9
            // shrinks to as little as 0.27. Centres stay between 0.2 and 2 m high, so even the
            // largest patch, 0.15 m, clears the floor.
            var middle = new Vector3(dice.Between(-0.9f, 0.9f) * dice.Between(0.3f, 1), 1.1f + (dice.Between(-0.9f, 0.9f) * dice.Between(0.3f, 1)), 0.012f);
            (lichen.Color, lichen.Glow) = (dice.Shade(new Color(0.3f, 0.86f, 0.72f), 0.2f), dice.Between(0.06f, 0.16f));
            // Five triangles around a centre raised by 2 cm form a shallow bump. Taking the step
            // modulo 5 makes the last corner coincide exactly with the first.
            for (int k = 0; k < 5; k++) lichen.Triangle(middle + new Vector3(0, 0, 0.02f), At(k), At(k + 1));

            Vector3 At(int step)
            {
                var (sin, cos) = MathF.SinCos(turn + (step % 5 * MathF.Tau / 5));
                return middle + (new Vector3(cos, sin, 0) * size);
            }
        }

        return lichen;
    }
}
