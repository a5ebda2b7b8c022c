using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>A thing that can be held, and falls when it is let go.</summary>
public sealed class Prop : Behaviour
{
    private Vector3 heldPosition;
    private Quaternion heldRotation = Quaternion.Identity;
    private bool wasHeld;

    /// <summary>What the prop moves with: its place in the hand, or itself once it is let go.</summary>
    public Transform Joint => Transform;

    internal void Hold(Transform hand)
    {
        if (GetComponent<RigidBody>().OrNull() is { } body) DestroyNow(body);
        Transform.SetParent(hand);
        if (wasHeld) (Transform.LocalPosition, Transform.LocalRotation) = (heldPosition, heldRotation);
        (heldPosition, heldRotation, wasHeld) = (Transform.LocalPosition, Transform.LocalRotation, true);
    }

    internal void LetGo()
    {
        Transform.SetParent(null);
        if (GetComponent<Collider>() is null) GameObject.AddComponent<SphereCollider>().Radius = 0.1f;
        GameObject.GetOrAddComponent<RigidBody>();
    }
}
