using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Entites;
using Scripting;

namespace KX.Manager;

/// <summary>A plate with a name that floats above an entity, always as large on the screen.</summary>
[Exposed]
public class TopLogo : View
{
    private const string SeenThroughWalls = "Shader/Materials/UIZTestOff.mat";

    /// <summary>The room that a plate has at least, for its bar, and that between two names, in pixels of the interface.</summary>
    private const float MinWidth = 74, Gap = 8;

    private static Material? testOff;

    /// <summary>The camera that all plates face.</summary>
    [Exposed]
    public static Camera? worldCamera
    {
        get => field ? field : field = Facade.GetManager<UIManager>().worldCamera;
        set;
    }

    /// <summary>For what is to be seen through walls: the target, and friends who lie on the ground.</summary>
    [Exposed]
    public static Material? toplogoZTestOffMaterial =>
        testOff ? testOff : testOff = Facade.GetManager<ResourcesManager>().LoadAsset(SeenThroughWalls).res as Material;

    // ---- Where it floats -------------------------------------------------------------------------------------

    /// <summary>From the entity's place to the plate.</summary>
    [Exposed][Runtime] public Vector3 offset;

    /// <summary>A bone that it follows instead of the entity's place.</summary>
    [Exposed][Runtime] public Transform? holdTransform;

    [Exposed][Runtime] public Transform? topLogoTransform;
    [Exposed][Runtime] public Transform? scalerTransform;
    [Exposed][Runtime] public Transform? entityTransform;

    /// <summary>The place in the world that was worked out last.</summary>
    [Exposed][Runtime] public Vector3 topLogoPosition;

    /// <summary>Pixels of the interface between its place and where it is shown, so that it covers no other name.</summary>
    internal float Lift { get; set; }

    /// <summary>How far it is to be lifted in the end.</summary>
    internal float Room { get; set; }

    /// <summary>How much room its name takes, in pixels of the interface.</summary>
    internal float Width { get; set; } = MinWidth;

    /// <summary>How high the sign is that stands on its name, in pixels of the interface.</summary>
    internal float Sign { get; set; }

    // ---- When it is seen -------------------------------------------------------------------------------------

    /// <summary>Metres from the hero; what is nearer isn't shown.</summary>
    [Exposed] public float visibleNear = 0.5f;

    /// <summary>What is further away isn't shown either, unless <see cref="visibleInFar"/> says so.</summary>
    [Exposed] public float visibleFar = 30;

    [Exposed] public bool visibleInFar = true;

    /// <summary>Otherwise it stays as it is.</summary>
    [Exposed] public bool visible = true;

    // ---- What scripts keep here ------------------------------------------------------------------------------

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

    /// <summary>Ties the plate to an entity. False when it floats above it already.</summary>
    [Exposed]
    public virtual bool Init(Entity? entity, bool topMost)
    {
        if (entity == this.entity && (!entity || TopLogoDepthSort.instance.topLogoList.Contains(this))) return false;
        // It goes along with no bone of whom it belonged to before.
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

    /// <summary>Puts the plate above its entity and turns it to the camera. It grows with its distance, and so looks the same from everywhere.</summary>
    public virtual void Update3DToplogoPosition()
    {
        // Its body may be another one by now.
        if (holdTransform is { IsDestroyed: true } gone && entity.OrNull()?.GetBone(gone.GameObject.Name) is { } bone) holdTransform = bone;
        if ((holdTransform.OrNull() ?? entityTransform.OrNull()) is { } anchor) topLogoPosition = anchor.Position + offset;
        if (worldCamera.OrNull()?.Transform is not { } eye || HeroTransforms.Agent.OrNull() is not { } hero) return;
        float distance = Vector3.Distance(topLogoPosition, hero.Position);
        bool isSeen = distance > visibleNear && (visibleInFar || distance < visibleFar);
        if (GameObject.ActiveSelf != isSeen) GameObject.SetActive(isSeen);
        if (!isSeen) return;
        float depth = MathF.Abs(Vector3.Dot(topLogoPosition - eye.Position, eye.Forward));
        float pixel = depth * (Transform.Parent.OrNull()?.WorldScale.X ?? 1);
        // Nothing of it is read in between, so that what lies below is told only once.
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

    /// <summary>Ties the plate to what a table of the scripts describes: its "trans", and how high above that, its "topLogoOffset".</summary>
    protected void Follow(LuaTable proxy)
    {
        entityTransform = proxy.Get<Transform>("trans");
        offset = Vector3.UnitY * proxy.Get("topLogoOffset", 0f);
        TopLogoDepthSort.RegisterTopLogo(this);
    }

    protected override void OnDestroy()
    {
        prevPos = offset = default;
        Unregister();
        base.OnDestroy();
        entity = null;
    }
}
