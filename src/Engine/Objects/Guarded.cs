namespace Engine.Objects;

/// <summary>Runs one object's code so that its failure is logged with its name and stops nobody else.</summary>
public static class Guarded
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
