namespace Framework;

/// <summary>A singleton component, created on first access. Survives scene changes, unless it has a parent. A second one is destroyed.</summary>
public abstract class MonoSingleton<T> : Behaviour where T : MonoSingleton<T>
{
    private static T? current;

    public static T instance
    {
        get
        {
            CheckInstance();
            return current!;
        }
    }

    /// <summary>Whether there is an instance. Does not create one.</summary>
    public static bool hasInstance => current;

    /// <summary>Makes sure that there is an instance: finds it in the scenes, or creates it.</summary>
    public static void CheckInstance()
    {
        if (!current) current = Scenes.FindComponent<T>();
        if (current) return;
        var home = new GameObject(typeof(T).Name);
        GameObject.KeepAcrossScenes(home);
        current = home.AddComponent<T>();
    }

    protected override void OnAdded()
    {
        if (!current)
        {
            current = (T)this;
            if (Transform.Parent is null) GameObject.KeepAcrossScenes(GameObject);
        }
        else if (current != this)
        {
            Log.Error($"Instance of {GameObject.Name} already exist, this destroyed!");
            Destroy(this);
        }
    }
}
