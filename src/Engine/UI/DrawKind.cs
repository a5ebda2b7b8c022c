namespace Engine.UI;

/// <summary>The type of an element for the interface shader, which uses the same values.</summary>
internal enum DrawKind : byte
{
    /// <summary>A texture or, without one, a plain colour.</summary>
    Picture = 0,

    /// <summary>A glyph: the atlas contains the coverage of each pixel.</summary>
    Glyph = 1,

    /// <summary>A rounded rectangle, computed without a texture.</summary>
    Box = 2,
}
