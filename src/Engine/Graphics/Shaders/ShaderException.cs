namespace Engine.Graphics;

/// <summary>Thrown when a shader can't be parsed. The message usually contains file and line.</summary>
public sealed class ShaderException(string message) : Exception(message);
