namespace Framework;

/// <summary>A component of which there is one for the whole run, whatever scene is shown.</summary>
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

    /// <summary>Asks without making one.</summary>
    public static bool hasInstance => current;

    /// <summary>Finds the instance in the scenes, or makes it.</summary>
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
