using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>Draws the interface elements below it in the hierarchy, later ones over earlier ones.</summary>
/// <remarks>
/// A nested canvas is drawn as part of its parent canvas. With <see cref="OverrideSorting"/>, it is drawn separately, by its own
/// <see cref="SortingOrder"/>.
/// </remarks>
[Exposed]
public sealed class Canvas : RectBehaviour
{
    private CanvasMode mode;
    private CanvasMaterials? materials;
    private CanvasRenderer? renderer;
    private bool overrideSorting;
    private float scaleFactor = 1;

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

    /// <summary>
    /// In <see cref="CanvasMode.Camera"/>: the camera that the canvas is placed in front of. Without an enabled one, the canvas is drawn over the
    /// finished frame.
    /// In <see cref="CanvasMode.World"/>: the camera for pointer input and the resolution of text; null for the main camera.
    /// </summary>
    [Exposed, Stored] public Camera? Camera { get; set; }

    /// <summary>The distance of the canvas from its camera in <see cref="CanvasMode.Camera"/>, in metres.</summary>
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

    /// <summary>Canvases with higher values are drawn over those of the same <see cref="Mode"/> with lower ones.</summary>
    [Exposed, Stored] public int SortingOrder { get; set; }

    /// <summary>The outermost canvas in the hierarchy, which may be this one. Its mode applies to all nested ones.</summary>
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

    /// <summary>Pixels per unit of the interface, as set by the <see cref="CanvasScaler"/> of the root canvas; 1 without one and in the world.</summary>
    [Exposed] public float ScaleFactor => RootCanvas.scaleFactor;

    internal CanvasContent Content { get; }

    /// <summary>Whether the canvas has its own mesh instead of being part of the canvas above: it is a root, or overrides the sorting.</summary>
    internal bool IsDrawnAlone => overrideSorting || IsRoot;

    /// <summary>The <see cref="ScaleFactor"/> at the last update. A canvas in the world uses <see cref="ScreenScale"/> instead.</summary>
    internal float PixelsPerUnit { get; private set; } = 1;

    /// <summary>The scale at which the camera shows each element of a canvas in the world. Not set for other canvases.</summary>
    internal CanvasScreenScale ScreenScale { get; private set; }

    /// <summary>Whether the canvas is parallel to the screen (all but those in the world), so that elements can be aligned to whole pixels.</summary>
    internal bool IsPixelExact { get; private set; }

    /// <summary>The screen position of the canvas's pivot, in pixels. Not set for a canvas in the world.</summary>
    internal Vector2 PixelOffset { get; private set; }

    /// <summary>The distance of the canvas's pivot from the camera. Of canvases in the world with the same sorting order, the farthest is drawn
    /// first.</summary>
    internal float CameraDistance
    {
        get
        {
            if (FindCamera() is not { } camera) return 0;
            var offset = Transform.Position - camera.Transform.Position;
            return camera.IsOrthographic ? Vector3.Dot(offset, camera.Transform.Forward) : offset.Length();
        }
    }

    internal void MarkOrderDirty() => Content.MarkOrderDirty();

    /// <summary>Fits a root canvas to the window, or to the image of its camera. Canvases in the world and nested ones stay as they are.</summary>
    internal void FitToScreen()
    {
        if (mode == CanvasMode.World || !IsRoot) return;
        var camera = DrawingCamera;
        var screen = camera.OrNull()?.PixelRect.Size ?? new Vector2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        if (screen.X < 1 || screen.Y < 1) return;

        scaleFactor = GetComponent<CanvasScaler>() is { IsActiveAndEnabled: true } scaler ? scaler.GetScale(screen) : 1;
        RectTransform.SizeDelta = screen / scaleFactor;
        if (camera.OrNull() is { } eye) FitToCamera(eye, screen);
        else Place(new Vector3(screen * RectTransform.Pivot, 0), Quaternion.Identity, scaleFactor);
    }

    /// <summary>Places the canvas in front of its camera, scaled to fill the image. If the camera is a child of the canvas, the canvas keeps
    /// its position and rotation: moving it would move the camera, too.</summary>
    private void FitToCamera(Camera camera, Vector2 screen)
    {
        var (position, rotation) = camera.Transform.IsChildOf(Transform)
            ? (Transform.Position, Transform.Rotation)
            : (camera.ScreenToWorldPoint(new Vector3(camera.PixelRect.Min + (screen * RectTransform.Pivot), PlaneDistance)), camera.Transform.Rotation);
        Place(position, rotation, GetViewHeight(camera, PlaneDistance) / screen.Y * scaleFactor);
    }

    /// <summary>Sets position, rotation and scale; the last two only if they differ, since setting them marks all children as moved.</summary>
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
        IsPixelExact = root.Mode != CanvasMode.World;
        PixelsPerUnit = root.scaleFactor;
        ScreenScale = IsPixelExact ? default : new CanvasScreenScale(FindCamera());
        PixelOffset = IsPixelExact ? ToScreen(Transform.Position) : default;
        Content.Update();
    }

    /// <summary>Returns the updated mesh and materials of the canvas. If cameras draw the canvas, also updates its renderer.</summary>
    internal CanvasMaterials Refresh()
    {
        bool isOverlay = IsOverlay;
        materials ??= new CanvasMaterials(Content.Mesh) { TestsDepth = RootCanvas.Mode == CanvasMode.World };
        bool materialsChanged = materials.Refresh();
        if (isOverlay)
        {
            if (renderer) renderer!.Enabled = false;
            return materials;
        }

        if (!renderer) renderer = GameObject.GetOrAddComponent<CanvasRenderer>();
        renderer!.Enabled = true;
        renderer.SortingOrder = SortingOrder;
        renderer.Show(materials, materialsChanged);
        return materials;
    }

    /// <summary>Whether the canvas is drawn over the finished frame instead of by a camera.</summary>
    internal bool IsOverlay => RootCanvas is { Mode: CanvasMode.Screen } or { Mode: CanvasMode.Camera, DrawingCamera: null };

    /// <summary>Whether elements outside the root canvas's rectangle are never visible. False for a canvas in the world, and for a perspective
    /// camera, whose view widens behind the canvas.</summary>
    internal bool IsClippedToScreen => IsOverlay || RootCanvas.DrawingCamera is { IsOrthographic: true };

    /// <summary>Converts a screen position to a point of the canvas in local space. False if the canvas isn't in front of its camera at that
    /// position.</summary>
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

    /// <summary>Converts a world position on the canvas to a screen position in pixels.</summary>
    internal Vector2 ToScreen(Vector3 place)
    {
        if (!IsOverlay && FindCamera() is { } camera) place = camera.WorldToScreenPoint(place);
        return new Vector2(place.X, place.Y);
    }

    protected internal override void OnDestroy() => RectTransform.Canvas = null;

    protected override void Release()
    {
        materials?.Free();
        base.Release();
    }

    private Camera? DrawingCamera => mode == CanvasMode.Camera && Camera.OrNull() is { IsActiveAndEnabled: true } camera ? camera : null;

    /// <summary>Returns the camera of a canvas that is no overlay: that of the root canvas, or else the main camera.</summary>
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
