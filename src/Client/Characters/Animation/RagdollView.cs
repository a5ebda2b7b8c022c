using System.Collections;
using Addons.Ragdoll;
using KX.Core;

namespace KX.Game;

/// <summary>Plays a defeat as a ragdoll, which falls in the direction in which it was pushed.</summary>
public class RagdollView : View
{
    /// <summary>Whether ragdolls are enabled. Null until the first character reads the client's settings. Scripts can change it later.</summary>
    private static bool? enableRagdoll;

    private readonly List<(PropHolder Holder, Prop? Prop)> propList = [];
    private RagdollRig? ragdollRig;
    private Routine? death;

    static RagdollView() => Facade.Over += static () => enableRagdoll = null;

    public override string[] messages => ["disableRagdoll"];

    public override void OnMessage(IMessage message) => SetRagdollActive(message.body is not true);

    /// <summary>Initializes the ragdoll of the model, and records the props in the character's hands.</summary>
    public void InitRagdollView()
    {
        enableRagdoll ??= GameSettings.OfClient?.Get("disableRagdoll", false) != true;
        if (ragdollRig) return;
        var holders = new List<PropHolder>();
        GetComponentsInChildren(holders);
        propList.AddRange(holders.Select(static holder => (holder, holder.CurrentProp)));
        ragdollRig = GetComponentInChildren<RagdollRig>(includeInactive: true);
        if (!ragdollRig) return;
        ragdollRig.GameObject.SetActive(true);
        ragdollRig.Initialize();
    }

    /// <summary>Lets the character fall as a ragdoll and drop its props, if ragdolls are enabled.</summary>
    /// <param name="force">The velocity of the push in m/s, shared evenly among the hit bones.</param>
    /// <param name="bones">The names of the bones that were hit.</param>
    public void PlayRagdollDead(Vector3 force, string[] bones)
    {
        if (enableRagdoll == true && GameObject.ActiveInHierarchy) death = StartRoutine(Die(force, bones));
    }

    /// <summary>Enables or disables ragdolls for all characters. In both cases, ends the ragdoll of this character.</summary>
    public void SetRagdollActive(bool active)
    {
        enableRagdoll = active;
        ResetRagdoll();
    }

    public void DestroyRagdollView() => ResetRagdoll();

    public void ResetRagdoll()
    {
        death?.Stop();
        if (!ragdollRig) return;
        foreach (var (holder, prop) in propList)
            if (holder && prop) holder.Reset(prop);
        ragdollRig.Revive();
    }

    /// <summary>Destroys the dropped props as well, since they are no longer children of the character's object.</summary>
    protected override void OnDestroy()
    {
        foreach (var (_, prop) in propList) Destroy(prop.OrNull()?.GameObject);
        base.OnDestroy();
    }

    private IEnumerator Die(Vector3 force, string[] bones)
    {
        if (ragdollRig) (ragdollRig.Mode, ragdollRig.State) = (RagdollMode.Active, RagdollState.Frozen);
        yield return null;
        if (ragdollRig)
        {
            foreach (var muscle in ragdollRig.Muscles)
                if (bones.Contains(muscle.Bone.GameObject.Name)) muscle.Body.AddVelocity(force / bones.Length);
        }

        yield return new WaitSeconds(0.1f);
        foreach (var (holder, _) in propList)
            if (holder) holder.CurrentProp = null;
    }
}
