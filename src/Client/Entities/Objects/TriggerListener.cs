using Engine.Physics;
using KX.Core;
using KX.Utility;

namespace KX.Game;

/// <summary>Raises events when its object enters and leaves the triggers of entities.</summary>
public class TriggerListener : View
{
    private readonly HashSet<TriggerView> activeTriggerList = [];

    public delegate void ActionTriggerFunc(long entityId, int triggerType);

    public ActionTriggerFunc? actionTriggerEnter { get; set; }

    public ActionTriggerFunc? actionTriggerExit { get; set; }

    public override string[] messages => ["TRIGGER_DISABLED"];

    protected override void OnAdded()
    {
        base.OnAdded();
        var colliderListener = GameObject.GetOrAddComponent<ColliderListener>();
        colliderListener.actionTriggerEnter += Enter;
        colliderListener.actionTriggerExit += Leave;
    }

    /// <summary>
    /// Raises the exit event for a trigger that scripts disable, if the object is in it. Scripts have to send this message, since physics doesn't
    /// report the exit.
    /// </summary>
    public override void OnMessage(IMessage message)
    {
        if (message.body is TriggerView trigger && activeTriggerList.Remove(trigger)) Raise(actionTriggerExit, trigger);
    }

    private void Enter(Collider other)
    {
        if (actionTriggerEnter is null || other.GetComponent<TriggerView>() is not { } trigger) return;
        activeTriggerList.Add(trigger);
        Raise(actionTriggerEnter, trigger);
    }

    private void Leave(Collider other)
    {
        if (other.GetComponent<TriggerView>() is not { } trigger) return;
        Raise(actionTriggerExit, trigger);
        activeTriggerList.Remove(trigger);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        foreach (var trigger in activeTriggerList)
            if (trigger) Raise(actionTriggerExit, trigger);
        activeTriggerList.Clear();
    }

    private static void Raise(ActionTriggerFunc? listener, TriggerView trigger) => listener?.Invoke(trigger.entityId, trigger.triggerType);
}
