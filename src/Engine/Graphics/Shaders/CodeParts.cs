namespace Engine.Graphics;

/// <summary>Code that only some of what a shader draws needs. The rest gets by with a shorter program.</summary>
[Flags]
internal enum CodeParts : byte
{
    None = 0,

    /// <summary>For the lamps near an object.</summary>
    Lamps = 1,

    /// <summary>For what stands before the thing that a camera follows, and may open there ("OPENS_VIEW").</summary>
    Opening = 2,
}
