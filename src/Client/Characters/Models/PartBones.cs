using Engine.Rendering;

namespace KX.Game;

/// <summary>Remembers the names of the bones that a part came with, so that it can be bound to those of any figure.</summary>
public sealed class PartBones : Behaviour
{
    private string[] names = [];
    private string root = "";

    /// <summary>Lets a figure's bones move a part. Those that it lacks leave theirs where the part is.</summary>
    public static void Bind(SkinnedMeshRenderer skin, SkeletonView skeleton)
    {
        if (skin.GetComponent<PartBones>() is not { } known)
        {
            known = skin.GameObject.AddComponent<PartBones>();
            known.names = [.. skin.Bones.Select(NameOf)];
            known.root = NameOf(skin.RootBone);
        }

        skin.Bones = [.. known.names.Select(skeleton.GetBone)];
        skin.RootBone = skeleton.GetBone(known.root);
    }

    private static string NameOf(Transform? bone) => bone.OrNull()?.GameObject.Name ?? "";
}
