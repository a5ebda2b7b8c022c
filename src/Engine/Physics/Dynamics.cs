using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>The bodies and joints that move by themselves, and the solver that moves them.</summary>
/// <remarks>The solver knows bodies only. What stands still is found in the tree of colliders where a body is near it.</remarks>
internal static class Dynamics
{
    private static readonly List<RigidBody> bodies = [];
    private static readonly List<LimbJoint> joints = [];

    /// <summary>It takes long to make, and the first body mostly comes later.</summary>
    private static readonly Task<World> solver = Task.Run(static () => new World { BroadPhaseFilter = new PairFilter(), SubstepCount = 2 });

    public static World Solver => solver.Result;

    /// <summary>From the top of the hierarchy down.</summary>
    public static IReadOnlyList<RigidBody> Bodies => bodies;

    public static SolverBody Add(RigidBody body)
    {
        int index = bodies.Count;
        while (index > 0 && bodies[index - 1].Depth > body.Depth) index--;
        bodies.Insert(index, body);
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
        foreach (var body in bodies) body.TakeOver();
        foreach (var joint in joints) joint.Connect();
        Solver.Gravity = PhysicsWorld.Gravity.ToJitter();
        GroundContacts.Find();
        Solver.Step(seconds, multiThread: false);
        foreach (var body in bodies) body.WriteBack();
    }

    /// <summary>Lets two bodies push each other if their layers meet and no joint holds them together.</summary>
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
