namespace Framework;

/// <summary>How objects are put out of sight while they wait.</summary>
[Exposed]
public enum DisableMode
{
    /// <summary>They are switched off.</summary>
    Disable = 0,

    /// <summary>They stay awake, far away.</summary>
    Position = 1,

    /// <summary>They stay awake, without any size.</summary>
    Scale = 2,
}
