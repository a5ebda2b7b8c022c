namespace Engine.Physics;

/// <summary>A component with handlers for triggers: for colliders that enter a trigger of its object, and triggers that its object enters.</summary>
public abstract class TriggerListener : Behaviour
{
    protected internal virtual void OnTriggerEnter(Collider other) { }

    /// <summary>Called in each fixed step after <see cref="OnTriggerEnter"/>, as long as the overlap with the other collider lasts.</summary>
    protected internal virtual void OnTriggerStay(Collider other) { }

    /// <summary>Called when the overlap with another collider has ended, but not when that was disabled or destroyed.</summary>
    protected internal virtual void OnTriggerExit(Collider other) { }

    protected internal override void OnEnable() => TriggerSensors.Add(this);

    protected internal override void OnDisable() => TriggerSensors.Remove(this);
}
