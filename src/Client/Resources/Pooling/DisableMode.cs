namespace Framework;

/// <summary>How pooled objects are hidden.</summary>
[Exposed]
public enum DisableMode
{
    /// <summary>Pooled objects are deactivated.</summary>
    Disable = 0,

    /// <summary>Pooled objects stay active, at a position far away.</summary>
    Position = 1,

    /// <summary>Pooled objects stay active, with a scale of 0.</summary>
    Scale = 2,
}
