using Engine.Animation;

namespace KX.Game;

/// <summary>Sits on a state of a figure's movement, and tells its owner when that begins and ends.</summary>
public sealed class AnimStateEvent : StateBehaviour
{
    // Methods that the AnimatorEventView lists for clips.
    public string enterFunc = "";
    public string exitFunc = "";

    // Functions of the owner's Lua table, called after those.
    public string enterLuaFunc = "";
    public string exitLuaFunc = "";

    protected override void OnEnter(Animator animator, in StateInfo state) => Tell(animator, enterFunc, enterLuaFunc);

    protected override void OnExit(Animator animator, in StateInfo state) => Tell(animator, exitFunc, exitLuaFunc);

    private static void Tell(Animator animator, string method, string function)
    {
        if (animator.GetComponent<AnimatorEventView>() is not { } view) return;
        if (method.Length > 0) AnimationEventCalls.Call(view, new ClipEvent(0, method));
        if (function.Length > 0) view.CallLua(function);
    }
}

/// <summary>Marks the end of a skill's movement.</summary>
public sealed class SkillAnimEndEvent : StateBehaviour;
