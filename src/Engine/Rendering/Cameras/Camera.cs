using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>An eye in the scene, whose picture goes to the window or into a texture.</summary>
[Exposed]
public sealed class Camera : Behaviour
{
    public const string MainTag = "MainCamera";

    private static readonly List<Camera> all = [];
    private Matrix4x4? ownView;
    private Matrix4x4? ownProjection;
    private float? ownAspect;
    private bool isWarmingUp;
    private bool showsAll;
    private float warmth;

    /// <summary>The slots of what was in its last picture.</summary>
    private int[] shown = [];
    private int shownCount;

    /// <summary>All cameras that are at work.</summary>
    public static IReadOnlyList<Camera> All => all;

    /// <summary>The first camera at work whose object carries the tag "MainCamera", or null.</summary>
    [Exposed]
    public static Camera? Main
    {
        get
        {
            foreach (var camera in all)
                if (camera.Tag == MainTag) return camera;
            return null;
        }
    }

    // ---- What it sees ----------------------------------------------------------------------------------------

    /// <summary>The height of the view in degrees.</summary>
    [Exposed, Stored] public float FieldOfView { get; set; } = 60;

    [Exposed, Stored] public float Near { get; set; } = 0.3f;

    [Exposed, Stored] public float Far { get; set; } = 1000;

    /// <summary>Whether distance makes nothing smaller.</summary>
    [Exposed, Stored] public bool IsOrthographic { get; set; }

    /// <summary>Half the height of the view of an orthographic camera, in units of the world.</summary>
    [Exposed, Stored] public float OrthographicSize { get; set; } = 5;

    [Exposed, Stored] public LayerMask CullingMask { get; set; } = LayerMask.All;

    /// <summary>For each layer, how far its things are seen; 0 stands for the far plane.</summary>
    [Stored] public float[] CullDistances { get; set; } = new float[GameObject.LayerCount];

    /// <summary>How far shadows are seen, as a factor on what the quality level says: more for wide views from above.</summary>
    [Exposed, Stored] public float ShadowReach { get; set; } = 1;

    /// <summary>Draws everything with this shader's pass of the same "RenderType", and leaves out what has none.</summary>
    [Stored] public Shader? ReplacementShader { get; set; }

    /// <summary>Whether the pipeline may draw with fewer pixels when it has to hurry.</summary>
    [Exposed, Stored] public bool AllowsDynamicResolution { get; set; }

    /// <summary>What the pipeline is asked to keep beside the colours.</summary>
    [Exposed, Stored] public DepthPictures DepthPictures { get; set; }

    /// <summary>Shows the inner sides of things, as a mirrored view needs.</summary>
    public bool InvertsCulling { get; set; }

    /// <summary>Whether a renderer was in its last picture: in view, and not behind what hides others.</summary>
    public bool Shows(Renderer renderer) => renderer.Slot >= 0 && shown.AsSpan(0, shownCount).Contains(renderer.Slot);

    /// <summary>The part of its picture that somebody looks at, from 0 to 1. What lies beside it is not drawn.</summary>
    public Rect WatchedPart { get; set; } = new(0, 0, 1, 1);

    /// <summary>The part of the picture that a box takes up, from 0 to 1. Empty when the box lies behind the camera or beside the picture.</summary>
    public Rect FindPart(in Bounds box)
    {
        Span<Vector4> corners = stackalloc Vector4[8];
        var matrix = ViewMatrix * ProjectionMatrix;
        for (int i = 0; i < 8; i++)
            corners[i] = Vector4.Transform(new Vector3((i & 1) == 0 ? box.Min.X : box.Max.X, (i & 2) == 0 ? box.Min.Y : box.Max.Y, (i & 4) == 0 ? box.Min.Z : box.Max.Z), matrix);

        // By its edges, as far as they lie before the eye.
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (int i = 0; i < 8; i++)
        {
            for (int side = 1; side < 8; side *= 2)
            {
                Vector4 here = corners[i], there = corners[i ^ side];
                if (here.W < Near && there.W < Near) continue;
                if (here.W < Near) here = Vector4.Lerp(here, there, (Near - here.W) / (there.W - here.W));
                var at = ((new Vector2(here.X, here.Y) / here.W) + Vector2.One) / 2;
                (low, high) = (Vector2.Min(low, at), Vector2.Max(high, at));
            }
        }

        (low, high) = (Vector2.Max(low, Vector2.Zero), Vector2.Min(high, Vector2.One));
        return low.X < high.X && low.Y < high.Y ? Rect.FromMinMax(low, high) : default;
    }

    internal void Remember(ReadOnlySpan<int> slots)
    {
        if (shown.Length < slots.Length) shown = new int[slots.Length * 2];
        slots.CopyTo(shown);
        shownCount = slots.Length;
    }

    // ---- Where it shows it -----------------------------------------------------------------------------------

    /// <summary>Cameras draw in this order, lower ones first.</summary>
    [Exposed, Stored] public float Depth { get; set; }

    [Exposed, Stored] public CameraClear Clear { get; set; } = CameraClear.Sky;

    [Exposed, Stored] public Color Background { get; set; } = new(0.19f, 0.3f, 0.47f);

    /// <summary>Its own sky; without one, the scene's.</summary>
    [Stored] public Material? Sky { get; set; }

    /// <summary>The part of the target that is drawn in, as shares of its size.</summary>
    [Exposed, Stored] public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Takes the picture instead of the window.</summary>
    [Exposed, Stored] public RenderTexture? TargetTexture { get; set; }

    /// <summary>The part of the target that is drawn in, in whole pixels.</summary>
    [Exposed]
    public Rect PixelRect
    {
        get
        {
            int width = TargetTexture ? TargetTexture!.Width : GraphicsDevice.ScreenWidth;
            int height = TargetTexture ? TargetTexture!.Height : GraphicsDevice.ScreenHeight;
            var view = Rect.FromMinMax(Vector2.Clamp(Viewport.Min, Vector2.Zero, Vector2.One), Vector2.Clamp(Viewport.Max, Vector2.Zero, Vector2.One));
            return Rect.FromMinMax(
                new Vector2(MathF.Round(view.X * width), MathF.Round(view.Y * height)),
                new Vector2(MathF.Round(view.XMax * width), MathF.Round(view.YMax * height)));
        }
    }

    /// <summary>Width by height. Follows the picture until it is set.</summary>
    [Exposed]
    public float Aspect
    {
        get => ownAspect ?? (PixelRect is { Width: > 0, Height: > 0 } pixels ? pixels.Width / pixels.Height : 1);
        set => ownAspect = value;
    }

    // ---- Matrices --------------------------------------------------------------------------------------------

    /// <summary>Takes the world into the camera's space, where it looks along -z. Follows the transform until it is set.</summary>
    public Matrix4x4 ViewMatrix
    {
        get => ownView ?? Projection.View(Transform.Position, Transform.Rotation);
        set => ownView = value;
    }

    /// <summary>Follows the other settings until it is set.</summary>
    public Matrix4x4 ProjectionMatrix
    {
        get => ownProjection ?? CreateProjection();
        set => ownProjection = value;
    }

    /// <summary>How far the drawn picture lies beside the true one, for effects that put several together. Places on the screen don't move.</summary>
    public Vector2 Jitter { get; set; }

    internal Matrix4x4 DrawnProjection
    {
        get
        {
            var projection = ProjectionMatrix;
            (projection.M31, projection.M32) = (projection.M31 + Jitter.X, projection.M32 + Jitter.Y);
            return projection;
        }
    }

    /// <summary>Lets the view follow the transform again.</summary>
    public void ResetView() => ownView = null;

    public void ResetProjection() => ownProjection = null;

    // ---- Between the world and the picture -------------------------------------------------------------------

    /// <summary>Where a point shows, in pixels of the target from its lower left corner; z is its distance along the view.</summary>
    [Exposed]
    public Vector3 WorldToScreenPoint(Vector3 world)
    {
        var point = WorldToViewportPoint(world);
        var pixels = PixelRect;
        return new Vector3(pixels.X + (point.X * pixels.Width), pixels.Y + (point.Y * pixels.Height), point.Z);
    }

    /// <summary>Where a point shows, 0 to 1 from the lower left corner; z is its distance along the view, below 0 behind the camera.</summary>
    [Exposed]
    public Vector3 WorldToViewportPoint(Vector3 world)
    {
        var seen = Vector3.Transform(world, ViewMatrix);
        var clip = Vector4.Transform(seen, ProjectionMatrix);
        return new Vector3(((clip.X / clip.W) + 1) / 2, ((clip.Y / clip.W) + 1) / 2, -seen.Z);
    }

    /// <summary>The point of the world behind a pixel, at a distance along the view.</summary>
    [Exposed]
    public Vector3 ScreenToWorldPoint(Vector3 screen)
    {
        var pixels = PixelRect;
        return ViewportToWorldPoint(new Vector3((screen.X - pixels.X) / pixels.Width, (screen.Y - pixels.Y) / pixels.Height, screen.Z));
    }

    [Exposed]
    public Vector3 ViewportToWorldPoint(Vector3 point)
    {
        var projection = ProjectionMatrix;
        var clip = Vector4.Transform(new Vector3(0, 0, -point.Z), projection);
        Matrix4x4.Invert(ViewMatrix * projection, out var back);
        var world = Vector4.Transform(new Vector4(((point.X * 2) - 1) * clip.W, ((point.Y * 2) - 1) * clip.W, clip.Z, clip.W), back);
        return world.AsVector3() / world.W;
    }

    /// <summary>The line from the near plane through a pixel.</summary>
    [Exposed]
    public Ray ScreenPointToRay(Vector3 screen)
    {
        var from = ScreenToWorldPoint(screen with { Z = Near });
        return new Ray(from, Vector3.Normalize(ScreenToWorldPoint(screen with { Z = Far }) - from));
    }

    [Exposed]
    public Ray ViewportPointToRay(Vector3 point)
    {
        var from = ViewportToWorldPoint(point with { Z = Near });
        return new Ray(from, Vector3.Normalize(ViewportToWorldPoint(point with { Z = Far }) - from));
    }

    // ---- Drawing ---------------------------------------------------------------------------------------------

    /// <summary>How far a warm-up is, from 0 to 1. A camera that nobody draws has nothing to wait for.</summary>
    [Exposed]
    public float Warmth => isWarmingUp && IsActiveAndEnabled && GraphicsDevice.IsReady && GraphicsDevice.ScreenWidth > 0 ? warmth : 1;

    /// <summary>
    /// Gets the device ready for what the camera sees, a little in each frame, so that the picture then comes without a delay.
    /// Until that is done the picture is full of holes: something has to cover it.
    /// </summary>
    /// <param name="isThorough">For a driver that is new to the game: things then show in every way in which they may be seen later.</param>
    [Exposed]
    public void WarmUp(bool isThorough = false)
    {
        FirstDraws.Reset(isThorough);
        isWarmingUp = true;
        showsAll = false;
        warmth = 0;
    }

    /// <summary>Whether the camera draws with each program just once, and leaves out the rest.</summary>
    internal bool DrawsFirsts => Warmth < 1 && !showsAll;

    internal void FollowWarmUp()
    {
        if (!isWarmingUp) return;
        // The last frame is whole: the same program with other textures may still be something new to the driver.
        isWarmingUp = !showsAll;
        showsAll = FirstDraws.AreOver;
        // More may come into view: only a frame without anything new is the last.
        warmth = MathF.Min(FirstDraws.Progress, 0.99f);
    }

    /// <summary>Draws the camera's picture now, whether it is at work or not.</summary>
    [Exposed]
    public void Render() => RenderLoop.Render(this);

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);

    private Matrix4x4 CreateProjection()
    {
        float aspect = Aspect;
        return IsOrthographic
            ? Projection.Orthographic(-OrthographicSize * aspect, OrthographicSize * aspect, -OrthographicSize, OrthographicSize, Near, Far)
            : Projection.Perspective(FieldOfView, aspect, Near, Far);
    }
}
