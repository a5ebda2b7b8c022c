using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Entites;
using Scripting;

namespace KX.Manager;

/// <summary>A name plate above an entity. Its size on the screen doesn't depend on the distance.</summary>
[Exposed]
public class TopLogo : View, IPooledComponent
{
    private const string SeenThroughWalls = "Shader/Materials/UIZTestOff.mat";

    /// <summary>The minimum width of a plate, which its health bar needs, and the gap between two names, in pixels of the interface.</summary>
    private const float MinWidth = 74, Gap = 8;

    private static Material? testOff;

    /// <summary>The camera that all name plates face.</summary>
    [Exposed]
    public static Camera? worldCamera
    {
        get => field ? field : field = Facade.GetManager<UIManager>().worldCamera;
        set;
    }

    /// <summary>The material of name plates and speech bubbles that are visible through walls.</summary>
    [Exposed]
    public static Material? toplogoZTestOffMaterial =>
        testOff ? testOff : testOff = Facade.GetManager<ResourcesManager>().LoadAsset(SeenThroughWalls).res as Material;

    // ---- Position --------------------------------------------------------------------------------------------

    /// <summary>The offset from the followed position to the plate, in world space.</summary>
    [Exposed][Runtime] public Vector3 offset;

    /// <summary>A bone that the name plate follows instead of the entity's position.</summary>
    [Exposed][Runtime] public Transform? holdTransform;

    [Exposed][Runtime] public Transform? topLogoTransform;
    [Exposed][Runtime] public Transform? scalerTransform;
    [Exposed][Runtime] public Transform? entityTransform;

    /// <summary>The plate's last position in world space, without <see cref="Lift"/>.</summary>
    [Exposed][Runtime] public Vector3 topLogoPosition;

    /// <summary>How far the plate is raised at the moment so that it covers no other name, in pixels of the interface.</summary>
    internal float Lift { get; set; }

    /// <summary>The final value of <see cref="Lift"/>, which changes gradually.</summary>
    internal float TargetLift { get; set; }

    /// <summary>The width of the plate with the minimum gap to others, in pixels of the interface.</summary>
    internal float Width { get; set; } = MinWidth;

    /// <summary>The height of the marker above the name, in pixels of the interface.</summary>
    internal float MarkerHeight { get; set; }

    // ---- Visibility ------------------------------------------------------------------------------------------

    /// <summary>The distance from the hero in metres up to which the plate is hidden.</summary>
    [Exposed] public float visibleNear = 0.5f;

    /// <summary>The distance from the hero in metres beyond which the plate is hidden, unless <see cref="visibleInFar"/> is set.</summary>
    [Exposed] public float visibleFar = 30;

    [Exposed] public bool visibleInFar = true;

    /// <summary>Whether position and visibility are updated. If not, the plate stays as it is.</summary>
    [Exposed] public bool visible = true;

    // ---- Values stored by scripts ----------------------------------------------------------------------------

    [Exposed][Runtime] public Vector3 offsetExtra;
    [Exposed][Runtime] public Vector3 prevPos;
    [Exposed] public float truelySightDistance = 40;
    [Exposed] public float scaleByDistance;
    [Exposed] public float offsetByDistance = 0.3f;
    [Exposed][Runtime] public bool isTalking;
    [Exposed][Runtime] public Camera? uiCamera;
    [Exposed][Runtime] public Camera? mainCamera;
    [Exposed][Runtime] public Action? onUpdatePosition;

    [Exposed] public virtual Entity? entity { get; set; }

    [Exposed] public bool topMost { get; set; }

    /// <summary>
    /// Assigns the entity, and registers the plate for updates in each frame. Returns false when both have already been done.
    /// </summary>
    /// <param name="topMost">Only stored, for scripts.</param>
    [Exposed]
    public virtual bool Init(Entity? entity, bool topMost)
    {
        if (entity == this.entity && (!entity || TopLogoDepthSort.instance.topLogoList.Contains(this))) return false;
        // Stops following a bone of the previous entity.
        if (this.entity.OrNull() is { } former && former != entity && holdTransform.OrNull()?.IsChildOf(former.Transform) == true) holdTransform = null;
        this.entity = entity;
        if (entity) entityTransform = entity.positionAgent;
        FindParts(topMost);
        Width = MathF.Max(MinWidth, Gap + (GetComponent<Label>().OrNull()?.PreferredWidth ?? 0));
        offset = Vector3.UnitY * (entity.OrNull()?.GetField("topLogoOffset", 0f) ?? 0);
        prevPos = default;
        mainCamera = Camera.Main;
        TopLogoDepthSort.RegisterTopLogo(this);
        UpdateToplogoPosition();
        return true;
    }

    [Exposed]
    public virtual void SetLuaProperty(LuaTable proxy)
    {
    }

    [Exposed] public void Unregister() => TopLogoDepthSort.UnregisterTopLogo(this);

    [Exposed]
    public void SetTopLogoHoldPosition(string hpName)
    {
        if (entity.OrNull() is { } owner) holdTransform = owner.GetBone(hpName);
    }

    [Exposed]
    public virtual void UpdateToplogoPosition()
    {
        if (entityTransform && visible) Update3DToplogoPosition();
    }

    /// <summary>
    /// Moves the plate above its entity, turns it to the camera, and deactivates it outside the visible range. Its scale grows with the
    /// distance, so that its size on the screen stays the same.
    /// </summary>
    public virtual void Update3DToplogoPosition()
    {
        // The entity's model may have been replaced.
        if (holdTransform is { IsDestroyed: true } gone && entity.OrNull()?.GetBone(gone.GameObject.Name) is { } bone) holdTransform = bone;
        if ((holdTransform.OrNull() ?? entityTransform.OrNull()) is { } anchor) topLogoPosition = anchor.Position + offset;
        if (worldCamera.OrNull()?.Transform is not { } eye || HeroTransforms.Agent.OrNull() is not { } hero) return;
        float distance = Vector3.Distance(topLogoPosition, hero.Position);
        bool isSeen = distance > visibleNear && (visibleInFar || distance < visibleFar);
        if (GameObject.ActiveSelf != isSeen) GameObject.SetActive(isSeen);
        if (!isSeen) return;
        float depth = MathF.Abs(Vector3.Dot(topLogoPosition - eye.Position, eye.Forward));
        float pixel = depth * (Transform.Parent.OrNull()?.WorldScale.X ?? 1);
        // The transform isn't read in between, so that its children are notified only once.
        Transform.LocalScale = new Vector3(depth);
        Transform.SetPositionAndRotation(topLogoPosition + (eye.Up * (Lift * pixel)), eye.Rotation);
    }

    public virtual void SetLocalScale()
    {
    }

    protected void FindParts(bool topMost)
    {
        topLogoTransform = Transform;
        scalerTransform = Transform.Find("Scaler");
        this.topMost = topMost;
    }

    /// <summary>Makes the plate follow the transform "trans" of a script table, "topLogoOffset" metres above it.</summary>
    protected void Follow(LuaTable proxy)
    {
        entityTransform = proxy.Get<Transform>("trans");
        offset = Vector3.UnitY * proxy.Get("topLogoOffset", 0f);
        TopLogoDepthSort.RegisterTopLogo(this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Detach();
    }

    void IPooledComponent.OnReturnedToPool() => Detach();

    /// <summary>Ends the updates of the plate, which would also activate it again, and releases the entity.</summary>
    private void Detach()
    {
        Unregister();
        prevPos = offset = default;
        entity = null;
        entityTransform = holdTransform = null;
    }
}
