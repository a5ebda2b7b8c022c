using Engine.Animation;

namespace KX.Game;

/// <summary>Calls functions of an entity when a state of its animator begins and ends.</summary>
public sealed class AnimStateEvent : StateBehaviour
{
    // The methods of AnimatorEventView to call; empty for none.
    public string enterFunc = "";
    public string exitFunc = "";

    // The functions of the entity's Lua table to call after those; empty for none.
    public string enterLuaFunc = "";
    public string exitLuaFunc = "";

    protected override void OnEnter(Animator animator, in StateInfo state) => CallFunctions(animator, enterFunc, enterLuaFunc);

    protected override void OnExit(Animator animator, in StateInfo state) => CallFunctions(animator, exitFunc, exitLuaFunc);

    private static void CallFunctions(Animator animator, string method, string function)
    {
        if (animator.GetComponent<AnimatorEventView>() is not { } view) return;
        if (method.Length > 0) AnimationEventCalls.Call(view, new ClipEvent(0, method));
        if (function.Length > 0) view.CallLua(function);
    }
}

/// <summary>A marker for the animator state that ends a skill animation. It does nothing itself.</summary>
public sealed class SkillAnimEndEvent : StateBehaviour;
