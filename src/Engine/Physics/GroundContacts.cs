using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>Creates the contacts between simulated bodies and the colliders that the solver doesn't know. These are static colliders, and
/// the meshes of kinematic bodies.</summary>
internal static class GroundContacts
{
    /// <summary>The maximum penetration depth in metres. A triangle doesn't push back a body that is deeper behind it.</summary>
    private const float Thickness = 0.3f;

    private static readonly List<Collider> near = [];
    private static readonly List<Triangle> triangles = [];
    private static readonly List<Arbiter> stale = [];

    public static void Find()
    {
        foreach (var body in Dynamics.Solver.RigidBodies.Active)
            if (body.Tag is RigidBody { IsKinematic: false } owner)
                foreach (var shape in body.Shapes) Find(owner, shape);
    }

    /// <summary>Wakes the bodies that touch a box, and removes their ground contacts.</summary>
    /// <param name="around">The former bounds of a static collider that has moved, was removed or becomes a trigger.</param>
    public static void WakeAround(in Bounds around, LayerMask layers)
    {
        var bodies = Dynamics.Bodies;
        for (int i = 0; i < bodies.Count; i++)
        {
            if (bodies[i].Solver is not { } body || !layers.Contains(bodies[i].GameObject.Layer) || !Touches(body, around)) continue;
            stale.Clear();
            foreach (var contact in body.Contacts)
                if (contact.Body1.Tag is null || contact.Body2.Tag is null) stale.Add(contact);
            foreach (var contact in stale) Dynamics.Solver.Remove(contact);
            body.SetActivationState(true);
        }
    }

    private static bool Touches(SolverBody body, in Bounds around)
    {
        foreach (var shape in body.Shapes)
            if (BoundsOf(shape).Overlaps(around)) return true;
        return false;
    }

    private static void Find(RigidBody owner, RigidBodyShape shape)
    {
        var room = new Vector3(Thickness);
        var bounds = BoundsOf(shape);
        bounds = new Bounds(bounds.Min - room, bounds.Max + room);
        near.Clear();
        PhysicsWorld.Colliders.Find(bounds, near);
        foreach (var collider in near)
        {
            if (collider.IsTrigger || !PhysicsWorld.Layers[owner.GameObject.Layer, collider.GameObject.Layer]) continue;
            if (collider is MeshCollider mesh) AddContacts(mesh, shape, bounds);
            else if (!collider.Body) AddContact(shape, collider.Solid, Identify(collider, 0));
        }
    }

    private static void AddContacts(MeshCollider mesh, RigidBodyShape shape, in Bounds bounds)
    {
        if (mesh.Body.OrNull() is { IsKinematic: false }) return;
        triangles.Clear();
        mesh.Find(bounds, triangles);
        foreach (var triangle in triangles) AddContact(shape, triangle, Identify(mesh, triangle.Index));
    }

    /// <summary>Registers a contact if a shape touches a triangle. It pushes the shape to the triangle's front, even if most of the shape is
    /// behind it.</summary>
    private static void AddContact(RigidBodyShape shape, in Triangle ground, ulong id)
    {
        // The deepest point rules out most triangles at once.
        var front = ground.Normal;
        var deepest = FindOutermost(shape, -front);
        float depth = Vector3.Dot(ground.A - deepest, front);
        if (depth < 0 || depth > Thickness || !TryTouch(shape, ground.Thicken(Thickness), Vector3.Zero, out var onGround, out var onShape, out var normal)) return;
        if (Vector3.Dot(normal.ToVector(), front) < 0.2f)
        {
            normal = front.ToJitter();
            onShape = deepest.ToJitter();
            onGround = (deepest + (front * depth)).ToJitter();
        }

        Register(shape, ground.Thicken(Thickness), Vector3.Zero, id, onGround, onShape, normal);
    }

    private static Vector3 FindOutermost(RigidBodyShape shape, Vector3 direction)
    {
        var body = shape.RigidBody!;
        var turn = body.Orientation.ToQuaternion();
        shape.SupportMap(Vector3.Transform(direction, Quaternion.Conjugate(turn)).ToJitter(), out var point);
        return Vector3.Transform(point.ToVector(), turn) + body.Position.ToVector();
    }

    private static void AddContact(RigidBodyShape shape, in Solid ground, ulong id)
    {
        if (TryTouch(shape, ground, ground.Center, out var onGround, out var onShape, out var normal))
            Register(shape, ground, ground.Center, id, onGround, onShape, normal);
    }

    private static bool TryTouch<T>(RigidBodyShape shape, in T ground, Vector3 position, out JVector onGround, out JVector onShape, out JVector normal) where T : ISupportMappable
    {
        var body = shape.RigidBody!;
        return NarrowPhase.MprEpa(ground, shape, JQuaternion.Identity, body.Orientation, position.ToJitter(), body.Position, out onGround, out onShape, out normal, out _);
    }

    private static void Register<T>(RigidBodyShape shape, in T ground, Vector3 position, ulong id, in JVector onGround, in JVector onShape, in JVector normal) where T : ISupportMappable
    {
        var body = shape.RigidBody!;
        var solver = Dynamics.Solver;
        var manifold = default(CollisionManifold);
        manifold.BuildManifold(ground, shape, JQuaternion.Identity, body.Orientation, position.ToJitter(), body.Position, onGround, onShape, normal);
        solver.RegisterContact(id, shape.ShapeId, solver.NullBody, body, normal, ref manifold);
    }

    private static Bounds BoundsOf(RigidBodyShape shape) =>
        new(shape.WorldBoundingBox.Min.ToVector(), shape.WorldBoundingBox.Max.ToVector());

    /// <summary>Returns the solver's id for a collider. Its top bit is set, to avoid the ids of the solver's own shapes.</summary>
    /// <param name="piece">The index of the triangle in a mesh; otherwise 0.</param>
    private static ulong Identify(Collider collider, int piece) =>
        (1ul << 63) | ((ulong)(uint)collider.InstanceId << 31) | (uint)piece;
}
