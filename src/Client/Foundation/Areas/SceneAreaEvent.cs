using System.Reflection;

namespace Framework;

/// <summary>A list of component methods, configured in a scene, to call when an object enters or leaves an area.</summary>
[Record]
public sealed class SceneAreaEvent
{
    public List<SceneAreaListener> listeners = [];

    public void Invoke(Transform t, string args)
    {
        foreach (var listener in listeners)
            if (listener.target) ErrorIsolation.Run(listener.target, _ => listener.Call(t, args));
    }
}

/// <summary>
/// A component's public method, called with the object that enters or leaves an area, and with the argument text of the
/// <see cref="SceneAreaAction"/>.
/// </summary>
[Record]
public sealed class SceneAreaListener
{
    public Component? target;
    public string method = "";

    private Action<Transform, string>? call;

    internal void Call(Transform t, string args)
    {
        call ??= Bind();
        call(t, args);
    }

    private Action<Transform, string> Bind()
    {
        var found = target!.GetType().GetMethod(method, BindingFlags.Instance | BindingFlags.Public, [typeof(Transform), typeof(string)]);
        if (found is not null) return found.CreateDelegate<Action<Transform, string>>(target);
        Log.Error($"A scene area can't call {method}(Transform, string): {target} has no such public method.");
        return static (_, _) => { };
    }
}
