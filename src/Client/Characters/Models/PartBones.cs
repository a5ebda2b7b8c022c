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
        if (skin.GetComponent<PartBones>() is not { } bones)
        {
            bones = skin.GameObject.AddComponent<PartBones>();
            (bones.Names, bones.Root) = ([.. skin.Bones.Select(NameOf)], NameOf(skin.RootBone));
        }

        skin.Bones = [.. bones.Names.Select(skeleton.GetBone)];
        skin.RootBone = skeleton.GetBone(bones.Root);
    }

    private static string NameOf(Transform? bone) => bone.OrNull()?.GameObject.Name ?? "";
}
