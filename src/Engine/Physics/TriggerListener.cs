namespace Engine.Physics;

/// <summary>Base class of components that handle triggers. They are notified when a collider enters a trigger of their object, and when their
/// object enters a trigger.</summary>
public abstract class TriggerListener : Behaviour
{
    protected internal virtual void OnTriggerEnter(Collider other) { }

    /// <summary>Called in each fixed step after <see cref="OnTriggerEnter"/>, as long as the overlap with the other collider lasts.</summary>
    protected internal virtual void OnTriggerStay(Collider other) { }

    /// <summary>Called when the overlap with another collider ends. Not called when the other collider is disabled or destroyed.</summary>
    protected internal virtual void OnTriggerExit(Collider other) { }

    protected internal override void OnEnable() => TriggerSensors.Add(this);

    protected internal override void OnDisable() => TriggerSensors.Remove(this);
}
