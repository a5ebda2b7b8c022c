using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>The simulation of rigid bodies and joints with the physics solver.</summary>
/// <remarks>The solver knows rigid bodies only. Static colliders near them are looked up in the collider tree.</remarks>
internal static class Dynamics
{
    private static readonly List<RigidBody> bodies = [];
    private static readonly List<LimbJoint> joints = [];

    /// <summary>The physics solver. Created in the background: that takes long, and the first body is usually added later.</summary>
    private static readonly Task<World> solver = Task.Run(static () => new World { BroadPhaseFilter = new PairFilter(), SubstepCount = 2 });

    public static World Solver => solver.Result;

    /// <summary>All enabled bodies.</summary>
    public static IReadOnlyList<RigidBody> Bodies => bodies;

    public static SolverBody Add(RigidBody body)
    {
        bodies.Add(body);
        var solverBody = Solver.CreateRigidBody();
        solverBody.Tag = body;
        return solverBody;
    }

    public static void Remove(RigidBody body)
    {
        bodies.Remove(body);
        Solver.Remove(body.Solver!);
    }

    public static void Add(LimbJoint joint) => joints.Add(joint);

    public static void Remove(LimbJoint joint) => joints.Remove(joint);

    public static void Step(float seconds)
    {
        if (bodies.Count == 0) return;
        foreach (var body in bodies) body.ApplyChanges();
        foreach (var joint in joints) joint.Connect();
        Solver.Gravity = PhysicsWorld.Gravity.ToJitter();
        GroundContacts.Find();
        Solver.Step(seconds, multiThread: false);
        SortByDepth();
        foreach (var body in bodies) body.WriteBack();
    }

    /// <summary>Sorts the bodies by their depth in the hierarchy, parents first. An insertion sort, since the order rarely changes.</summary>
    private static void SortByDepth()
    {
        for (int i = 1; i < bodies.Count; i++)
        {
            var body = bodies[i];
            int index = i;
            for (; index > 0 && bodies[index - 1].Depth > body.Depth; index--) bodies[index] = bodies[index - 1];
            bodies[index] = body;
        }
    }

    /// <summary>Lets two bodies collide if their layers do, they don't share a group, and no joint connects them.</summary>
    private sealed class PairFilter : IBroadPhaseFilter
    {
        public bool Filter(IDynamicTreeProxy first, IDynamicTreeProxy second)
        {
            if (first is not RigidBodyShape { RigidBody.Tag: RigidBody one } || second is not RigidBodyShape { RigidBody.Tag: RigidBody other }) return true;
            return PhysicsWorld.Layers[one.GameObject.Layer, other.GameObject.Layer]
                && (one.Group == 0 || one.Group != other.Group)
                && !ReferenceEquals(one.JoinedTo, other) && !ReferenceEquals(other.JoinedTo, one);
        }
    }
}
