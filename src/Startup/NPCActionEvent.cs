using Engine.Animation;
using KX.Utility;

namespace KX.Game;

/// <summary>Calls EnterState and ExitState of a creature's EntityMonster when an idle or special animation begins and ends.</summary>
public sealed class NPCActionEvent : StateBehaviour
{
    private const string Owner = "KX.Entites.EntityMonster";
    private const string IdleState = "idle_p";

    /// <summary>The probability of the idle animation. Only passed on to EnterState.</summary>
    public float idlePro;

    protected override void OnEnter(Animator animator, in StateInfo state) => Call(animator, "EnterState", NameOf(state), idlePro, state.Length);

    protected override void OnExit(Animator animator, in StateInfo state) => Call(animator, "ExitState", NameOf(state));

    private static string NameOf(in StateInfo state) => state.Name == IdleState ? "Idle" : "SpecialAct";

    private static void Call(Animator animator, string method, params object[] arguments)
    {
        for (var at = animator.Transform; at is not null; at = at.Parent)
            foreach (var component in at.GameObject.Components)
                if (component.GetType().FullName == Owner)
                {
                    HotFix.InvokeComponent(component, method, arguments);
                    return;
                }
    }
}
