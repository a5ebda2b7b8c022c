namespace Engine.Physics;

/// <summary>A component that hears of triggers: what comes into one of its object, and what triggers that object comes into.</summary>
public abstract class TriggerListener : Behaviour
{
    protected internal virtual void OnTriggerEnter(Collider other) { }

    /// <summary>Every fixed step from the one after entering on.</summary>
    protected internal virtual void OnTriggerStay(Collider other) { }

    /// <summary>The two parted. Not told when one of them was switched off or destroyed.</summary>
    protected internal virtual void OnTriggerExit(Collider other) { }

    protected internal override void OnEnable() => TriggerSensors.Add(this);

    protected internal override void OnDisable() => TriggerSensors.Remove(this);
}
