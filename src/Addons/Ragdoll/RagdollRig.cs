using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>How the rigid bodies of a ragdoll are simulated.</summary>
public enum RagdollMode
{
    /// <summary>The ragdoll's rigid bodies are inactive and cost nothing.</summary>
    Disabled,

    /// <summary>The bodies follow the animated bones and push objects in their way.</summary>
    Kinematic,

    /// <summary>Like <see cref="Kinematic"/> while the character is alive. After that the bodies fall, and the bones follow them.</summary>
    Active,
}

/// <summary>Whether a character with a ragdoll is alive. If not, its limbs fall, but only in the mode <see cref="RagdollMode.Active"/>.</summary>
public enum RagdollState
{
    Alive,

    Dead,

    /// <summary>The limbs fall as with <see cref="Dead"/>, but the simulation ends once they lie still.</summary>
    Frozen,
}

/// <summary>
/// A ragdoll: rigid bodies for some bones of a character. They follow the bones while the character is alive. After its death, the bones follow
/// the bodies if <see cref="Mode"/> is <see cref="RagdollMode.Active"/>.
/// </summary>
public sealed class RagdollRig : Behaviour
{
    /// <summary>Speed below which a limb counts as still, in metres per second.</summary>
    private const float Still = 0.08f;

    /// <summary>Time for which all limbs have to be still before the ragdoll freezes, in seconds.</summary>
    private const float StillTime = 0.5f;

    private readonly List<RagdollMuscle> muscles = [];
    private RagdollMode mode;
    private RagdollState state;
    private bool falls;
    private float stillSince;

    /// <summary>The bones that get a rigid body. Physics moves other bones only together with their parents.</summary>
    [Stored] public List<RagdollBone> Bones { get; set; } = [];

    public bool IsInitialized { get; private set; }

    /// <summary>The ragdoll's rigid bodies, one for each simulated bone, parents before children.</summary>
    public IReadOnlyList<RagdollMuscle> Muscles => muscles;

    public RagdollMode Mode
    {
        get => mode;
        set
        {
            mode = value;
            Apply();
        }
    }

    public RagdollState State
    {
        get => state;
        set
        {
            state = value;
            Apply();
        }
    }

    /// <summary>Whether the ragdoll has come to rest and its bodies are inactive.</summary>
    public bool IsFrozen { get; private set; }

    /// <summary>Raised each frame after bodies and bones were synchronized, unless the mode is <see cref="RagdollMode.Disabled"/>.</summary>
    public event Action? Mapped;

    /// <summary>Creates the bodies from the current pose, which becomes the rest pose of the joints. Further calls have no effect.</summary>
    public void Initialize()
    {
        if (IsInitialized) return;
        IsInitialized = true;
        Bones.RemoveAll(static bone => !bone.Bone);
        Bones.Sort(static (a, b) => DepthOf(a.Bone!).CompareTo(DepthOf(b.Bone!)));
        foreach (var bone in Bones)
        {
            var parent = muscles.FindLast(muscle => bone.Bone!.IsChildOf(muscle.Bone));
            muscles.Add(new RagdollMuscle(bone, parent, FindEnd(bone, parent), Transform));
        }

        Apply();
    }

    /// <summary>Restores the pose from before the fall. Disables the <see cref="Mode"/>, so that animation controls the bones again.</summary>
    public void Revive()
    {
        if (falls)
            foreach (var muscle in muscles) muscle.RestorePose();
        state = RagdollState.Alive;
        mode = RagdollMode.Disabled;
        Apply();
    }

    protected override void OnFixedStep()
    {
        if (!falls || IsFrozen) return;
        foreach (var muscle in muscles) muscle.RememberStep();
    }

    protected override void OnLateFrame()
    {
        if (!IsInitialized || mode == RagdollMode.Disabled) return;
        if (falls)
        {
            foreach (var muscle in muscles) muscle.MoveBone();
            if (state == RagdollState.Frozen && !IsFrozen) FreezeWhenStill();
        }
        else
        {
            foreach (var muscle in muscles) muscle.FollowBone();
        }

        Mapped?.Invoke();
    }

    private void Apply()
    {
        if (!IsInitialized) return;
        bool fell = falls;
        falls = mode == RagdollMode.Active && state != RagdollState.Alive;
        if (falls && fell) return;

        IsFrozen = false;
        stillSince = 0;
        foreach (var muscle in muscles)
        {
            if (falls) muscle.RememberPose();
            muscle.FollowBone();
            muscle.Switch(mode != RagdollMode.Disabled, falls);
        }
    }

    private void FreezeWhenStill()
    {
        bool still = true;
        foreach (var muscle in muscles) still &= muscle.Body.IsAsleep || muscle.Body.Velocity.LengthSquared() < Still * Still;
        stillSince = still ? stillSince + Time.DeltaTime : 0;
        if (stillSince < StillTime) return;
        IsFrozen = true;
        foreach (var muscle in muscles)
        {
            muscle.Switch(false, false);
            muscle.MoveBone();
        }
    }

    /// <summary>Estimates the end of a bone in world space: from the bones below it or, at the end of a limb, from its parent's direction.</summary>
    private Vector3 FindEnd(RagdollBone bone, RagdollMuscle? parent)
    {
        var start = bone.Bone!.Position;
        var sum = Vector3.Zero;
        int count = 0;
        foreach (var other in Bones)
        {
            if (ReferenceEquals(other, bone) || !other.Bone!.IsChildOf(bone.Bone) || HasOneBetween(bone.Bone, other.Bone)) continue;
            sum += other.Bone.Position;
            count++;
        }

        if (count > 0) return sum / count;
        if (bone.Bone.ChildCount > 0 && Vector3.Distance(bone.Bone.GetChild(0).Position, start) > bone.Radius) return bone.Bone.GetChild(0).Position;
        return start + ((parent is null ? bone.Bone.Up : parent.Direction) * bone.Radius * 2);
    }

    private bool HasOneBetween(Transform above, Transform below)
    {
        for (var at = below.Parent; at is not null && at != above; at = at.Parent)
            if (Bones.Exists(bone => ReferenceEquals(bone.Bone, at))) return true;
        return false;
    }

    private static int DepthOf(Transform transform) => transform.Parent is null ? 0 : DepthOf(transform.Parent) + 1;
}
