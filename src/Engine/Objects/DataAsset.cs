namespace Engine.Objects;

/// <summary>An asset with serialized members, such as settings or a table, stored in a file of its own outside any scene.</summary>
public abstract class DataAsset : EngineObject;
