/// <summary>A component of which there is one for the scene, made when it is first asked for and gone with the scene.</summary>
/// <remarks>See <see cref="Framework.MonoSingleton{T}"/> for one that lasts.</remarks>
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

    /// <summary>Runs once on an instance that was made because somebody asked; not on one that the scene brought.</summary>
    public virtual void Init()
    {
    }

    protected override void OnAdded()
    {
        if (!current) current = (T)this;
    }

    protected override void OnAppQuit() => current = null;
}
