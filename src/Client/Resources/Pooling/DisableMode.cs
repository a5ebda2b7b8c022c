namespace Framework;

/// <summary>How pooled objects are hidden.</summary>
[Exposed]
public enum DisableMode
{
    /// <summary>They are deactivated.</summary>
    Disable = 0,

    /// <summary>They stay active, at a position far away.</summary>
    Position = 1,

    /// <summary>They stay active, with a scale of 0.</summary>
    Scale = 2,
}
