using Engine.Graphics;

namespace Engine.UI;

/// <summary>Draws the elements below it, later ones over earlier ones.</summary>
/// <remarks>
/// A canvas below another one belongs to it and only groups its elements, unless it overrides the sorting: then it is drawn
/// by itself, at its own place among the canvases.
/// </remarks>
[Exposed]
public sealed class Canvas : Behaviour
{
    private CanvasMode mode;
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

    /// <summary>Lets a canvas below another one take a place of its own by its <see cref="SortingOrder"/>.</summary>
    [Exposed, Stored]
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            if (overrideSorting == value) return;
            overrideSorting = value;
            if (GameObject) CanvasRegistry.OnHierarchyChanged(RectTransform);
        }
    }

    /// <summary>Higher ones are drawn over lower ones.</summary>
    [Exposed, Stored] public int SortingOrder { get; set; }

    [Exposed] public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>The outermost canvas above this one, which decides where both are shown.</summary>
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

    /// <summary>Pixels for each unit of the interface.</summary>
    [Exposed] public float ScaleFactor { get; private set; } = 1;

    internal CanvasContent Content { get; }

    /// <summary>Whether it has a mesh of its own rather than being part of the canvas above.</summary>
    internal bool IsDrawnAlone => overrideSorting || IsRoot;

    internal float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Whether the canvas lies flat on the screen, so that its elements can lie on whole pixels.</summary>
    internal bool IsPixelExact { get; private set; }

    /// <summary>Where the origin of the canvas lies on the screen, in pixels.</summary>
    internal Vector2 PixelOffset { get; private set; }

    internal void MarkOrderDirty() => Content.MarkOrderDirty();

    /// <summary>Fits a root canvas to what it is shown on.</summary>
    internal void FitToScreen()
    {
        if (Mode == CanvasMode.World || !IsRoot) return;
        var screen = new Vector2(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        if (screen.X < 1 || screen.Y < 1) return;
        ScaleFactor = GetComponent<CanvasScaler>() is { IsActiveAndEnabled: true } scaler ? scaler.GetScale(screen) : 1;

        var rect = RectTransform;
        rect.SizeDelta = screen / ScaleFactor;
        rect.LocalScale = new Vector3(ScaleFactor);
        rect.LocalPosition = new Vector3(screen * rect.Pivot, 0);
    }

    internal void Update()
    {
        var root = RootCanvas;
        if (root != this) ScaleFactor = root.ScaleFactor;
        PixelsPerUnit = ScaleFactor;
        IsPixelExact = root.Mode != CanvasMode.World;
        var origin = RectTransform.Position;
        PixelOffset = new Vector2(origin.X, origin.Y);
        Content.Update();
    }

    /// <summary>Finds the place in the canvas's plane that lies under a point of the screen.</summary>
    internal bool TryFindPoint(Vector2 screenPoint, out Vector2 point)
    {
        var local = RectTransform.InverseTransformPoint(new Vector3(screenPoint, 0));
        point = new Vector2(local.X, local.Y);
        return true;
    }

    protected internal override void OnEnable()
    {
        RectTransform.Canvas = this;
        CanvasRegistry.Add(this);
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }

    protected internal override void OnDisable()
    {
        CanvasRegistry.Remove(this);
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }
}
