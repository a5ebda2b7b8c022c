namespace Engine.Rendering.Particles;

/// <summary>Which way particles turn their flat side. The numbers are stored.</summary>
public enum ParticleFacing
{
    /// <summary>To whoever looks.</summary>
    Camera = 0,

    /// <summary>To whoever looks, drawn out along the way they fly.</summary>
    Way = 1,

    /// <summary>Up, like what lies on the ground.</summary>
    Ground = 2,

    /// <summary>Anywhere: they tumble, like leaves.</summary>
    Tumbling = 3,
}
