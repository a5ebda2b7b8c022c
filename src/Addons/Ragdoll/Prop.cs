/*
 * Switches an object between two states: held, as a child of the hand without a rigid body, and
 * released, without a parent and moved by physics.
 */
using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>An object that a character can hold, and that falls when it is released.</summary>
public sealed class Prop : Behaviour
{
    private Vector3 heldPosition;
    private Quaternion heldRotation = Quaternion.Identity;
    private bool wasHeld;

    /// <summary>The prop's own transform.</summary>
    public Transform Joint => Transform;

    internal void Hold(Transform hand)
    {
        if (GetComponent<RigidBody>().OrNull() is { } body) DestroyNow(body);
        Transform.SetParent(hand);
        // The first hold defines the grip: the local pose after parenting is stored below, and
        // later holds restore it, wherever the prop fell meanwhile.
        if (wasHeld) (Transform.LocalPosition, Transform.LocalRotation) = (heldPosition, heldRotation);
        (heldPosition, heldRotation, wasHeld) = (Transform.LocalPosition, Transform.LocalRotation, true);
    }

    internal void LetGo()
    {
        Transform.SetParent(null);
        // Without a collider, the body would fall through the ground.
        if (GetComponent<Collider>() is null) GameObject.AddComponent<SphereCollider>().Radius = 0.1f;
        GameObject.GetOrAddComponent<RigidBody>();
    }
}
