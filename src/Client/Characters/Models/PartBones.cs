using Engine.Rendering;

namespace KX.Game;

/// <summary>Knows by name which bones move a part, so that it can be bound to those of any figure.</summary>
public sealed class PartBones : Component
{
    [Stored] public string[] Names { get; set; } = [];

    /// <summary>The bone that the box around the part follows.</summary>
    [Stored] public string Root { get; set; } = "";

    /// <summary>Lets a figure's bones move a part. Where one is missing, the part keeps its shape.</summary>
    public static void Bind(SkinnedMeshRenderer skin, SkeletonView skeleton)
    {
        var known = skin.GetComponent<PartBones>();
        skin.RootBone = skeleton.GetBone(known?.Root ?? NameOf(skin.RootBone));
        skin.Bones = [.. (known?.Names ?? skin.Bones.Select(NameOf)).Select(skeleton.GetBone)];
    }

    private static string NameOf(Transform? bone) => bone.OrNull()?.GameObject.Name ?? "";
}
