namespace Engine.Objects;

/// <summary>An asset that holds settings or tables, stored in a file of its own outside any scene.</summary>
public abstract class DataAsset : EngineObject;
