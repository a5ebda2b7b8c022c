/// <summary>A singleton component of the current scene, created on first access and destroyed with the scene.</summary>
/// <remarks>See <see cref="Framework.MonoSingleton{T}"/> for one that survives scene changes.</remarks>
public class MonoSingleton<T> : Behaviour where T : MonoSingleton<T>
{
    private static T? current;

    public static T instance
    {
        get
        {
            if (!current) current = Scenes.FindComponent<T>();
            if (!current)
            {
                current = new GameObject($"Singleton of {typeof(T).FullName}").AddComponent<T>();
                current.Init();
            }

            return current!;
        }
    }

    /// <summary>Called once on an instance that was created on first access; not on one that is part of the scene.</summary>
    public virtual void Init()
    {
    }

    protected override void OnAdded()
    {
        if (!current) current = (T)this;
    }

    protected override void OnAppQuit() => current = null;
}
