namespace Engine.Rendering;

/// <summary>The input for culling: the view, the layers and the distances of a camera.</summary>
public struct CullingParameters
{
    public CullingParameters(Camera camera)
    {
        Camera = camera;
        View = camera.ViewMatrix;
        Projection = camera.ProjectionMatrix;
        Layers = camera.CullingMask;
        Part = camera.WatchedPart;
        IsOrthographic = camera.IsOrthographic;
        HidingBegin = camera.Near;
        ShadowDistance = MathF.Min(60, camera.Far);
    }

    public Camera Camera { get; }

    public Matrix4x4 View { get; set; }

    public Matrix4x4 Projection { get; set; }

    /// <summary>The part of the image that is needed, as fractions from the lower left. Objects outside it are culled.</summary>
    public Rect Part { get; set; }

    public LayerMask Layers { get; set; }

    public bool IsOrthographic { get; set; }

    /// <summary>The distance up to which all shadows are drawn. Beyond it, see <see cref="DistantShadowDistance"/>.</summary>
    public float ShadowDistance { get; set; }

    /// <summary>The distance up to which the last cascade draws the shadows of large static objects; 0 for none.</summary>
    public float DistantShadowDistance { get; set; }

    /// <summary>The minimum distance of occluders. Nearer objects may be cut open to reveal the camera's target.</summary>
    public float HidingBegin { get; set; }

    /// <summary>The world position of the camera's target; null for none. Shaders can cut an opening in objects that hide it.</summary>
    public Vector3? Followed { get; set; }

    /// <summary>The layers of the camera's target. Their objects are never cut open.</summary>
    public LayerMask FollowedLayers { get; set; }

    /// <summary>Maximum number of visible lights, including the sun.</summary>
    public int MaxLights { get; set; } = 32;
}
