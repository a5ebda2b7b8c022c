using KX;
using KX.Core;
using KX.Manager;

namespace Framework;

/// <summary>Calls script functions when an object enters or leaves the area.</summary>
public sealed class SceneAreaActionLua : SceneAreaActionBase
{
    /// <summary>The name of the function, with the tables that contain it: "kx.areas.onEnter".</summary>
    public string onEnter = "";
    public string onEnterArgs = "";
    public string onLeave = "";
    public string onLeaveArgs = "";

    private Action<Transform, string>? entering;
    private Action<Transform, string>? leaving;

    public Action<Transform, string>? onEnterFunc => entering ??= Bind(onEnter);

    public Action<Transform, string>? onLeaveFunc => leaving ??= Bind(onLeave);

    public override void OnObjectEnter(Transform t) => onEnterFunc?.Invoke(t, onEnterArgs);

    public override void OnObjectLeave(Transform t) => onLeaveFunc?.Invoke(t, onLeaveArgs);

    private static Action<Transform, string>? Bind(string function) =>
        function.Length == 0 ? null : (t, args) => Facade.GetManager<LuaManager>().OrNull()?.CallFunction(function, t, args);
}
