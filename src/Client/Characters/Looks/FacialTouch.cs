using System.Globalization;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>Finds the part of a face at a screen position, and highlights parts. Scripts handle the player's touches.</summary>
/// <remarks>Each part is a child with a collider. Its name begins with the part's number in the mask texture: "3#cheeks".</remarks>
[Exposed]
public class FacialTouch : View
{
    private const string FACIAL_TOUCH_MASK_KEY = "_FACIALTOUCHMASK_ON";

    /// <summary>The range of red values that each part of the face has in the mask texture.</summary>
    private const float FACIAL_TOUCH_STEP = 1f / 32;

    private static readonly PropertyId
        facialTouchMaskProp = "_FacialTouchMask", facialTouchParamsProp = "_FacialTouchParams",
        favialTouchFlowParamsProp = "_FacialTouchFlowParams", facialTouchPositionProp = "_FacialTouchPos";

    private readonly Dictionary<string, Vector3> centerDict = [];
    private Material? material;
    private bool isPlayingStart, isPlayingLoop;
    private float playingAmount, flowPlayAmount;
    private Vector3 touchCenter;

    /// <summary>The shader parameters of the highlight: its range of red values in <see cref="touchMask"/> (x to y), and its strength (z).</summary>
    private Vector4 glow;

    [Stored] public Texture2D? touchMask { get; set; }

    [Stored] public Camera? castCamera { get; set; }

    [Stored] public LayerMask castLayer { get; set; }

    /// <summary>The strength of the highlight of <see cref="ShowAllParts"/>, by its progress (0 to 1).</summary>
    [Stored] public AnimationCurve startCurve { get; set; } = new();

    /// <summary>The strength of the highlight of a selected part, by the progress (0 to 1) of each repetition.</summary>
    [Stored] public AnimationCurve loopCurve { get; set; } = new();

    /// <summary>The radius in metres of the ring that spreads from the selected part, by the progress (0 to 1) of each repetition.</summary>
    [Stored] public AnimationCurve flowCurve { get; set; } = new();

    [Stored] public float playingSpeed { get; set; } = 1;

    [Stored] public float flowPlayingSpeed { get; set; } = 1;

    /// <summary>Never called: scripts find the touched part by <see cref="RayCast"/>.</summary>
    [Exposed] public Action<int>? actionClick { get; set; }

    /// <summary>The renderer whose current material is highlighted. Null when scripts choose the material by <see cref="SetFaceMaterial"/>.</summary>
    internal Renderer? Face
    {
        get;
        set
        {
            field = value;
            UpdateMaterial();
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
        UpdateMaterial();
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

    /// <summary>Returns the name of the part's collider at a screen position in pixels; null beside the face.</summary>
    [Exposed]
    public string? RayCast(float x, float y)
    {
        if (!castCamera) castCamera = Camera.Main;
        if (!castCamera) return null;
        return PhysicsWorld.Raycast(castCamera.ScreenPointToRay(new Vector3(x, y, 0)), castCamera.Far, castLayer, out var hit) ? hit.Collider.GameObject.Name : null;
    }

    /// <summary>Highlights one part or the whole face, until another selection or <see cref="ShowAllParts"/>.</summary>
    /// <param name="key">The name of the part's collider, or "-1" for the whole face.</param>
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

    /// <summary>Highlights all parts of the face once, to show what can be touched.</summary>
    [Exposed]
    public void ShowAllParts()
    {
        (glow.X, glow.Y, playingAmount, isPlayingStart, isPlayingLoop) = (0, 1, 0, true, false);
        Play(0);
    }

    /// <summary>Moves the highlight to the current material of <see cref="Face"/>, if that has changed.</summary>
    private void UpdateMaterial()
    {
        // Before the material is first drawn: without the mask texture, graphics drivers would compile another shader program for it.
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
