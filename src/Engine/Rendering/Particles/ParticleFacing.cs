namespace Engine.Rendering.Particles;

/// <summary>The orientation of particles. The values are stored.</summary>
public enum ParticleFacing
{
    /// <summary>Towards the camera (billboards).</summary>
    Camera = 0,

    /// <summary>Towards the camera, stretched along their velocity.</summary>
    Way = 1,

    /// <summary>Horizontal, such as marks on the ground.</summary>
    Ground = 2,

    /// <summary>Each rotating about an axis of its own, such as falling leaves.</summary>
    Tumbling = 3,
}
