namespace Engine.Platform;

/// <summary>Something is missing that the game can't run without. The message is meant for the player.</summary>
public sealed class PlatformException(string message) : Exception(message);
