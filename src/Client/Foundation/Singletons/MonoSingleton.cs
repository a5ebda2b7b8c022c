/// <summary>A component of which there is one for the scene, made when it is first asked for and gone with the scene.</summary>
/// <remarks>See <see cref="Framework.MonoSingleton{T}"/> for one that lasts.</remarks>
public class MonoSingleton<T> : Behaviour where T : MonoSingleton<T>
{
    private static T? m_Instance;

    public static T instance
    {
        get
        {
            if (!m_Instance) m_Instance = Scenes.FindComponent<T>();
            if (!m_Instance)
            {
                m_Instance = new GameObject($"Singleton of {typeof(T).FullName}").AddComponent<T>();
                m_Instance.Init();
            }

            return m_Instance!;
        }
    }

    /// <summary>Runs once on an instance that was made because somebody asked; not on one that the scene brought.</summary>
    public virtual void Init()
    {
    }

    protected override void OnAdded()
    {
        if (!m_Instance) m_Instance = (T)this;
    }

    protected override void OnAppQuit() => m_Instance = null;
}
