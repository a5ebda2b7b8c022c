namespace Framework;

/// <summary>Marks an object as a tile of the scene. The client doesn't read the mark.</summary>
public sealed class SceneTileData : Behaviour;
