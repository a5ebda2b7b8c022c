namespace Engine.UI.Fonts;

/// <summary>The style of a character after applying the tags around it.</summary>
internal record struct TextStyle(float Size, FontStyle Style, Color32 Color);
