namespace Engine.Objects;

/// <summary>Isolates errors: an exception in the code of one object is logged with its name, and the others continue.</summary>
public static class ErrorIsolation
{
    public static void Run<T>(T target, Action<T> action) where T : EngineObject
    {
        try
        {
            action(target);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, target);
        }
    }
}
