using Engine.Animation;

namespace KX.Game;

/// <summary>Calls functions of an entity when a state of its animator begins and ends.</summary>
public sealed class AnimStateEvent : StateBehaviour
{
    /// <summary>The method of <see cref="AnimatorEventView"/> to call when the state begins; empty for none.</summary>
    public string enterFunc = "";

    /// <summary>The method of <see cref="AnimatorEventView"/> to call when the state ends; empty for none.</summary>
    public string exitFunc = "";

    /// <summary>The function of the entity's Lua table to call after <see cref="enterFunc"/>; empty for none.</summary>
    public string enterLuaFunc = "";

    /// <summary>The function of the entity's Lua table to call after <see cref="exitFunc"/>; empty for none.</summary>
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

/// <summary>Marks the animator state that ends a skill animation. The client doesn't read the mark.</summary>
public sealed class SkillAnimEndEvent : StateBehaviour;
