namespace Framework;

/// <summary>Marks an object as a tile of the scene.</summary>
public sealed class SceneTileData : Behaviour;
