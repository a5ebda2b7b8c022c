namespace Engine.Graphics;

/// <summary>Thrown when a shader can't be parsed. The message contains file and line.</summary>
public sealed class ShaderException(string message) : Exception(message);
