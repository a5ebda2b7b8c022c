using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Planar reflection: renders the scene a second time, mirrored at a floor or still water, while that surface is visible.</summary>
/// <remarks>Expensive: for halls, not for open country or low quality levels. Belongs on the surface, whose shader reads "_ReflectTexture".</remarks>
public class PlanarReflection : Behaviour
{
    private const int Size = 1024;

    /// <summary>Height of the mirror plane above the surface, in metres. Without it the surface would hide the reflected objects.</summary>
    private const float Lift = 0.001f;

    private static readonly Vector2 margin = new(0.06f);

    private static readonly PropertyId reflectionId = "_ReflectTexture";
    private static readonly PropertyId inputId = "Input";
    private static readonly PropertyId resultId = "Result";

    /// <summary>The camera whose view is mirrored. By default the main camera.</summary>
    public Camera? mainCamera;

    /// <summary>Renders the reflection, with its own culling mask and sky. Without one, a camera like the main one is created.</summary>
    public Camera? reflectCamera;

    /// <summary>The position and y axis of the mirror plane. By default those of this object.</summary>
    public Transform? plane;

    /// <summary>Filters the reflection, for instance by blurring it, if <see cref="useCs"/> is set.</summary>
    public ComputeProgram? compute;
    public bool useCs;

    private Renderer? surface;
    private RenderTexture? reflectRT;

    protected override void OnAdded() => surface = GetComponent<Renderer>();

    protected override void OnLateFrame()
    {
        if (!Quality.Current.HasReflections)
        {
            Unset();
            return;
        }

        if ((mainCamera.OrNull() ?? Camera.Main.OrNull()) is not { } eye || (surface && !eye.Shows(surface!))) return;
        if (!reflectRT) reflectRT = new RenderTexture(new RenderTextureDescription(Size, Size, TextureFormat.Rgba16F, 24) { Mips = true, RandomWrite = true }) { Name = "Reflection RT", Filter = TextureFilter.Trilinear };
        if (!reflectCamera) reflectCamera = CreateCamera(eye);

        var mirror = plane.OrNull() ?? Transform;
        new Mirror(mirror.Position + (mirror.Up * Lift), mirror.Up).Show(eye, reflectCamera!);
        if (surface) reflectCamera!.WatchedPart = AddMargin(eye.FindPart(surface!.Bounds));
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

    /// <summary>Removes the reflection from the shader globals, so that the floor doesn't show an outdated one.</summary>
    private void Unset()
    {
        if (reflectRT && ShaderGlobals.GetTexture(reflectionId) == reflectRT) ShaderGlobals.SetTexture(reflectionId, null);
    }

    /// <summary>Enlarges the reflected part of the view (0 to 1), since ripples and rough floors also reflect what is beside it.</summary>
    private static Rect AddMargin(Rect part) => Rect.FromMinMax(Vector2.Max(part.Min - margin, Vector2.Zero), Vector2.Min(part.Max + margin, Vector2.One));

    private Camera CreateCamera(Camera eye)
    {
        var camera = new GameObject("Reflection").AddComponent<Camera>();
        camera.Transform.SetParent(Transform, keepWorldPlacement: false);
        camera.Enabled = false;
        (camera.Clear, camera.Background, camera.Far, camera.CullingMask) = (eye.Clear, eye.Background, eye.Far, eye.CullingMask);
        // Shadows would have to be rendered for its position, too.
        var own = camera.GameObject.AddComponent<CameraPostProcess>();
        (own.needDepth, own.disableShadowMap) = (false, true);
        return camera;
    }
}
