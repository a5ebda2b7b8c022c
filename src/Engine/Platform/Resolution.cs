namespace Engine.Platform;

/// <summary>A display mode: size in pixels, refresh rate in hertz.</summary>
public readonly record struct Resolution(int Width, int Height, float RefreshRate);
