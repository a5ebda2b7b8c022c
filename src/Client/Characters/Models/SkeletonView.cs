using KX.Core;

namespace KX.Game;

/// <summary>The bones of a character by name, and its special points, such as the head and the points where it can be hit.</summary>
[Exposed]
public class SkeletonView : View
{
    public const string HEAD_NODE_NAME = "HP_head1";
    public const string CAMERA_TARGET_NAME = "HP_camera_target";
    public const string REBORN_BONE = "HP_reborn";
    public const string WING_BONE = "HP_back";

    private readonly Dictionary<string, Transform> boneTree = [];
    private readonly List<Transform> hitBones = [];

    [Exposed] public Transform? headNode { get; set; }

    [Exposed] public Transform? cameraTarget { get; set; }

    [Exposed] public Transform? rebornNode { get; set; }

    [Exposed] public Transform? skeletonRoot { get; set; }

    /// <summary>Registers the bones of a skeleton. If one of them is for wings, passes it to the entity.</summary>
    [Exposed]
    public void Init(Transform skeletonRoot)
    {
        this.skeletonRoot = skeletonRoot;
        RegisterBones(skeletonRoot);
        foreach (var (name, bone) in boneTree)
            if (name.StartsWith("HP", StringComparison.Ordinal)) RegisterSpecialPoint(name, bone);
    }

    [Exposed] public Transform? GetBone(string boneName) => boneTree.GetValueOrDefault(boneName).OrNull();

    /// <summary>Returns the character's bone with a name; null when there is none. Same as <see cref="GetBone"/>.</summary>
    [Exposed] public Transform? GetAvatarBone(string boneName) => GetBone(boneName);

    /// <summary>Returns the hit point of the character that is nearest to a position in the world; null without hit points.</summary>
    [Exposed]
    public Transform? GetNearestHitPosition(Vector3 pos)
    {
        Transform? nearest = null;
        float least = float.PositiveInfinity;
        foreach (var bone in hitBones)
        {
            if (!bone) continue;
            float distance = Vector3.DistanceSquared(bone.Position, pos);
            if (distance < least) (nearest, least) = (bone, distance);
        }

        return nearest;
    }

    [Exposed] public Transform? GetNearestHitPosition(float x, float y, float z) => GetNearestHitPosition(new Vector3(x, y, z));

    /// <summary>Unregisters all bones, since the skeleton is removed.</summary>
    [Exposed]
    public void Clear()
    {
        (skeletonRoot, cameraTarget, rebornNode, headNode) = (null, null, null, null);
        hitBones.Clear();
        boneTree.Clear();
    }

    /// <summary>Registers a bone and all bones below it. Of equal names, the last one counts.</summary>
    private void RegisterBones(Transform bone)
    {
        boneTree[bone.GameObject.Name] = bone;
        for (int i = 0; i < bone.ChildCount; i++) RegisterBones(bone.GetChild(i));
    }

    private void RegisterSpecialPoint(string name, Transform bone)
    {
        if (name == HEAD_NODE_NAME) headNode = bone;
        else if (name == CAMERA_TARGET_NAME) cameraTarget = bone;
        else if (name == REBORN_BONE) rebornNode = bone;
        else if (name.EndsWith("hit", StringComparison.Ordinal)) hitBones.Add(bone);
        else if (name == WING_BONE) GetComponentInParent<IModelOwner>(includeInactive: true)?.InitWingBone(bone);
    }
}
