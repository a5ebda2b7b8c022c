namespace Engine.Platform;

/// <summary>A size that a display can show, in pixels, and how many pictures a second.</summary>
public readonly record struct Resolution(int Width, int Height, float RefreshRate);
