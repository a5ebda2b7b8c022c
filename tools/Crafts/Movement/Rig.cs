namespace Crafts.Movement;

/// <summary>A skeleton of any shape, defined by the positions of its joints in the rest pose, in which no bone is rotated.</summary>
public sealed class Rig
{
    private readonly List<Bone> bones = [];

    /// <param name="Parent">The index of the parent; -1 for none.</param>
    /// <param name="Place">The position of the joint in the rest pose, relative to the figure.</param>
    /// <param name="Looseness">0 for a bone that is animated; up to 1 for one that is simulated and lags behind: a mane, a tail, the hem of a cloak.</param>
    public readonly record struct Bone(string Name, int Parent, Vector3 Place, float Looseness);

    /// <summary>The bones, parents before children.</summary>
    public IReadOnlyList<Bone> Bones => bones;

    /// <summary>The names and joint positions of the bones, as <see cref="Skin"/> takes them.</summary>
    public IReadOnlyList<(string Name, Vector3 Joint)> Joints => [.. bones.Select(static bone => (bone.Name, bone.Place))];

    /// <summary>Returns the name of a bone on the left side, where x is negative: "Thigh L".</summary>
    public static string Left(string name) => $"{name} L";

    public static string Right(string name) => $"{name} R";

    public Rig Add(string name, string parent, Vector3 place, float looseness = 0)
    {
        bones.Add(new Bone(name, parent.Length == 0 ? -1 : Find(parent), place, looseness));
        return this;
    }

    /// <summary>Adds a chain of bones with the same <see cref="Bone.Looseness"/>: "Tail 1", "Tail 2" and so on.</summary>
    /// <param name="places">The positions of the joints, relative to the figure.</param>
    public Rig AddChain(string name, string parent, float looseness, params ReadOnlySpan<Vector3> places)
    {
        for (int i = 0; i < places.Length; i++) Add(LinkOf(name, i), i == 0 ? parent : LinkOf(name, i - 1), places[i], looseness);
        return this;
    }

    /// <summary>Adds a limb on both sides: a chain of bones on the right, and its mirror image on the left.</summary>
    /// <param name="limb">The names without their side, and the positions on the right.</param>
    public Rig AddPair(string parent, params ReadOnlySpan<(string Name, Vector3 Place)> limb)
    {
        foreach (bool left in (ReadOnlySpan<bool>)[true, false])
        {
            string above = parent;
            foreach (var (name, place) in limb)
            {
                string bone = left ? Left(name) : Right(name);
                Add(bone, above, left ? place with { X = -place.X } : place);
                above = bone;
            }
        }

        return this;
    }

    /// <summary>Returns the name of a bone in a chain by its index: "Tail 1" for index 0.</summary>
    public static string LinkOf(string chain, int link) => $"{chain} {link + 1}";

    public int Find(string name) => bones.FindIndex(bone => bone.Name == name) is >= 0 and var found ? found : throw new ArgumentException($"There is no bone {name}.");

    public Vector3 PlaceOf(string name) => bones[Find(name)].Place;

    /// <summary>Creates the hierarchy of bone objects below a figure, and returns them in the order of <see cref="Bones"/>.</summary>
    public GameObject[] CreateObjects(RecipeContext context, GameObject figure)
    {
        var made = new GameObject[bones.Count];
        for (int i = 0; i < made.Length; i++)
        {
            var (parent, from) = bones[i].Parent is >= 0 and var above ? (made[above], bones[above].Place) : (figure, default);
            made[i] = context.CreateObject(bones[i].Name, parent, bones[i].Place - from);
        }

        return made;
    }
}
