using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>Whether the bodies of a rig take part in the world.</summary>
public enum RagdollMode
{
    /// <summary>They are switched off, and cost nothing.</summary>
    Disabled,

    /// <summary>They follow the animated bones and push what is in their way.</summary>
    Kinematic,

    /// <summary>Once the rig is dead they fall, and the bones follow them.</summary>
    Active,
}

/// <summary>Whether animation holds the limbs.</summary>
public enum RagdollState
{
    Alive,

    Dead,

    /// <summary>Dead, and left alone as soon as the limbs lie still.</summary>
    Frozen,
}

/// <summary>A body for each of some bones of a skeleton. While its owner lives they follow the bones; when it dies, the bones follow them.</summary>
public sealed class RagdollRig : Behaviour
{
    /// <summary>Limbs slower than this, in units per second, lie still.</summary>
    private const float Still = 0.08f;

    /// <summary>How many seconds all limbs have to lie still before the rig freezes.</summary>
    private const float StillTime = 0.5f;

    private readonly List<RagdollMuscle> muscles = [];
    private RagdollMode mode;
    private RagdollState state;
    private bool falls;
    private float stillSince;

    /// <summary>The bones that get a body. Bones between them keep their pose.</summary>
    [Stored] public List<RagdollBone> Bones { get; set; } = [];

    public bool IsInitialized { get; private set; }

    /// <summary>One for each bone, those above before those below. The body of each is named like its bone.</summary>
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

    /// <summary>The rig came to rest and its bodies are switched off.</summary>
    public bool IsFrozen { get; private set; }

    /// <summary>Every late frame in which bodies and bones were brought together.</summary>
    public event Action? Mapped;

    /// <summary>Builds the bodies from the present pose, which counts as the one at rest.</summary>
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

    /// <summary>Puts the bones back into the pose that animation last gave them, and lets it go on from there.</summary>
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

    /// <summary>Where a bone ends: in the middle of the bones that hang on it, or a little on in its parent's direction.</summary>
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
