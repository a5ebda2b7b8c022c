using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Draws the world once more, as a floor or still water mirrors it, while its surface is seen.</summary>
/// <remarks>That is dear: for halls, not for the open country, and not on low levels of quality. Stands on the surface, whose shader reads "_ReflectTexture".</remarks>
public class PlanarReflection : Behaviour
{
    private const int Size = 1024;

    /// <summary>Just above the surface, or that would hide what it mirrors.</summary>
    private const float Lift = 0.001f;

    private static readonly Vector2 bending = new(0.06f);

    private static readonly PropertyId reflectionId = "_ReflectTexture";
    private static readonly PropertyId inputId = "Input";
    private static readonly PropertyId resultId = "Result";

    /// <summary>The one that the tag names, until another is set.</summary>
    public Camera? mainCamera;

    /// <summary>What it leaves out, and its sky. Without one, it is like the main camera.</summary>
    public Camera? reflectCamera;

    /// <summary>Its place and its y are those of the mirror; without one, the object's own.</summary>
    public Transform? plane;

    /// <summary>Makes the smaller copies of the picture, which rough floors show.</summary>
    public ComputeProgram? compute;
    public bool useCs;

    private Renderer? surface;
    private RenderTexture? reflectRT;

    protected override void OnAdded() => surface = GetComponent<Renderer>();

    protected override void OnLateFrame()
    {
        if (!Quality.Current.HasMirrors)
        {
            Unset();
            return;
        }

        if ((mainCamera.OrNull() ?? Camera.Main.OrNull()) is not { } eye || (surface && !eye.Shows(surface!))) return;
        if (!reflectRT) reflectRT = new RenderTexture(new RenderTextureDescription(Size, Size, TextureFormat.Rgba16F, 24) { Mips = true, RandomWrite = true }) { Name = "Reflection RT", Filter = TextureFilter.Trilinear };
        if (!reflectCamera) reflectCamera = CreateCamera(eye);

        var mirror = plane.OrNull() ?? Transform;
        new Mirror(mirror.Position + (mirror.Up * Lift), mirror.Up).Show(eye, reflectCamera!);
        if (surface) reflectCamera!.WatchedPart = Around(eye.FindPart(surface!.Bounds));
        reflectCamera!.TargetTexture = reflectRT;
        reflectCamera.Render();
        if (useCs && compute)
        {
            compute!.SetTexture(inputId, reflectRT);
            compute.SetTexture(resultId, reflectRT);
            compute.Dispatch(0, Size / 16, Size / 16, 1);
        }

        ShaderGlobals.SetTexture(reflectionId, reflectRT);
    }

    protected override void OnDisable() => Unset();

    protected override void Release()
    {
        base.Release();
        Unset();
        if (reflectCamera) reflectCamera!.TargetTexture = null;
        DestroyNow(reflectRT);
    }

    /// <summary>Has the floor mirror nothing, rather than what was there when the reflection was last drawn.</summary>
    private void Unset()
    {
        if (reflectRT && ShaderGlobals.GetTexture(reflectionId) == reflectRT) ShaderGlobals.SetTexture(reflectionId, null);
    }

    /// <summary>Ripples and rough floors also show what is a little beside their place.</summary>
    private static Rect Around(Rect part) => Rect.FromMinMax(Vector2.Max(part.Min - bending, Vector2.Zero), Vector2.Min(part.Max + bending, Vector2.One));

    private Camera CreateCamera(Camera eye)
    {
        var camera = new GameObject("Reflection").AddComponent<Camera>();
        camera.Transform.SetParent(Transform, keepWorldPlacement: false);
        camera.Enabled = false;
        (camera.Clear, camera.Background, camera.Far, camera.CullingMask) = (eye.Clear, eye.Background, eye.Far, eye.CullingMask);
        // Shadows would have to be drawn for its place, too.
        var own = camera.GameObject.AddComponent<CameraPostProcess>();
        (own.needDepth, own.disableShadowMap) = (false, true);
        return camera;
    }
}
