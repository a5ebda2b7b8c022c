using System.Globalization;
using Engine.UI;
using KX.Core;
using KX.Entites;

namespace KX.Manager;

/// <summary>Contains the markers of players who can be revived. Nearer ones are drawn in front.</summary>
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

/// <summary>The marker above a player who can be revived.</summary>
[Exposed]
public class ReviveTargetItem : View, IPooledComponent
{
    /// <summary>The offset from the followed position to the marker, in world space.</summary>
    [Exposed] public Vector3 offset = Vector3.UnitY;

    /// <summary>A transform that is followed instead of the player, for example that of the player's name plate.</summary>
    [Exposed][Runtime] public Transform? holdTransform;

    [Exposed] public bool visible = true;

    /// <summary>
    /// The distance from the camera in metres up to which the marker is hidden. It is also hidden from <see cref="visibleFar"/> on.
    /// </summary>
    [Exposed] public float visibleNear = 0.5f;

    [Exposed] public float visibleFar = 50;

    [Runtime] public float distance;
    [Runtime] public Transform? entityTrans;
    [Runtime] public Vector3 targetPosition;
    [Runtime] public ReviveSkillPanel? sortPanel;

    [Exposed][Runtime] public EntityPlayer? entity;

    /// <summary>The name plate that the marker follows; null if it follows the player or another transform.</summary>
    private TopLogo? plate;

    /// <summary>
    /// Assigns the player, and moves the marker to that player. Returns false when the marker already belongs to the player, in the same panel.
    /// </summary>
    [Exposed]
    public bool Init(EntityPlayer player)
    {
        var panel = Transform.Parent.OrNull()?.GetComponent<ReviveSkillPanel>();
        if (player == entity && panel == sortPanel) return false;
        if (sortPanel) sortPanel!.RemoveTarget(this);
        entity = player;
        entityTrans = player.positionAgent;
        GameObject.Name = player.id.ToString(CultureInfo.InvariantCulture);
        sortPanel = panel;
        if (sortPanel) sortPanel!.AddTarget(this);
        UpdatePosition();
        return true;
    }

    public void UpdatePosition() => Place(Facade.GetManager<UIManager>().World2UI);

    internal void Place(in Matrix4x4 toInterface)
    {
        if (!IsActiveAndEnabled) return;
        if (plate.OrNull()?.Transform != holdTransform.OrNull()) FollowPlate(holdTransform.OrNull()?.GetComponent<TopLogo>());
        // Otherwise the marker would be at the position that the name plate had in the previous frame.
        plate.OrNull()?.UpdateToplogoPosition();
        if ((holdTransform.OrNull() ?? entityTrans.OrNull()) is { } followed) targetPosition = followed.Position + offset;
        var at = Vector4.Transform(targetPosition, toInterface);
        distance = at.W;
        bool isSeen = visible && distance > visibleNear && distance < visibleFar;
        if (isSeen) Transform.Position = new Vector3(at.X, at.Y, at.Z) / at.W;
        var scale = isSeen ? Vector3.One : Vector3.Zero;
        if (Transform.LocalScale != scale) Transform.LocalScale = scale;
    }

    protected override void OnDisable() => FollowPlate(null);

    protected override void OnDestroy()
    {
        Detach();
        base.OnDestroy();
    }

    void IPooledComponent.OnReturnedToPool() => Detach();

    private void Detach()
    {
        if (sortPanel) sortPanel!.RemoveTarget(this);
        (sortPanel, entity, entityTrans, holdTransform) = (null, null, null, null);
    }

    /// <summary>Reserves space for the marker above a name plate, and releases the space above the previous one.</summary>
    /// <param name="next">The name plate; null for none.</param>
    private void FollowPlate(TopLogo? next)
    {
        if (plate) plate!.MarkerHeight = 0;
        plate = next;
        if (plate) plate!.MarkerHeight = ((RectTransform)Transform).Rect.Height;
    }
}
