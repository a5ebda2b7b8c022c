using KX;
using KX.Core;
using KX.Manager;

namespace Framework;

/// <summary>Calls script functions when an object enters or leaves the area.</summary>
public sealed class SceneAreaActionLua : SceneAreaActionBase
{
    /// <summary>The full name of the function to call when an object enters, such as "kx.areas.onEnter". Empty for none.</summary>
    public string onEnter = "";

    /// <summary>The second argument of <see cref="onEnter"/>, after the transform of the object that enters.</summary>
    public string onEnterArgs = "";

    /// <summary>The full name of the function to call when an object leaves. Empty for none.</summary>
    public string onLeave = "";

    /// <summary>The second argument of <see cref="onLeave"/>, after the transform of the object that leaves.</summary>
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
