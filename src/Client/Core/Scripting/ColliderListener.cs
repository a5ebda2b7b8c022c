/*
 * Lets code handle an object's trigger events without its own listener subclass: it sets the
 * delegates, and the overrides invoke them with the other collider.
 */
using Engine.Physics;

namespace KX.Utility;

/// <summary>Forwards the trigger events of its object to callbacks.</summary>
public sealed class ColliderListener : TriggerListener
{
    /// <summary>
    /// While null, the event is ignored. Assigning with = drops callbacks that others added; +=
    /// keeps them.
    /// </summary>
    public Action<Collider>? actionTriggerEnter;
    public Action<Collider>? actionTriggerStay;
    public Action<Collider>? actionTriggerExit;

    protected override void OnTriggerEnter(Collider other) => actionTriggerEnter?.Invoke(other);

    protected override void OnTriggerStay(Collider other) => actionTriggerStay?.Invoke(other);

    protected override void OnTriggerExit(Collider other) => actionTriggerExit?.Invoke(other);
}
