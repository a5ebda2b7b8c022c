using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>Finds where moving bodies press against colliders without a body: ground, houses, anything that code alone moves.</summary>
internal static class GroundContacts
{
    private static readonly List<Collider> near = [];
    private static readonly List<Triangle> triangles = [];
    private static readonly List<Arbiter> stale = [];

    public static void Find()
    {
        foreach (var body in Dynamics.Solver.RigidBodies.Active)
            if (body.Tag is RigidBody { IsKinematic: false } owner)
                foreach (var shape in body.Shapes) Find(owner, shape);
    }

    /// <summary>Something that bodies may lie on has moved or gone: those near it forget their contacts and wake.</summary>
    public static void Forget(in Bounds around)
    {
        var bodies = Dynamics.Bodies;
        for (int i = 0; i < bodies.Count; i++)
        {
            if (bodies[i].Solver is not { } body || !Touches(body, around)) continue;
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
        var bounds = BoundsOf(shape);
        near.Clear();
        PhysicsWorld.Colliders.Find(bounds, near);
        foreach (var collider in near)
        {
            if (collider.IsTrigger || !PhysicsWorld.Layers[owner.GameObject.Layer, collider.GameObject.Layer]) continue;
            if (collider is MeshCollider mesh) PressAgainst(mesh, shape, bounds);
            else if (!collider.Body) Press(shape, collider.Solid, collider.Solid.Center, Identify(collider, 0), Vector3.Zero);
        }
    }

    private static void PressAgainst(MeshCollider mesh, RigidBodyShape shape, in Bounds bounds)
    {
        if (mesh.Body.OrNull() is { IsKinematic: false }) return;
        triangles.Clear();
        mesh.Find(bounds, triangles);
        foreach (var triangle in triangles) Press(shape, triangle, Vector3.Zero, Identify(mesh, triangle.Index), triangle.Normal);
    }

    /// <param name="front">The only side to push towards; zero for any.</param>
    private static void Press<T>(RigidBodyShape shape, in T ground, Vector3 position, ulong id, Vector3 front) where T : ISupportMappable
    {
        var body = shape.RigidBody!;
        var turn = JQuaternion.Identity;
        var place = position.ToJitter();
        if (!NarrowPhase.MprEpa(ground, shape, turn, body.Orientation, place, body.Position, out var onGround, out var onShape, out var normal, out _)) return;
        if (Vector3.Dot(normal.ToVector(), front) < 0) return;

        var solver = Dynamics.Solver;
        var manifold = default(CollisionManifold);
        manifold.BuildManifold(ground, shape, turn, body.Orientation, place, body.Position, onGround, onShape, normal);
        solver.RegisterContact(id, shape.ShapeId, solver.NullBody, body, normal, ref manifold);
    }

    private static Bounds BoundsOf(RigidBodyShape shape) =>
        new(shape.WorldBoundingBox.Min.ToVector(), shape.WorldBoundingBox.Max.ToVector());

    /// <summary>Names a piece of ground to the solver. The top bit keeps clear of the numbers it gives its own shapes.</summary>
    private static ulong Identify(Collider collider, int piece) =>
        (1ul << 63) | ((ulong)(uint)collider.InstanceId << 31) | (uint)piece;
}
