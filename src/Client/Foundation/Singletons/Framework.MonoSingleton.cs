namespace Framework;

/// <summary>A component of which there is one for the whole run, whatever scene is shown.</summary>
public abstract class MonoSingleton<T> : Behaviour where T : MonoSingleton<T>
{
    private static T? m_Instance;

    public static T instance
    {
        get
        {
            CheckInstance();
            return m_Instance!;
        }
    }

    /// <summary>Asks without making one.</summary>
    public static bool hasInstance => m_Instance;

    /// <summary>Finds the instance in the scenes, or makes it.</summary>
    public static void CheckInstance()
    {
        if (!m_Instance) m_Instance = Scenes.FindComponent<T>();
        if (m_Instance) return;
        var home = new GameObject(typeof(T).Name);
        GameObject.KeepAcrossScenes(home);
        m_Instance = home.AddComponent<T>();
    }

    protected override void OnAdded()
    {
        if (!m_Instance)
        {
            m_Instance = (T)this;
            if (Transform.Parent is null) GameObject.KeepAcrossScenes(GameObject);
        }
        else if (m_Instance != this)
        {
            Log.Error($"Instance of {GameObject.Name} already exist, this destroyed!");
            Destroy(this);
        }
    }
}
