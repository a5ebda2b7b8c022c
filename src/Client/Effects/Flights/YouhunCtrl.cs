using Addons.Trails;
using Addons.Tweens;

namespace KX.Game;

/// <summary>A soul that flies straight to a target, and from there along a curve.</summary>
public class YouhunCtrl : Behaviour, ITargetedEffect, IResettableEffect
{
    public ZhangXinLeiBoneNameType startBoneNameType;
    public ZhangXinLeiBoneNameType targetBoneNameType;

    /// <summary>Despite its name, the target's bone to which the soul flies. If empty, set from <see cref="startBoneNameType"/>.</summary>
    public string startBoneName = "";

    /// <summary>Only stored. The soul flies to <see cref="startBoneName"/>.</summary>
    public string targetBoneName = "";

    /// <summary>The duration of the straight flight to the target, in seconds. From there, the soul flies the curve.</summary>
    public float flyTargetTime = 0.3f;

    /// <summary>The child with the trails and the soul (<see cref="Youhun"/>), which flies the curve.</summary>
    public GameObject? youhunObj;
    public Vector3 startOffset;
    public Vector3 targetOffset;

    [Runtime] public Transform? target;

    /// <summary>Whether the flight may start. Set <see cref="target"/> first: the destination is read from it only once.</summary>
    [Runtime] public bool isOpen;
    [Runtime] public bool isFlyOver;
    [Runtime] public bool isFlying;
    [Runtime] public Vector3 targetPos;

    private readonly List<WeaponTrail> weaponTrails = [];
    private PathTween? tween;
    private Youhun? youhun;
    private Vector3 startPosition;
    private float curTime;

    protected override void OnAdded()
    {
        startBoneName = GetBoneName(startBoneName, startBoneNameType);
        targetBoneName = GetBoneName(targetBoneName, targetBoneNameType);
        tween = new PathTween(Transform) { Completed = Arrive };
        if (!youhunObj) return;
        youhun = youhunObj.GetComponentInChildren<Youhun>(includeInactive: true);
        youhunObj.GetComponentsInChildren(weaponTrails, includeInactive: true);
        if (youhun) youhun.Enabled = false;
    }

    /// <summary>Returns the given name or, if it is empty, that of the bone type. Weapon bones and <c>None</c> have no name here.</summary>
    private static string GetBoneName(string name, ZhangXinLeiBoneNameType type) =>
        name.Length > 0 || type is <= ZhangXinLeiBoneNameType.None or > ZhangXinLeiBoneNameType.Hp_monster_hand_right_item1 ? name : MountPoints.GetName(name, type);

    protected override void OnEnable()
    {
        (isFlyOver, isFlying, curTime, startPosition) = (false, false, 0, Transform.LocalPosition);
        foreach (var trail in weaponTrails) trail.Activate();
        if (youhun) youhun.Enabled = false;
        if (!youhunObj) return;
        youhunObj.Transform.LocalPosition = startOffset;
        targetPos = youhunObj.Transform.Position;
    }

    protected override void OnFrame()
    {
        if (!isOpen) return;
        if (!isFlyOver && target) youhunObj.OrNull()?.Transform.LookAt(target.Position);
        curTime += Time.DeltaTime;
        if (!isFlying && curTime >= flyTargetTime)
        {
            Arrive();
        }
        else if (!isFlying)
        {
            if (target) targetPos = target.Position + targetOffset;
            isFlying = true;
            tween?.Start([targetPos], flyTargetTime);
        }

        tween?.Advance(Time.DeltaTime);
    }

    void IResettableEffect.ResetState() => (isOpen, target) = (false, null);

    protected override void OnDisable()
    {
        IResettableEffect.OnDisabled(this);
        foreach (var trail in weaponTrails)
        {
            trail.Deactivate();
            trail.ResetTrail();
        }

        tween?.Stop(complete: true);
        // The next flight starts from here again, also if this object is only a part of the effect.
        Transform.LocalPosition = startPosition;
        if (youhunObj) youhunObj.Transform.LocalPosition = startOffset;
    }

    private void Arrive()
    {
        isFlyOver = true;
        if (youhun) youhun.Enabled = true;
    }
}
