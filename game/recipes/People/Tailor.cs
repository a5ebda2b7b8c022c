/*
 * Builds one mesh for a person from revolved profiles and tubes, as the look and the requested
 * parts demand. Sew is the entry: it runs the Add methods, which shape parts in builders of their
 * own, bind them to bones and merge them into the shared builder that Sew returns. Where bone
 * weights depend on a vertex's position, the part must be shaped and placed before it is bound. A
 * side is -1 or 1: the number mirrors coordinates, and its sign picks the bones.
 */
using Engine.Graphics;

namespace Recipes.People;

/// <summary>Builds the bodies and clothes of people, and binds each part to its bones.</summary>
internal sealed class Tailor(PersonLook look, Skin skin)
{
    private const float Crease = 38;
    /// <summary>
    /// The belt, its buckle and the top of the skirt are placed from this height and move with it;
    /// the keys of the trunk's profile don't.
    /// </summary>
    private const float Belt = 0.97f;

    /// <summary>The profile of the trunk by height: half of its width and depth, and its offset to the front.</summary>
    private static readonly KeyframeCurve trunk = new(
    [
        (0.84f, new(0.135f, 0.1f, 0, 0)), (0.93f, new(0.146f, 0.11f, 0, 0)), (1.02f, new(0.132f, 0.1f, 0.004f, 0)), (1.18f, new(0.158f, 0.112f, 0.008f, 0)),
        (1.3f, new(0.172f, 0.112f, 0.002f, 0)), (1.38f, new(0.125f, 0.088f, -0.012f, 0)), (1.43f, new(0.062f, 0.06f, -0.02f, 0)),
    ]);

    private readonly MeshBuilder all = new();

    /// <summary>
    /// Returns the shared builder itself, which isn't emptied between calls: a second call would
    /// add its parts to those of the first.
    /// </summary>
    public MeshBuilder Sew(BodyParts parts)
    {
        if (parts.HasFlag(BodyParts.Trunk))
        {
            AddTrunk();
            AddBelt();
            AddSkirt();
        }

        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            // A long skirt hides the legs.
            if (parts.HasFlag(BodyParts.Legs) && look.Hem > 0.4f) AddLeg(side);
            if (parts.HasFlag(BodyParts.Feet)) AddBoot(side);
            // Skips the rest of the loop's body, so only arms may follow; other parts of a side
            // belong above.
            if (!parts.HasFlag(BodyParts.Arms)) continue;
            AddSleeve(side);
            AddHand(side);
        }

        return all;
    }

    // ---- The trunk -------------------------------------------------------------------------------------------

    private void AddTrunk()
    {
        Add(Part(look.Tunic).Revolve(Column(0.84f, 0.95f, 1.02f, 1.1f, 1.2f, 1.3f, 1.37f, 1.43f), sides: 10).Deform(place => Widen(place, trunk)),
            skin.Along(0.06f, Skeleton.Pelvis, Skeleton.Waist, Skeleton.Chest));
        // The neck starts at 1.39, below the trunk's upper end at 1.43, so that the two overlap
        // without a gap.
        Add(Part(look.Skin, 60).Tube(8, new(0, 1.39f, -0.02f, 0.052f), new(0, 1.46f, -0.014f, 0.047f), new(0, 1.53f, -0.004f, 0.05f)),
            skin.Along(0.03f, Skeleton.Chest, Skeleton.Neck, Skeleton.Head));
    }

    private void AddBelt()
    {
        const float low = Belt - 0.004f, high = Belt + 0.048f, rim = 0.001f;
        // The four rings lie at 0.966, 0.967, 1.018 and 1.019. The limits, 0.9665 and 1.0185, fall
        // between them, so the inner two stand out by 0.016 and the outer two by 0.002, which
        // turns the belt's edges in towards the tunic.
        var belt = Part(look.Leather, 30).Revolve(Column(low, low + rim, high, high + rim), sides: 10)
            .Deform(place => Widen(place, trunk, place.Y is > low + (rim / 2) and < high + (rim / 2) ? 0.016f : 0.002f));
        belt.Color = look.Trim;
        // The buckle is added after the deformation, so its distance to the front has to include
        // the build and the belt's 0.016 itself.
        belt.Box(new Vector3(0.012f, Belt + 0.022f, 0.112f * look.Build + 0.016f), new Vector3(0.05f, 0.042f, 0.012f));
        Add(belt, skin.Along(0.05f, Skeleton.Pelvis, Skeleton.Waist));
    }

    /// <summary>Adds the part of the tunic below the belt. It hangs from the hips in soft folds, and moves with the legs.</summary>
    private void AddSkirt()
    {
        // The lower the hem, the wider the skirt: a hem at 0.5 gives a flare of 0.47 * 0.19 =
        // 0.089, thus half a width of 0.247 before the build is applied.
        float hem = look.Hem, flare = (Belt - hem) * 0.19f;
        var girth = new KeyframeCurve([(hem, new(0.158f + flare, 0.122f + flare, 0, 0)), (Belt, new(0.15f, 0.114f, 0, 0))]);
        // A long skirt bends at the knees, with a vertex in front of each leg.
        Vector2[] bend = hem < 0.4f ? [new(1.03f, 0.42f), new(1.03f, 0.52f)] : [];
        // Twelve sides are 30 degrees apart, so 15 degrees turn the skirt by half a side.
        var aside = Mathx.Euler(0, hem < 0.4f ? 15 : 0, 0);
        var skirt = Part(look.Tunic, 25)
            .Revolve([new(0.86f, hem + 0.1f), new(0.97f, hem), new(1, hem), new(1, hem + 0.03f), .. bend, new(1, (hem + Belt) / 2), new(1, Belt)], sides: 12)
            .Deform(place => Widen(Vector3.Transform(place, aside), girth) * Fold(place))
            .PaintFaces((place, _, color) => place.Y < hem + 0.028f ? look.Trim * 0.9f : color);
        // Blends from one leg to the other across the middle: only the leg of side -1 counts up to
        // x = -0.07, both equally at 0, and only the other from 0.07.
        var legs = Skin.Mix(LegOf(-1), LegOf(1), static place => Mathx.SmoothStep(0.5f + (place.X / 0.14f)));
        // The exponent below 1 lets the legs take over soon below the belt: halfway down, at a
        // looseness of 0.5, their share is already 0.66.
        Add(skirt, Skin.Mix(skin.On(Skeleton.Pelvis), legs, place => MathF.Pow(Looseness(place), 0.6f)));

        Func<Vector3, BoneWeight> LegOf(float side) => skin.Along(0.16f, Limb(side, Skeleton.Thigh, Skeleton.Calf));

        // Rises from 0 at a height of 0.95 to 1 at the hem, which therefore has to lie below 0.95.
        float Looseness(Vector3 place) => Math.Clamp((Belt - 0.02f - place.Y) / (Belt - 0.02f - hem), 0, 1);

        Vector3 Fold(Vector3 place)
        {
            // Neighbouring vertices are 30 degrees apart, which times 6 is half a turn, so one
            // moves out where the next moves in, by up to 5% at the hem. Another number of sides
            // needs another factor.
            float pleat = 1 + (0.05f * Looseness(place) * MathF.Cos(MathF.Atan2(place.X, place.Z) * 6));
            return new Vector3(pleat, 1, pleat);
        }
    }

    // ---- Legs ------------------------------------------------------------------------------------------------

    private void AddLeg(float side) => Add(
        Part(look.Trousers).Tube(8,
            new(0.085f * side, 0.9f, 0, 0.055f), new(0.09f * side, 0.78f, 0.004f, 0.062f), new(0.093f * side, 0.62f, 0.01f, 0.07f),
            new(0.095f * side, 0.5f, 0.014f, 0.063f), new(0.095f * side, 0.4f, 0.002f, 0.061f), new(0.095f * side, 0.3f, -0.006f, 0.056f)),
        skin.Along(0.05f, Limb(side, Skeleton.Thigh, Skeleton.Calf, Skeleton.Foot)));

    private void AddBoot(float side)
    {
        const float aside = 0.095f;
        // Some rings reach below the ground, such as the one at 0.034 with a radius of 0.04.
        // Raising their vertices to 0 makes the sole flat.
        var foot = Part(look.Leather)
            .Tube(10, new(0, 0.045f, -0.082f, 0.026f), new(0, 0.048f, -0.05f, 0.044f), new(0, 0.052f, 0.02f, 0.047f),
                new(0, 0.044f, 0.1f, 0.048f), new(0, 0.034f, 0.148f, 0.04f), new(0, 0.027f, 0.176f, 0.018f))
            .Deform(static place => place with { Y = MathF.Max(place.Y, 0) })
            .PaintFaces(static (place, _, color) => place.Y < 0.018f ? color * 0.55f : color);
        // The shaft, up to 0.355 with a radius of 0.068, encloses the end of the trousers at 0.3
        // with a radius of 0.056.
        var boot = Part(look.Leather)
            .Tube(8, new(0, 0.06f, -0.02f, 0.046f), new(0, 0.12f, -0.018f, 0.047f), new(0, 0.22f, -0.012f, 0.057f), new(0, 0.355f, -0.004f, 0.068f))
            .Add(foot, yaw: 4 * side);
        boot.Color = Color.Lerp(look.Leather, look.Trim, 0.35f);
        boot.Revolve([new(0.066f, 0.325f), new(0.077f, 0.33f), new(0.08f, 0.375f), new(0.06f, 0.38f)], new Vector3(0, 0, -0.004f), 8);
        // The boot is built around x = 0 and moved to its leg inside a new builder, because the
        // weights are computed from the final positions.
        Add(new MeshBuilder().Add(boot, new Vector3(aside * side, 0, 0)), skin.Along(0.035f, Limb(side, Skeleton.Thigh, Skeleton.Calf, Skeleton.Foot, Skeleton.Toe)));
    }

    // ---- Arms ------------------------------------------------------------------------------------------------

    /// <summary>Adds a loose sleeve that ends below the elbow, and a bracer on the forearm.</summary>
    private void AddSleeve(float side)
    {
        var (shoulder, elbow, wrist) = (Joint(side, Skeleton.UpperArm), Joint(side, Skeleton.Forearm), Joint(side, Skeleton.Hand));
        string[] limb = Limb(side, Skeleton.UpperArm, Skeleton.Forearm, Skeleton.Hand);
        // The last ring shrinks to a radius of 0.03, inside the bracer of about 0.04, which hides
        // the sleeve's open end.
        var sleeve = Part(look.Shirt).Tube(8,
            Ring.At(shoulder - new Vector3(0.075f * side, -0.004f, 0), 0.04f), Ring.At(shoulder + new Vector3(0.012f * side, -0.012f, 0), 0.053f),
            Ring.At(Vector3.Lerp(shoulder, elbow, 0.45f), 0.055f), Ring.At(Vector3.Lerp(shoulder, elbow, 0.92f), 0.05f),
            Ring.At(Vector3.Lerp(elbow, wrist, 0.22f), 0.054f), Ring.At(Vector3.Lerp(elbow, wrist, 0.3f), 0.03f));
        // The chest's share is 0.8 at 0.12 from the body's middle and reaches 0 at 0.176, so the
        // shoulder end stays with the trunk.
        Add(sleeve, Skin.Mix(skin.Along(0.04f, limb), skin.On(Skeleton.Chest), static place => 0.8f - ((MathF.Abs(place.X) - 0.12f) / 0.07f)));

        var bracer = Part(look.Leather).Tube(8,
            Ring.At(Vector3.Lerp(elbow, wrist, 0.18f), 0.04f), Ring.At(Vector3.Lerp(elbow, wrist, 0.4f), 0.041f), Ring.At(Vector3.Lerp(elbow, wrist, 0.96f), 0.032f));
        Add(bracer, skin.Along(0.03f, limb));
    }

    /// <summary>Adds a hand as a mitten with a thumb, built hanging and then aligned with the arm.</summary>
    private void AddHand(float side)
    {
        var (elbow, wrist) = (Joint(side, Skeleton.Forearm), Joint(side, Skeleton.Hand));
        // The palm is flattened before the thumb is added, which so keeps its round section. One
        // bone holds the whole hand, so it can be bound before it is placed.
        var hand = Part(look.Skin, 45)
            .Tube(7, new(0, 0.012f, 0, 0.026f), new(0, -0.03f, 0.002f, 0.034f), new(0, -0.075f, 0.004f, 0.039f), new(0, -0.125f, 0.002f, 0.032f), new(0, -0.16f, -0.004f, 0.014f))
            .Deform(static place => place with { X = place.X * 0.55f })
            .Tube(5, new(0, -0.02f, 0.022f, 0.014f), new(0, -0.055f, 0.046f, 0.013f), new(0, -0.088f, 0.054f, 0.006f))
            .Bind(skin.On(Skeleton.Of(side < 0, Skeleton.Hand)));
        var along = Mathx.FromToRotation(-Vector3.UnitY, wrist - elbow);
        // Rotation comes first: the hand's origin is the wrist, and turning after the move would
        // swing it around the world's origin.
        all.Add(hand, Matrix4x4.CreateFromQuaternion(along) * Matrix4x4.CreateTranslation(wrist));
    }

    // ---- Helpers ---------------------------------------------------------------------------------------------

    private static MeshBuilder Part(Color color, float crease = Crease) => new() { Color = color, Crease = crease };

    private void Add(MeshBuilder part, Func<Vector3, BoneWeight> bones) => all.Add(part.Bind(bones));

    private static Vector3 Joint(float side, string part) => Skeleton.PlaceOf(Skeleton.Of(side < 0, part));

    private static string[] Limb(float side, params string[] parts) => Array.ConvertAll(parts, part => Skeleton.Of(side < 0, part));

    /// <summary>Returns the profile of a column with a radius of 1, with vertices at the given heights.</summary>
    private static Vector2[] Column(params float[] heights) => Array.ConvertAll(heights, static height => new Vector2(1, height));

    /// <summary>Moves a vertex from a cylinder with a radius of 1 to the surface of a body part.</summary>
    /// <param name="girth">The profile of the part, as in <see cref="trunk"/>.</param>
    /// <param name="more">Additional distance from the axis, for clothes.</param>
    private Vector3 Widen(Vector3 place, KeyframeCurve girth, float more = 0)
    {
        var size = girth.At(place.Y);
        // Build scales the radii, but neither the extra distance nor the offset: at a height of
        // 1.18 and a build of 1.1, the front lies at 0.112 * 1.1 + 0.008 = 0.131.
        return new Vector3(place.X * ((size.X * look.Build) + more), place.Y, (place.Z * ((size.Y * look.Build) + more)) + size.Z);
    }
}
