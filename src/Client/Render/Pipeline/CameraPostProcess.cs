using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Chooses what is done to the picture of the camera on the same object, and what is copied for its shaders.</summary>
public class CameraPostProcess : Behaviour
{
    /// <summary>None leaves the picture as it is.</summary>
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

/// <summary>The name under which stored cameras may call the same component.</summary>
public class CameraSetting : CameraPostProcess;

/// <summary>Stored scenes have it on the cameras that once drew their shadows. The pipeline needs none.</summary>
public sealed class ShadowMappingCamera : Behaviour;

/// <summary>Knows which component speaks for which camera.</summary>
public sealed class PostProcessManager
{
    private readonly Dictionary<Camera, CameraPostProcess> cameraMap = [];

    public static PostProcessManager instance { get; } = new();

    /// <summary>The first component of a camera counts.</summary>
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
