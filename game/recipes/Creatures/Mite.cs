/*
 * Supplies what a swarm creature needs to become a mite: a skeleton, a width, a table of motions
 * and a mesh. Shape builds the parts separately and binds each to one bone, so they move rigidly
 * when MiteMoves turns the bones of the same names.
 */
using Engine.Graphics;

namespace Recipes.Creatures;

/// <summary>A tiny creature of mist with a mask that is too large for it. Mites appear in swarms.</summary>
public sealed class Mite : SwarmCreature
{
    /// <summary>
    /// Fore and Hind name pairs of legs; Rig.Left and Rig.Right turn them into the names of single
    /// bones.
    /// </summary>
    internal const string Body = "Body", Head = "Head", Crest = "Crest", Fore = "Fore", Hind = "Hind";

    /// <summary>
    /// Positions are measured from the ground, not from the parent bone: the head at 0.27 m lies
    /// within the mask, which is centred at 0.29 m. A pair is given by its right leg, at positive
    /// x.
    /// </summary>
    internal static readonly Rig Skeleton = new Rig()
        .Add(Body, "", new(0, 0.2f, 0)).Add(Head, Body, new(0, 0.27f, 0.08f)).Add(Crest, Body, new(0, 0.3f, -0.06f))
        .AddPair(Body, (Fore, new(0.09f, 0.18f, 0.08f))).AddPair(Body, (Hind, new(0.1f, 0.18f, -0.12f)));

    protected override Rig Bones => Skeleton;

    protected override float Width => 0.75f;

    protected override IReadOnlyDictionary<string, Motion> Moves => MiteMoves.All;

    protected override MeshBuilder Shape(Skin skin)
    {
        var mite = new MeshBuilder();
        // The fourth number is a radius, and 0 at both ends closes the body to points. Faces that
        // look up blend towards Dusk by at most 80 percent.
        mite.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 20 }
            .Tube(5, new(0, 0.24f, 0.14f, 0), new(0, 0.24f, 0.08f, 0.1f), new(0, 0.22f, -0.06f, 0.13f), new(0, 0.24f, -0.2f, 0.07f), new(0, 0.34f, -0.36f, 0))
            .PaintFaces(static (place, facing, color) => Color.Lerp(color, MistShapes.Dusk, Math.Clamp(facing.Y, 0, 0.8f)))
            .Bind(skin.On(Body)));

        // A round mask, flat in front, with eyes that look up.
        var head = new MeshBuilder { Color = MistShapes.Mask, Crease = 12 }
            .Revolve([new(0.075f, 0), new(0.125f, 0.045f), new(0.1f, 0.09f), new(0, 0.11f)], sides: 6)
            .Deform(static place => new Vector3(place.X, 0.29f - (place.Z * 0.92f), 0.1f + place.Y));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            head.Eye(new Vector3(0.05f * side, 0.305f, 0.2f), 0.034f, 24 * side);
            head.Shard(new Vector3(0.07f * side, 0.36f, 0.12f), new Vector3(0.15f * side, 0.54f, 0), 0.07f, Vector3.UnitZ, MistShapes.Dark, MistShapes.Pale);
        }

        mite.Add(head.Bind(skin.On(Head)));
        mite.Add(new MeshBuilder().Shard(new Vector3(0, 0.3f, -0.04f), new Vector3(0, 0.5f, -0.3f), 0.14f, Vector3.UnitX, MistShapes.Dusk, MistShapes.Pale).Bind(skin.On(Crest)));
        // Each leg tapers to a point at height 0, the ground. The sign of side picks the bone, so
        // it must match the sign of x.
        foreach (var (name, z) in (ReadOnlySpan<(string, float)>)[(Fore, 0.09f), (Hind, -0.13f)])
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
                mite.Add(new MeshBuilder { Color = MistShapes.Dark, Crease = 20 }
                    .Tube(3, new(0.08f * side, 0.21f, z, 0.045f), new(0.15f * side, 0.1f, z + 0.01f, 0.03f), new(0.14f * side, 0, z + 0.03f, 0))
                    .Bind(skin.On(side < 0 ? Rig.Left(name) : Rig.Right(name))));
        return mite;
    }
}
