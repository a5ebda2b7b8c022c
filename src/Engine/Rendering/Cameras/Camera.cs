using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A camera. It renders the scene to the window or into a texture.</summary>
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

    /// <summary>The slots in the <see cref="RenderWorld"/> of the objects that were visible when the camera was last drawn.</summary>
    private int[] shown = [];
    private int shownCount;

    /// <summary>All enabled cameras.</summary>
    public static IReadOnlyList<Camera> All => all;

    /// <summary>The first enabled camera whose object has the tag "MainCamera", or null.</summary>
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

    // ---- View ------------------------------------------------------------------------------------------------

    /// <summary>The vertical field of view in degrees.</summary>
    [Exposed, Stored] public float FieldOfView { get; set; } = 60;

    [Exposed, Stored] public float Near { get; set; } = 0.3f;

    [Exposed, Stored] public float Far { get; set; } = 1000;

    /// <summary>Whether the camera has an orthographic projection, without perspective.</summary>
    [Exposed, Stored] public bool IsOrthographic { get; set; }

    /// <summary>Half the height of the view of an orthographic camera, in world units.</summary>
    [Exposed, Stored] public float OrthographicSize { get; set; } = 5;

    [Exposed, Stored] public LayerMask CullingMask { get; set; } = LayerMask.All;

    /// <summary>For each layer the distance beyond which its objects are culled; 0 means the far plane.</summary>
    [Stored] public float[] CullDistances { get; set; } = new float[GameObject.LayerCount];

    /// <summary>A factor on the shadow distance. Values above 1 suit wide views from above.</summary>
    [Exposed, Stored] public float ShadowReach { get; set; } = 1;

    /// <summary>
    /// The shader that draws all objects in place of their materials' own; null for none. Its pass is chosen by the "RenderType" tag of the
    /// object's material. Objects without a matching pass aren't drawn.
    /// </summary>
    [Stored] public Shader? ReplacementShader { get; set; }

    /// <summary>Whether the pipeline may lower the resolution to keep up the frame rate. Only stored: no pipeline uses it.</summary>
    [Exposed, Stored] public bool AllowsDynamicResolution { get; set; }

    /// <summary>The textures that the camera requests besides its image. Normals and motion aren't supported: any request provides only the
    /// depth.</summary>
    [Exposed, Stored] public DepthPictures DepthPictures { get; set; }

    /// <summary>Whether a depth texture is needed, for <see cref="DepthPictures"/> or an active image effect.</summary>
    public bool NeedsDepth => DepthPictures != DepthPictures.None || CameraHooks.NeedDepth(this);

    /// <summary>Whether back faces are drawn instead of front faces, as a mirrored view needs.</summary>
    public bool InvertsCulling { get; set; }

    /// <summary>Whether a renderer was visible when the camera was last drawn: in view and not occluded.</summary>
    public bool Shows(Renderer renderer) => renderer.Slot >= 0 && shown.AsSpan(0, shownCount).Contains(renderer.Slot);

    /// <summary>The part of the camera's image that is needed, as fractions from the lower left. Objects outside it are culled.</summary>
    public Rect WatchedPart { get; set; } = new(0, 0, 1, 1);

    /// <summary>Returns the part of the image that a box in world space covers, as fractions from the lower left; empty if out of view.</summary>
    public Rect FindPart(in Bounds box)
    {
        Span<Vector3> corners = stackalloc Vector3[8];
        var (view, projection) = (ViewMatrix, ProjectionMatrix);
        for (int i = 0; i < 8; i++)
            corners[i] = Vector3.Transform(new Vector3((i & 1) == 0 ? box.Min.X : box.Max.X, (i & 2) == 0 ? box.Min.Y : box.Max.Y, (i & 4) == 0 ? box.Min.Z : box.Max.Z), view);

        // Projects the edges of the box, clipped at the near plane.
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (int i = 0; i < 8; i++)
        {
            for (int side = 1; side < 8; side *= 2)
            {
                // The camera looks along -z.
                Vector3 here = corners[i], there = corners[i ^ side];
                if (-here.Z < Near && -there.Z < Near) continue;
                if (-here.Z < Near) here = Vector3.Lerp(here, there, (Near + here.Z) / (here.Z - there.Z));
                var clip = Vector4.Transform(here, projection);
                var at = ((new Vector2(clip.X, clip.Y) / clip.W) + Vector2.One) / 2;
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

    // ---- Output ----------------------------------------------------------------------------------------------

    /// <summary>The drawing order of cameras, lowest first.</summary>
    [Exposed, Stored] public float Depth { get; set; }

    [Exposed, Stored] public CameraClear Clear { get; set; } = CameraClear.Sky;

    [Exposed, Stored] public Color Background { get; set; } = new(0.19f, 0.3f, 0.47f);

    /// <summary>The camera's own sky; null for that of the scene.</summary>
    [Stored] public Material? Sky { get; set; }

    /// <summary>The part of the target to draw in, as fractions of its size.</summary>
    [Exposed, Stored] public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>The texture to render to; null for the window.</summary>
    [Exposed, Stored] public RenderTexture? TargetTexture { get; set; }

    /// <summary>Whether the texture to render to was destroyed. The camera then renders nothing, rather than cover the window.</summary>
    internal bool HasLostTarget => !TargetTexture && !ReferenceEquals(TargetTexture, null);

    /// <summary>The part of the target to draw in, in whole pixels.</summary>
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

    /// <summary>The aspect ratio, width divided by height: that of <see cref="PixelRect"/>, unless another value is set.</summary>
    [Exposed]
    public float Aspect
    {
        get => ownAspect ?? (PixelRect is { Width: > 0, Height: > 0 } pixels ? pixels.Width / pixels.Height : 1);
        set => ownAspect = value;
    }

    // ---- Matrices --------------------------------------------------------------------------------------------

    /// <summary>Transforms from world to camera space, where the camera looks along -z. Derived from the transform, unless a matrix is set.</summary>
    public Matrix4x4 ViewMatrix
    {
        get => ownView ?? Projection.View(Transform.Position, Transform.Rotation);
        set => ownView = value;
    }

    /// <summary>Transforms from camera to clip space. Derived from the camera's other settings, unless a matrix is set.</summary>
    public Matrix4x4 ProjectionMatrix
    {
        get => ownProjection ?? CreateProjection();
        set => ownProjection = value;
    }

    /// <summary>
    /// The subpixel offset of the image for temporal anti-aliasing, in clip space, where the image is 2 wide and 2 high. Conversions to
    /// screen positions ignore it.
    /// </summary>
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

    /// <summary>Makes the view matrix follow the transform again.</summary>
    public void ResetView() => ownView = null;

    public void ResetProjection() => ownProjection = null;

    // ---- Conversions between world and screen ----------------------------------------------------------------

    /// <summary>Returns a point's position in pixels of the target, from its lower left corner; z is its distance along the view direction.</summary>
    [Exposed]
    public Vector3 WorldToScreenPoint(Vector3 world)
    {
        var point = WorldToViewportPoint(world);
        var pixels = PixelRect;
        return new Vector3(pixels.X + (point.X * pixels.Width), pixels.Y + (point.Y * pixels.Height), point.Z);
    }

    /// <summary>Returns a point's position in the image, 0 to 1 from the lower left; z is its distance, negative behind the camera.</summary>
    [Exposed]
    public Vector3 WorldToViewportPoint(Vector3 world)
    {
        var seen = Vector3.Transform(world, ViewMatrix);
        var clip = Vector4.Transform(seen, ProjectionMatrix);
        return new Vector3(((clip.X / clip.W) + 1) / 2, ((clip.Y / clip.W) + 1) / 2, -seen.Z);
    }

    /// <summary>Returns the world position at a pixel (x, y) and a distance along the view direction (z).</summary>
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

    /// <summary>Returns the ray from the near plane through a pixel.</summary>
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

    /// <summary>The progress of the shader warm-up, 0 to 1. It is 1 if none is running or the camera can't draw, as when it is disabled.</summary>
    [Exposed]
    public float Warmth => isWarmingUp && IsActiveAndEnabled && GraphicsDevice.IsReady && GraphicsDevice.ScreenWidth > 0 ? warmth : 1;

    /// <summary>
    /// Prepares the graphics device for everything in view, a few shaders per frame, to avoid stutter later (shader warm-up). The image is
    /// incomplete until that is done: cover it with a loading screen.
    /// </summary>
    /// <param name="isThorough">Whether to include shader variants that may be needed later: for the first start with a graphics driver.</param>
    [Exposed]
    public void WarmUp(bool isThorough = false)
    {
        ShaderWarmUp.Reset(isThorough);
        isWarmingUp = true;
        showsAll = false;
        warmth = 0;
    }

    /// <summary>Whether the camera makes only one draw call with each shader program, for the warm-up.</summary>
    internal bool DrawsOncePerProgram => Warmth < 1 && !showsAll;

    internal void FollowWarmUp()
    {
        if (!isWarmingUp) return;
        // The last frame is drawn completely: with other textures, the same program may still be new to the driver.
        isWarmingUp = !showsAll;
        showsAll = ShaderWarmUp.IsComplete;
        // Other objects may come into view, so only a frame without new programs is the last.
        warmth = MathF.Min(ShaderWarmUp.Progress, 0.99f);
    }

    /// <summary>Renders the camera immediately, whether it is enabled or not.</summary>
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
