using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>Draws the interface elements below it, later ones over earlier ones.</summary>
/// <remarks>
/// A nested canvas is part of its parent canvas and only groups its elements, unless it overrides the sorting: then it is drawn
/// separately, in its own order among the canvases.
/// </remarks>
[Exposed]
public sealed class Canvas : RectBehaviour
{
    private CanvasMode mode;
    private CanvasMaterials? look;
    private CanvasRenderer? renderer;
    private bool overrideSorting;

    public Canvas() => Content = new CanvasContent(this);

    [Exposed, Stored]
    public CanvasMode Mode
    {
        get => mode;
        set
        {
            mode = value;
            MarkOrderDirty();
        }
    }

    /// <summary>The camera that draws a canvas in <see cref="CanvasMode.Camera"/>, and through which the pointer hits one in the world.</summary>
    [Exposed, Stored] public Camera? Camera { get; set; }

    /// <summary>The distance of the canvas from its camera.</summary>
    [Exposed, Stored] public float PlaneDistance { get; set; } = 100;

    /// <summary>Whether a nested canvas is sorted separately by its <see cref="SortingOrder"/>.</summary>
    [Exposed, Stored]
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            if (overrideSorting == value) return;
            overrideSorting = value;
            if (renderer) renderer!.Enabled = value;
            if (GameObject) CanvasRegistry.OnHierarchyChanged(RectTransform);
        }
    }

    /// <summary>Canvases with higher values are drawn over those with lower ones.</summary>
    [Exposed, Stored] public int SortingOrder { get; set; }

    /// <summary>The outermost canvas above this one. Its mode applies to all nested ones.</summary>
    [Exposed]
    public Canvas RootCanvas
    {
        get
        {
            var root = this;
            for (var at = Transform.Parent; at is not null; at = at.Parent)
                if (at is RectTransform { Canvas: { } canvas }) root = canvas;
            return root;
        }
    }

    [Exposed] public bool IsRoot => RootCanvas == this;

    /// <summary>Pixels per unit of the interface.</summary>
    [Exposed] public float ScaleFactor { get; private set; } = 1;

    internal CanvasContent Content { get; }

    /// <summary>Whether it has its own mesh instead of being part of the canvas above.</summary>
    internal bool IsDrawnAlone => overrideSorting || IsRoot;

    /// <summary>Pixels per unit of a canvas on the screen. In the world it differs for each element: see <see cref="Sight"/>.</summary>
    internal float PixelsPerUnit { get; private set; } = 1;

    /// <summary>The scale at which its camera shows a canvas in the world.</summary>
    internal CanvasScreenScale Sight { get; private set; }

    /// <summary>Whether the canvas is parallel to the screen, so that its elements can be aligned to whole pixels.</summary>
    internal bool IsPixelExact { get; private set; }

    /// <summary>The screen position of the canvas's origin, in pixels.</summary>
    internal Vector2 PixelOffset { get; private set; }

    internal void MarkOrderDirty() => Content.MarkOrderDirty();

    /// <summary>Fits a root canvas to the size of its screen or camera.</summary>
    internal void FitToScreen()
    {
        if (mode == CanvasMode.World || !IsRoot) return;
        var camera = ShownBy;
        var screen = camera.OrNull()?.PixelRect.Size ?? new Vector2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        if (screen.X < 1 || screen.Y < 1) return;

        ScaleFactor = GetComponent<CanvasScaler>() is { IsActiveAndEnabled: true } scaler ? scaler.GetScale(screen) : 1;
        RectTransform.SizeDelta = screen / ScaleFactor;
        if (camera.OrNull() is { } eye) StandBefore(eye, screen);
        else Place(new Vector3(screen * RectTransform.Pivot, 0), Quaternion.Identity, ScaleFactor);
    }

    /// <summary>Places the canvas in front of its camera. If the camera is a child of the canvas, only the size is changed.</summary>
    private void StandBefore(Camera camera, Vector2 screen)
    {
        var center = camera.Transform.IsChildOf(Transform)
            ? Transform.Position
            : camera.ScreenToWorldPoint(new Vector3(camera.PixelRect.Min + (screen * RectTransform.Pivot), PlaneDistance));
        Place(center, camera.Transform.Rotation, GetViewHeight(camera, PlaneDistance) / screen.Y * ScaleFactor);
    }

    /// <summary>Sets only values that differ: setting a scale or rotation marks all children as moved, even without a change.</summary>
    private void Place(Vector3 position, Quaternion rotation, float scale)
    {
        var rect = RectTransform;
        if (rect.LocalScale != new Vector3(scale)) rect.LocalScale = new Vector3(scale);
        if (rect.Rotation != rotation) rect.Rotation = rotation;
        rect.Position = position;
    }

    internal void Update()
    {
        var root = RootCanvas;
        if (root != this) ScaleFactor = root.ScaleFactor;
        IsPixelExact = root.Mode != CanvasMode.World;
        PixelsPerUnit = ScaleFactor;
        Sight = IsPixelExact ? default : new CanvasScreenScale(FindCamera());
        PixelOffset = IsPixelExact ? ToScreen(Transform.Position) : default;
        Content.Update();
    }

    /// <summary>Uploads changes to the GPU and, for a canvas drawn by cameras, updates its renderer.</summary>
    internal CanvasMaterials Refresh()
    {
        bool isOverlay = IsOverlay;
        look ??= new CanvasMaterials(Content.Mesh) { TestsDepth = RootCanvas.Mode == CanvasMode.World };
        bool materialsChanged = look.Refresh();
        if (isOverlay)
        {
            if (renderer) renderer!.Enabled = false;
            return look;
        }

        if (!renderer) renderer = GameObject.GetOrAddComponent<CanvasRenderer>();
        renderer!.Enabled = true;
        renderer.SortingOrder = SortingOrder;
        renderer.Show(look, materialsChanged);
        return look;
    }

    /// <summary>Whether the canvas is drawn over the finished frame instead of by a camera.</summary>
    internal bool IsOverlay => RootCanvas is { Mode: CanvasMode.Screen } or { Mode: CanvasMode.Camera, ShownBy: null };

    /// <summary>Whether elements outside the root canvas are never visible, at any depth.</summary>
    internal bool EndsWithScreen => IsOverlay || RootCanvas.ShownBy is { IsOrthographic: true };

    /// <summary>Finds the point in the canvas's plane below a screen position.</summary>
    internal bool TryFindPoint(Vector2 screenPoint, out Vector2 point)
    {
        var at = new Vector3(screenPoint, 0);
        point = default;
        if (!IsOverlay)
        {
            if (FindCamera() is not { } camera) return false;
            var ray = camera.ScreenPointToRay(at);
            float towards = Vector3.Dot(ray.Direction, Transform.Forward);
            float distance = Vector3.Dot(Transform.Position - ray.Origin, Transform.Forward) / towards;
            if (towards == 0 || distance < 0) return false;
            at = ray.Origin + (ray.Direction * distance);
        }

        var local = RectTransform.InverseTransformPoint(at);
        point = new Vector2(local.X, local.Y);
        return true;
    }

    /// <summary>Returns the screen position of a point in the canvas's plane.</summary>
    internal Vector2 ToScreen(Vector3 place)
    {
        if (!IsOverlay && FindCamera() is { } camera) place = camera.WorldToScreenPoint(place);
        return new Vector2(place.X, place.Y);
    }

    protected internal override void OnDestroy() => RectTransform.Canvas = null;

    protected override void Release()
    {
        look?.Free();
        base.Release();
    }

    private Camera? ShownBy => mode == CanvasMode.Camera && Camera.OrNull() is { IsActiveAndEnabled: true } camera ? camera : null;

    /// <summary>Returns the camera that shows a canvas that is no overlay.</summary>
    private Camera? FindCamera() => RootCanvas.Camera.OrNull() ?? Camera.Main;

    internal static float GetViewHeight(Camera camera, float distance) =>
        camera.IsOrthographic ? camera.OrthographicSize * 2 : MathF.Tan(camera.FieldOfView * Mathx.DegreesToRadians / 2) * distance * 2;

    protected internal override void OnEnable()
    {
        RectTransform.Canvas = this;
        CanvasRegistry.Add(this);
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }

    protected internal override void OnDisable()
    {
        if (renderer) renderer!.Enabled = false;
        CanvasRegistry.Remove(this);
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }
}
