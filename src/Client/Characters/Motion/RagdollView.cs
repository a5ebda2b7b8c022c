using System.Collections;
using Addons.Ragdoll;
using KX.Core;

namespace KX.Game;

/// <summary>Lets a figure collapse the way it was pushed.</summary>
public class RagdollView : View
{
    /// <summary>Whether figures may collapse. Null until the first one asks how the client is configured.</summary>
    private static bool? enableRagdoll;

    private readonly List<(PropHolder Holder, Prop? Prop)> propList = [];
    private RagdollRig? ragdollRig;
    private Routine? death;

    static RagdollView() => Facade.Over += static () => enableRagdoll = null;

    public override string[] messages => ["disableRagdoll"];

    public override void OnMessage(IMessage message) => SetRagdollActive(message.body is not true);

    /// <summary>Takes up the body's rig, and what its hands hold.</summary>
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

    /// <param name="force">How fast it is pushed, and where to.</param>
    /// <param name="bones">What was hit.</param>
    public void PlayRagdollDead(Vector3 force, string[] bones)
    {
        if (enableRagdoll == true && GameObject.ActiveInHierarchy) death = StartRoutine(Die(force, bones));
    }

    /// <summary>For all figures.</summary>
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

    /// <summary>What its hands have let go lies somewhere in the world, and goes with it.</summary>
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
