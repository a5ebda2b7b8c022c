namespace Engine.UI;

/// <summary>How the interface shader reads what an element shows. The numbers are known to it.</summary>
internal enum DrawKind : byte
{
    /// <summary>A picture with colours.</summary>
    Picture = 0,

    /// <summary>How much of each pixel is covered, from the glyph texture.</summary>
    Glyph = 1,

    /// <summary>A box with round corners, worked out without a texture.</summary>
    Box = 2,
}
