namespace Recipes.People;

/// <summary>The human skeleton. Its rest pose is an A-pose, upright with lowered arms, in which no bone is rotated.</summary>
public static class Skeleton
{
    public const string Root = "Bip001", Pelvis = "Bip001 Pelvis", Waist = "Bip001 Spine", Chest = "Bip001 Spine1", Neck = "Bip001 Neck", Head = "Bip001 Head";

    public const string UpperArm = "UpperArm", Forearm = "Forearm", Hand = "Hand", Thigh = "Thigh", Calf = "Calf", Foot = "Foot", Toe = "Toe0";

    /// <summary>A bone, with the index of its parent (-1 without one) and the rest position of its joint, relative to the person's feet.</summary>
    public readonly record struct Bone(string Name, int Parent, Vector3 Place);

    /// <summary>The bones, parents before children.</summary>
    public static IReadOnlyList<Bone> Bones { get; } = Create();

    /// <summary>Returns the name of a left or right bone. The left side is where x is negative.</summary>
    /// <param name="part">The name without the side, such as <see cref="Thigh"/>.</param>
    public static string Of(bool left, string part) => $"Bip001 {(left ? 'L' : 'R')} {part}";

    public static int Find(string name)
    {
        for (int i = 0; i < Bones.Count; i++)
            if (Bones[i].Name == name) return i;
        throw new ArgumentException($"People have no bone {name}.");
    }

    public static Vector3 PlaceOf(string name) => Bones[Find(name)].Place;

    private static List<Bone> Create()
    {
        var bones = new List<Bone>();
        Add(Root, "", new(0, 0.92f, 0));
        Add(Pelvis, Root, new(0, 0.92f, 0));
        Add(Waist, Pelvis, new(0, 1.03f, 0));
        Add(Chest, Waist, new(0, 1.17f, -0.01f));
        Add(Neck, Chest, new(0, 1.43f, -0.02f));
        Add(Head, Neck, new(0, 1.5f, -0.005f));
        foreach (bool left in (ReadOnlySpan<bool>)[true, false])
        {
            float side = left ? -1 : 1;
            Add(Of(left, UpperArm), Chest, new(0.17f * side, 1.38f, -0.015f));
            Add(Of(left, Forearm), Of(left, UpperArm), new(0.34f * side, 1.178f, -0.02f));
            Add(Of(left, Hand), Of(left, Forearm), new(0.495f * side, 0.99f, -0.01f));
            Add(Of(left, Thigh), Pelvis, new(0.09f * side, 0.9f, 0));
            Add(Of(left, Calf), Of(left, Thigh), new(0.095f * side, 0.49f, 0.012f));
            Add(Of(left, Foot), Of(left, Calf), new(0.095f * side, 0.085f, -0.015f));
            Add(Of(left, Toe), Of(left, Foot), new(0.1f * side, 0.025f, 0.115f));
        }

        return bones;

        void Add(string name, string parent, Vector3 place) => bones.Add(new Bone(name, bones.FindIndex(bone => bone.Name == parent), place));
    }
}
