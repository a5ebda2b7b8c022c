using System.Globalization;
using Engine.UI;
using KX.Core;
using KX.Entites;

namespace KX.Manager;

/// <summary>Carries the marks over players who can be helped up. Nearer ones lie over those further away.</summary>
[Exposed]
public class ReviveSkillPanel : View, IWorldAnchored
{
    [Runtime] public readonly List<ReviveTargetItem> targetList = [];

    public void AddTarget(ReviveTargetItem item)
    {
        if (!targetList.Contains(item)) targetList.Add(item);
    }

    public void RemoveTarget(ReviveTargetItem item) => targetList.Remove(item);

    void IWorldAnchored.Place(in Matrix4x4 toInterface)
    {
        if (targetList.Count == 0) return;
        targetList.Sort(static (a, b) => b.distance.CompareTo(a.distance));
        for (int i = 0; i < targetList.Count; i++)
        {
            targetList[i].Place(toInterface);
            if (targetList[i].Transform.SiblingIndex != i) targetList[i].Transform.SiblingIndex = i;
        }
    }

    protected override void OnEnable() => WorldAnchors.Add(this);

    protected override void OnDisable() => WorldAnchors.Remove(this);

    protected override void OnDestroy()
    {
        targetList.Clear();
        base.OnDestroy();
    }
}

/// <summary>The mark over a player who can be helped up.</summary>
[Exposed]
public class ReviveTargetItem : View
{
    /// <summary>From the followed place to the mark, in the world.</summary>
    [Exposed] public Vector3 offset = Vector3.UnitY;

    /// <summary>Is followed instead of the player.</summary>
    [Exposed][Runtime] public Transform? holdTransform;

    [Exposed] public bool visible = true;

    /// <summary>Metres before the camera between which the mark is seen.</summary>
    [Exposed] public float visibleNear = 0.5f;

    [Exposed] public float visibleFar = 50;

    [Runtime] public float distance;
    [Runtime] public Transform? entityTrans;
    [Runtime] public Vector3 targetPosition;
    [Runtime] public ReviveSkillPanel? sortPanel;

    [Exposed][Runtime] public EntityPlayer? entity;

    /// <summary>The name that it stands on, if it follows one.</summary>
    private TopLogo? plate;

    /// <summary>Marks a player. False when it marks him already.</summary>
    [Exposed]
    public bool Init(EntityPlayer player)
    {
        if (player == entity) return false;
        entity = player;
        entityTrans = player.positionAgent;
        GameObject.Name = player.id.ToString(CultureInfo.InvariantCulture);
        sortPanel = Transform.Parent.OrNull()?.GetComponent<ReviveSkillPanel>();
        if (sortPanel) sortPanel!.AddTarget(this);
        UpdatePosition();
        return true;
    }

    public void UpdatePosition() => Place(Facade.GetManager<UIManager>().World2UI);

    internal void Place(in Matrix4x4 toInterface)
    {
        if (!IsActiveAndEnabled) return;
        if (plate.OrNull()?.Transform != holdTransform.OrNull()) StandOn(holdTransform.OrNull()?.GetComponent<TopLogo>());
        // Else it would stand where the name was in the picture before.
        plate.OrNull()?.UpdateToplogoPosition();
        if ((holdTransform.OrNull() ?? entityTrans.OrNull()) is { } followed) targetPosition = followed.Position + offset;
        var at = Vector4.Transform(targetPosition, toInterface);
        distance = at.W;
        bool isSeen = visible && distance > visibleNear && distance < visibleFar;
        if (isSeen) Transform.Position = new Vector3(at.X, at.Y, at.Z) / at.W;
        var scale = isSeen ? Vector3.One : Vector3.Zero;
        if (Transform.LocalScale != scale) Transform.LocalScale = scale;
    }

    protected override void OnDisable() => StandOn(null);

    protected override void OnDestroy()
    {
        if (sortPanel) sortPanel!.RemoveTarget(this);
        base.OnDestroy();
    }

    /// <summary>The names above make room for it, those of before no more.</summary>
    private void StandOn(TopLogo? next)
    {
        if (plate) plate!.Sign = 0;
        plate = next;
        if (plate) plate!.Sign = ((RectTransform)Transform).Rect.Height;
    }
}
