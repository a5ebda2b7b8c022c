namespace Engine.Navigation;

/// <summary>Plans and moves the enabled navigation agents in each frame, with local avoidance between them.</summary>
internal static class AgentAvoidance
{
    /// <summary>
    /// The maximum number of agents that search a new path in one frame, after a change of the mesh. The others keep their old path meanwhile.
    /// </summary>
    private const int MaxSearches = 8;

    /// <summary>How far ahead avoidance looks for collisions, in seconds.</summary>
    private const float TimeHorizon = 1.5f;

    /// <summary>The directions that avoidance tries: angles from the desired direction, in degrees.</summary>
    private static readonly float[] turns = [0, 25, -25, 50, -50, 80, -80, 120, -120];

    private static readonly List<NavigationAgent> agents = [];
    private static readonly List<Vector3> desiredVelocities = [];
    private static readonly NeighbourGrid grid = new(4);

    /// <summary>The other agents near enough to collide with the one that is being planned.</summary>
    private static readonly List<NavigationAgent> near = [];

    public static void Add(NavigationAgent agent) => agents.Add(agent);

    public static void Remove(NavigationAgent agent) => agents.Remove(agent);

    public static void Plan()
    {
        int searches = 0;
        float mostRadius = 0, mostSpeed = 0;
        desiredVelocities.Clear();
        grid.Clear();
        for (int i = 0; i < agents.Count; i++)
        {
            var agent = agents[i];
            if (agent.Refresh(mayFindPath: searches < MaxSearches)) searches++;
            desiredVelocities.Add(agent.GetDesiredVelocity());
            grid.Add(i, agent.PlannedFrom);
            (mostRadius, mostSpeed) = (MathF.Max(mostRadius, agent.Radius), MathF.Max(mostSpeed, agent.Speed));
        }

        for (int i = 0; i < agents.Count; i++)
        {
            var agent = agents[i];
            if (agent.AvoidsOthers && desiredVelocities[i] != Vector3.Zero)
            {
                FindNear(agent, agent.Radius + mostRadius + ((agent.Speed + mostSpeed) * TimeHorizon));
                agent.Plan(Avoid(agent, desiredVelocities[i]));
            }
            else
            {
                agent.Plan(desiredVelocities[i]);
            }
        }
    }

    public static void Move()
    {
        for (int i = 0; i < agents.Count; i++) agents[i].Move();
    }

    private static void FindNear(NavigationAgent agent, float reach)
    {
        near.Clear();
        foreach (int index in grid.Near(agent.PlannedFrom, reach))
        {
            var other = agents[index];
            if (MathF.Abs(other.PlannedFrom.Y - agent.PlannedFrom.Y) <= 2 && !ReferenceEquals(other, agent)) near.Add(other);
        }
    }

    /// <summary>Returns a velocity that avoids or at least delays collisions, as close to the desired one as that allows.</summary>
    private static Vector3 Avoid(NavigationAgent agent, Vector3 desiredVelocity)
    {
        if (TimeToCollision(agent, desiredVelocity) >= TimeHorizon) return desiredVelocity;
        var best = Vector3.Zero;
        float least = float.MaxValue;
        foreach (float turn in turns)
        {
            var turned = Vector3.Transform(desiredVelocity, Mathx.AngleAxis(turn, Vector3.UnitY));
            for (float speedFactor = 1; speedFactor > 0.4f; speedFactor -= 0.5f)
            {
                var candidate = turned * speedFactor;
                float time = MathF.Max(TimeToCollision(agent, candidate), 0.05f);
                float cost = Vector3.Distance(candidate, desiredVelocity) + (agent.Speed * (TimeHorizon / MathF.Min(time, TimeHorizon)));
                if (cost < least) (least, best) = (cost, candidate);
            }
        }

        return best;
    }

    /// <summary>
    /// Returns the seconds until an agent collides with one of <see cref="near"/>, or <see cref="float.MaxValue"/>. Assumes that two moving agents
    /// share the avoidance equally (reciprocal velocity obstacles).
    /// </summary>
    private static float TimeToCollision(NavigationAgent agent, Vector3 velocity)
    {
        float soonest = float.MaxValue;
        foreach (var other in near)
        {
            var offset = other.PlannedFrom - agent.PlannedFrom;
            offset.Y = 0;
            float room = agent.Radius + other.Radius;
            float reach = room + ((agent.Speed + other.Speed) * TimeHorizon);
            float square = offset.LengthSquared();
            if (square > reach * reach) continue;

            var approach = other.Velocity == Vector3.Zero ? velocity : (velocity * 2) - agent.Velocity - other.Velocity;
            float nearing = Vector3.Dot(offset, approach);
            if (nearing <= 0) continue;
            float speed = approach.LengthSquared();
            float root = (nearing * nearing) - (speed * (square - (room * room)));
            if (root > 0) soonest = MathF.Min(soonest, MathF.Max(0, (nearing - MathF.Sqrt(root)) / speed));
        }

        return soonest;
    }
}
