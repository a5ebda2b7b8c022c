namespace Engine.Objects;

/// <summary>Settings and tables that are stored as assets of their own, outside any scene.</summary>
public abstract class DataAsset : EngineObject;
