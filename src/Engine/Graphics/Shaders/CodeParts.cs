namespace Engine.Graphics;

/// <summary>Optional parts of a shader. Objects that don't need them are drawn with a shorter program.</summary>
[Flags]
internal enum CodeParts : byte
{
    None = 0,

    /// <summary>The lighting by lights near the object, besides the sun.</summary>
    Lamps = 1,

    /// <summary>The opening in objects that hide the target of the camera ("OPENS_VIEW").</summary>
    Opening = 2,
}
