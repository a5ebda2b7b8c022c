namespace Engine.Graphics;

/// <summary>A shader's text can't be understood. The message names the place.</summary>
public sealed class ShaderException(string message) : Exception(message);
