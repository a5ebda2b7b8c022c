using Engine.Rendering;

namespace KX.Game;

/// <summary>The names of the bones that move a part of a modular character, so that the part can be bound to any skeleton.</summary>
public sealed class PartBones : Component
{
    [Stored] public string[] Names { get; set; } = [];

    /// <summary>The name of the bone that the part's bounding box follows.</summary>
    [Stored] public string Root { get; set; } = "";

    /// <summary>Binds the mesh of a part to the skeleton's bones of the same names. Vertices of missing bones follow the part's own object.</summary>
    public static void Bind(SkinnedMeshRenderer skin, SkeletonView skeleton)
    {
        var known = skin.GetComponent<PartBones>();
        skin.RootBone = skeleton.GetBone(known?.Root ?? NameOf(skin.RootBone));
        skin.Bones = [.. (known?.Names ?? skin.Bones.Select(NameOf)).Select(skeleton.GetBone)];
    }

    private static string NameOf(Transform? bone) => bone.OrNull()?.GameObject.Name ?? "";
}
