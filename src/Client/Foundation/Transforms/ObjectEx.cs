namespace KX.Utility;

/// <summary>Destroys engine objects.</summary>
public static class ObjectEx
{
    /// <summary>Destroys an object at the end of the frame. Does nothing for null.</summary>
    public static void Destroy(EngineObject? obj) => EngineObject.Destroy(obj);
}
