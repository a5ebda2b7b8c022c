using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Engine.Rendering;

namespace KX.Game;

/// <summary>A link effect: it follows a start and a target, and most subclasses draw a line between them.</summary>
/// <remarks>Bones get their pose after <see cref="Behaviour.OnFrame"/>, so the line is updated later. Otherwise it would lag behind them.</remarks>
public class ZhangXinLeiBase : Behaviour, ITargetedEffect, IResettableEffect
{
    public ZhangXinLeiBoneNameType startBoneNameType;
    public ZhangXinLeiBoneNameType targetBoneNameType;
    public ZhangXinLeiBoneNameType deafultStartBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    public ZhangXinLeiBoneNameType defaultTargetBoneNameType = ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect;
    public string startBoneName = "";
    public string targetBoneName = "";
    public string defaultStartBoneName = "";
    public string defaultTargetBoneName = "";

    /// <summary>The index of the equipment slot whose weapon is searched for weapon bones; -1 to search the entity itself.</summary>
    public int equipId;

    /// <summary>The offset of the start from its bone, in the bone's local space.</summary>
    public Vector3 startOffsetPos;

    /// <summary>The offset of the target from its bone, in the bone's local space.</summary>
    public Vector3 targetOffsetPos;

    /// <summary>Added to the y coordinates of <see cref="startOffsetPos"/> and <see cref="targetOffsetPos"/>.</summary>
    public float yOffset;

    [Runtime] public Transform? start;
    [Runtime] public Transform? target;

    /// <summary>The current offset of the start from its bone, including <see cref="yOffset"/>, in the bone's local space.</summary>
    [Runtime] public Vector3 startOffset;
    [Runtime] public Vector3 targetOffset;

    /// <summary>The current position in the world at which the line of the link effect starts.</summary>
    [Runtime] public Vector3 startPos;
    [Runtime] public Vector3 targetPos;
    [Runtime] public LineRenderer? _lineRender;

    /// <summary>The current points of the line in world space.</summary>
    [Runtime] public List<Vector3> _linePosList = [];

    public virtual void OnSelfAwake()
    {
        _lineRender = GetComponent<LineRenderer>();
        startBoneName = MountPoints.GetName(startBoneName, startBoneNameType);
        targetBoneName = MountPoints.GetName(targetBoneName, targetBoneNameType);
        defaultStartBoneName = MountPoints.GetName(defaultStartBoneName, deafultStartBoneNameType);
        defaultTargetBoneName = MountPoints.GetName(defaultTargetBoneName, defaultTargetBoneNameType);
    }

    public virtual void OnSelfOnEnable() => ShowLine(false);

    public virtual void OnSelfOnDisable() => IResettableEffect.OnDisabled(this);

    public virtual void OnSelfDestroy() => (start, target) = (null, null);

    public virtual void OnSelfUpdate()
    {
        if (!IsActive(start) || !IsActive(target) || !_lineRender)
        {
            ShowLine(false);
            OnNullOver();
            return;
        }

        ShowLine(true);
        _linePosList.Clear();
        FindEnds(start, target);
        CollectLinPos();
        SetLindRendererPos();
    }

    /// <summary>Called in each frame in which the link can't be drawn, for example because an end is missing or disabled.</summary>
    public virtual void OnNullOver()
    {
    }

    /// <summary>Overridden to add the points of the line to <see cref="_linePosList"/>, which is empty at that time.</summary>
    public virtual void CollectLinPos()
    {
    }

    public virtual void SetLindRendererPos() => _lineRender.OrNull()?.SetPoints(CollectionsMarshal.AsSpan(_linePosList));

    public bool IsWeaponBone(string boneName) => MountPoints.IsWeaponBone(boneName);

    public string GetDefaultBoneName() => MountPoints.Default;

    /// <summary>Whether an end of the link exists and is active. The link of a disabled entity disappears, and is restored with the entity.</summary>
    private protected static bool IsActive([NotNullWhen(true)] Transform? end) => end && end.GameObject.ActiveInHierarchy;

    protected void FindEnds(Transform start, Transform target)
    {
        startOffset = startOffsetPos + new Vector3(0, yOffset, 0);
        targetOffset = targetOffsetPos + new Vector3(0, yOffset, 0);
        startPos = start.TransformPoint(startOffset);
        targetPos = target.TransformPoint(targetOffset);
    }

    protected override void OnAdded() => OnSelfAwake();

    protected override void OnEnable() => OnSelfOnEnable();

    protected override void OnLateFrame()
    {
        if (Time.TimeScale != 0) OnSelfUpdate();
    }

    void IResettableEffect.ResetState() => (start, target) = (null, null);

    protected override void OnDisable() => OnSelfOnDisable();

    protected override void OnDestroy() => OnSelfDestroy();

    private void ShowLine(bool shown)
    {
        if (_lineRender) _lineRender.Enabled = shown;
    }
}
