namespace Engine.Rendering;

/// <summary>What a camera looks for in the scene.</summary>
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

    /// <summary>The part of the picture that somebody looks at, from 0 to 1.</summary>
    public Rect Part { get; set; }

    public LayerMask Layers { get; set; }

    public bool IsOrthographic { get; set; }

    /// <summary>Shadows farther away are left out.</summary>
    public float ShadowDistance { get; set; }

    /// <summary>How far the shadows of the land are seen, which go on behind the others.</summary>
    public float LandShadowDistance { get; set; }

    /// <summary>What is nearer hides nothing: the picture may be cut open there.</summary>
    public float HidingBegin { get; set; }

    /// <summary>What the eye follows: whatever stands before that may open.</summary>
    public Vector3? Followed { get; set; }

    /// <summary>Where that itself lies: it doesn't open.</summary>
    public LayerMask FollowedLayers { get; set; }

    /// <summary>The most lights that are found.</summary>
    public int MostLights { get; set; } = 32;
}
