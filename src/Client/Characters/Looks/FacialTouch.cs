using System.Globalization;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>Lets a player touch the part of a face that he wants to change, which then glows.</summary>
/// <remarks>Each part is a collider below it, called by its number on the picture of all parts: "3#cheeks".</remarks>
[Exposed]
public class FacialTouch : View
{
    private const string FACIAL_TOUCH_MASK_KEY = "_FACIALTOUCHMASK_ON";

    /// <summary>How far the greys of two parts are from each other.</summary>
    private const float FACIAL_TOUCH_STEP = 1f / 32;

    private static readonly PropertyId
        facialTouchMaskProp = "_FacialTouchMask", facialTouchParamsProp = "_FacialTouchParams",
        favialTouchFlowParamsProp = "_FacialTouchFlowParams", facialTouchPositionProp = "_FacialTouchPos";

    private readonly Dictionary<string, Vector3> centerDict = [];
    private Material? material;
    private bool isPlayingStart, isPlayingLoop;
    private float playingAmount, flowPlayAmount;
    private Vector3 touchCenter;

    /// <summary>The greys of the parts that glow, and how strongly.</summary>
    private Vector4 glow;

    [Stored] public Texture2D? touchMask { get; set; }

    [Stored] public Camera? castCamera { get; set; }

    [Stored] public LayerMask castLayer { get; set; }

    /// <summary>How strongly all parts glow, once.</summary>
    [Stored] public AnimationCurve startCurve { get; set; } = new();

    /// <summary>How strongly a chosen part glows, again and again.</summary>
    [Stored] public AnimationCurve loopCurve { get; set; } = new();

    /// <summary>How far the ring has run that goes out from a chosen part.</summary>
    [Stored] public AnimationCurve flowCurve { get; set; } = new();

    [Stored] public float playingSpeed { get; set; } = 1;

    [Stored] public float flowPlayingSpeed { get; set; } = 1;

    [Exposed] public Action<int>? actionClick { get; set; }

    /// <summary>Whose material glows, whatever he wears. Else it is the one that scripts give.</summary>
    internal Renderer? Face
    {
        get;
        set
        {
            field = value;
            FollowFace();
        }
    }

    protected override void OnFirstFrame()
    {
        var colliders = new List<MeshCollider>();
        GetComponentsInChildren(colliders);
        foreach (var collider in colliders)
        {
            if (collider.Mesh.OrNull() is not { } mesh) continue;
            centerDict[collider.GameObject.Name] = Transform.InverseTransformPoint(collider.Transform.TransformPoint(mesh.Bounds.Center));
        }
    }

    protected override void OnFrame()
    {
        FollowFace();
        Play(Time.DeltaTime);
    }

    protected override void OnEnable() => Show(true);

    protected override void OnDisable() => Show(false);

    [Exposed]
    public void SetFaceMaterial(Material? material)
    {
        Show(false);
        this.material = material;
        if (IsActiveAndEnabled) Show(true);
    }

    /// <summary>The part at a point of the screen; null beside the face.</summary>
    [Exposed]
    public string? RayCast(float x, float y)
    {
        if (!castCamera) castCamera = Camera.Main;
        if (!castCamera) return null;
        return PhysicsWorld.Raycast(castCamera.ScreenPointToRay(new Vector3(x, y, 0)), castCamera.Far, castLayer, out var hit) ? hit.Collider.GameObject.Name : null;
    }

    /// <summary>Lets one part glow.</summary>
    /// <param name="key">The name of its collider; with the number -1 it is the whole face.</param>
    [Exposed]
    public void SelectPart(string key)
    {
        if (string.IsNullOrEmpty(key)) return;
        _ = int.TryParse(key.Split('#')[0], CultureInfo.InvariantCulture, out int part);
        (glow.X, glow.Y) = part == -1 ? (0, 1) : (part * FACIAL_TOUCH_STEP, (part + 1) * FACIAL_TOUCH_STEP);
        touchCenter = centerDict.GetValueOrDefault(key, touchCenter);
        (playingAmount, flowPlayAmount, isPlayingStart, isPlayingLoop) = (0, 0, false, true);
        Play(0);
    }

    /// <summary>Lets all parts light up once, so that one sees what can be touched.</summary>
    [Exposed]
    public void ShowAllParts()
    {
        (glow.X, glow.Y, playingAmount, isPlayingStart, isPlayingLoop) = (0, 1, 0, true, false);
        Play(0);
    }

    /// <summary>At once, so that no face is drawn without the picture of its parts: drivers would finish another program for that.</summary>
    private void FollowFace()
    {
        if (Face && Face!.SharedMaterial != material) SetFaceMaterial(Face.SharedMaterial);
    }

    private void Show(bool isOn)
    {
        if (!material) return;
        material.SetKeyword(FACIAL_TOUCH_MASK_KEY, isOn);
        material.SetTexture(facialTouchMaskProp, isOn ? touchMask : null);
    }

    private void Play(float seconds)
    {
        if (!material || !(isPlayingStart || isPlayingLoop)) return;
        playingAmount += seconds * playingSpeed;
        if (isPlayingStart)
        {
            isPlayingStart = playingAmount < 1;
            glow.Z = startCurve.Evaluate(MathF.Min(playingAmount, 1));
        }
        else
        {
            glow.Z = loopCurve.Evaluate(playingAmount %= 1);
            flowPlayAmount = (flowPlayAmount + (seconds * flowPlayingSpeed)) % 1;
            material.SetVector(favialTouchFlowParamsProp, new Vector4(flowCurve.Evaluate(flowPlayAmount), 0, 0, 0));
            material.SetVector(facialTouchPositionProp, new Vector4(Transform.TransformPoint(touchCenter), 0));
        }

        material.SetVector(facialTouchParamsProp, glow);
    }
}
