using Engine.Animation;

namespace KX.Game;

/// <summary>Calls functions of an entity when a state of its animator begins and ends.</summary>
public sealed class AnimStateEvent : StateBehaviour
{
    // Methods that AnimatorEventView offers to clips.
    public string enterFunc = "";
    public string exitFunc = "";

    // Functions of the entity's Lua table, called after those.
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

/// <summary>Marks the state that ends a skill animation.</summary>
public sealed class SkillAnimEndEvent : StateBehaviour;
