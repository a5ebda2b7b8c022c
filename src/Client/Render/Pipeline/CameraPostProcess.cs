using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Selects the post-processing profile of the camera on the same object, and whether its shaders get copies of depth and colours.</summary>
public class CameraPostProcess : Behaviour
{
    /// <summary>The profile, in place of that of the pipeline; null for no post-processing.</summary>
    public RVPipelineEffectProfile? profile;
    public bool needDepth = true;
    public bool needColorCopy;
    public bool disableShadowMap;

    public Camera? camera { get; private set; }

    protected override void OnEnable()
    {
        camera = GetComponent<Camera>();
        PostProcessManager.instance.Register(this);
    }

    protected override void OnDisable() => PostProcessManager.instance.Unregister(this);
}

/// <summary>An alias of <see cref="CameraPostProcess"/> in stored cameras.</summary>
public class CameraSetting : CameraPostProcess;

/// <summary>Has no effect. Stored scenes have it on cameras that used to render shadows.</summary>
public sealed class ShadowMappingCamera : Behaviour;

/// <summary>Finds the post-processing component of a camera.</summary>
public sealed class PostProcessManager
{
    private readonly Dictionary<Camera, CameraPostProcess> cameraMap = [];

    public static PostProcessManager instance { get; } = new();

    /// <summary>Registers the component of a camera, unless the camera has one already.</summary>
    public void Register(CameraPostProcess component)
    {
        if (component.camera) cameraMap.TryAdd(component.camera!, component);
    }

    public void Unregister(CameraPostProcess component)
    {
        if (GetCameraPostProcess(component.camera, out var known) && known == component) cameraMap.Remove(component.camera!);
    }

    public bool GetCameraPostProcess(Camera? camera, out CameraPostProcess? component)
    {
        component = null;
        return camera && cameraMap.TryGetValue(camera!, out component);
    }
}
