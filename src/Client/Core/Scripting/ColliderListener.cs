using Engine.Physics;

namespace KX.Utility;

/// <summary>Tells others what enters, stays in and leaves the trigger on its object.</summary>
public sealed class ColliderListener : TriggerListener
{
    public Action<Collider>? actionTriggerEnter;
    public Action<Collider>? actionTriggerStay;
    public Action<Collider>? actionTriggerExit;

    protected override void OnTriggerEnter(Collider other) => actionTriggerEnter?.Invoke(other);

    protected override void OnTriggerStay(Collider other) => actionTriggerStay?.Invoke(other);

    protected override void OnTriggerExit(Collider other) => actionTriggerExit?.Invoke(other);
}
