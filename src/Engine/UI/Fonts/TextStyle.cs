namespace Engine.UI.Fonts;

/// <summary>What the tags around a character make of it.</summary>
internal record struct TextStyle(float Size, FontStyle Style, Color32 Color);
