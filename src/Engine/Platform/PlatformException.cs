namespace Engine.Platform;

/// <summary>Thrown when the game can't run, for example on a machine that lacks something. The message is meant for the player.</summary>
public sealed class PlatformException(string message) : Exception(message);
