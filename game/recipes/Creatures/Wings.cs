namespace Recipes.Creatures;

/// <summary>Wings for a player's back, of cloth over wooden ribs. They spread to both sides of the origin, which is between the shoulders.</summary>
public sealed class Wings : Creature
{
    internal const string Back = "Wings", Shoulder = "Shoulder", Wrist = "Wrist", Tip = "Wing tip";

    internal static readonly Rig Skeleton = new Rig().Add(Back, "", default)
        .AddPair(Back, (Shoulder, new(0.08f, 0.08f, -0.05f)), (Wrist, new(0.8f, 0.34f, -0.08f)), (Tip, new(1.45f, 0.2f, -0.08f)));

    /// <summary>The ribs of the right wing from shoulder to tip: the end at the front edge, and the lower end, to which the cloth reaches.</summary>
    private static readonly (Vector3 Front, Vector3 End)[] ribs =
    [
        (new(0.08f, 0.08f, -0.05f), new(0.06f, -0.62f, -0.08f)), (new(0.45f, 0.24f, -0.07f), new(0.42f, -0.84f, -0.1f)), (new(0.8f, 0.34f, -0.08f), new(0.86f, -0.76f, -0.1f)),
        (new(1.14f, 0.3f, -0.08f), new(1.28f, -0.5f, -0.1f)), (new(1.45f, 0.2f, -0.08f), new(1.62f, -0.2f, -0.1f)), (new(1.9f, -0.02f, -0.1f), new(1.9f, -0.02f, -0.1f)),
    ];

    private static readonly Color cloth = new(0.88f, 0.8f, 0.64f), shade = new(0.84f, 0.76f, 0.61f), hem = new(0.78f, 0.42f, 0.2f), wood = new(0.42f, 0.28f, 0.18f);

    protected override Rig Bones => Skeleton;

    protected override (string Name, string Bone, Vector3 Place)[] Points =>
        [("HP_wing_left", Rig.Left(Tip), new(-1.9f, -0.02f, -0.1f)), ("HP_wing_right", Rig.Right(Tip), new(1.9f, -0.02f, -0.1f))];

    protected override MeshBuilder Shape(Skin skin)
    {
        var wings = new MeshBuilder { Color = wood, Crease = 30 }.Box(new Vector3(0, 0.02f, -0.04f), new Vector3(0.2f, 0.26f, 0.05f)).Bind(skin.On(Back));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            string Of(string name) => side < 0 ? Rig.Left(name) : Rig.Right(name);
            Vector3 Out(Vector3 place) => place * new Vector3(side, 1, 1);
            var wing = new MeshBuilder { Crease = 0 };
            for (int i = 0; i + 1 < ribs.Length; i++)
            {
                var (a, b, c, d) = (Out(ribs[i].Front), Out(ribs[i + 1].Front), Out(ribs[i + 1].End), Out(ribs[i].End));

                // The cloth bulges between two ribs, and its hem sags.
                var (middle, low) = (((a + b + c + d) / 4) + new Vector3(0, 0, -0.05f), ((c + d) / 2) + new Vector3(0, 0.07f, -0.02f));
                foreach (var (from, to, color) in (ReadOnlySpan<(Vector3, Vector3, Color)>)[(a, b, cloth), (b, c, shade), (c, low, hem), (low, d, hem), (d, a, shade)])
                {
                    if (from == to) continue;
                    wing.Color = color;
                    wing.Triangle(from, to, middle).Triangle(to, from, middle);
                }
            }

            wing.Color = wood;
            wing.Crease = 30;
            wing.Sweep([.. ribs.Select(rib => Out(rib.Front))], [0.03f, 0.027f, 0.027f, 0.02f, 0.016f, 0], 5);
            foreach (var (front, end) in ribs[..^1]) wing.Sweep([Out(front), Out(end)], [0.014f, 0.006f], 4);
            wings.Add(wing.Bind(skin.Along(0.1f, Of(Shoulder), Of(Wrist), Of(Tip))));
        }

        return wings;
    }
}
