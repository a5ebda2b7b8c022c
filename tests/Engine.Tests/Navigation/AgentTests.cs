/*
 * Moves navigation agents over a flat field of 40 by 40 m and checks arrival, stopping, avoidance,
 * obstacles and links. The constructor puts the ground into the scene before it builds the
 * surface, since a build takes in the colliders present at that moment. xUnit constructs the class
 * anew for each test, and Dispose clears the scene again. Tests place walkers with Agent, and time
 * passes only through GameLoop.RunFrame, called directly or by Run in steps of 0.02 s.
 */
using Engine.Navigation;
using Engine.Physics;

namespace Engine.Tests.Navigation;

public sealed class AgentTests : IDisposable
{
    public AgentTests()
    {
        var ground = new GameObject("ground");
        // The box is 1 high, so its top lies at height 0, where the tests place their agents and
        // destinations.
        ground.Transform.Position = new Vector3(0, -0.5f, 0);
        ground.AddComponent<BoxCollider>().Size = new Vector3(40, 1, 40);
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void An_agent_moves_along_its_path_until_it_is_stopped_or_has_arrived()
    {
        var agent = Agent(new Vector3(-10, 0, 0));
        Assert.True(agent.IsOnMesh);
        Assert.True(agent.SetDestination(new Vector3(10, 0, 5)));
        Assert.True(agent.HasPath);
        Assert.Equal(20.6f, agent.RemainingDistance, 0.1f);

        Run(2);
        // At 5 m/s, 2 s cover at most 10 m, 9.7 of them along X, which gives -0.3. The rest of the
        // range is room for speeding up.
        Assert.InRange(agent.Transform.Position.X, -1.5f, 0);
        Assert.Equal(5, agent.Velocity.Length(), 0.01f);
        Assert.True(Vector3.Dot(agent.Transform.Forward, Vector3.Normalize(new Vector3(20, 0, 5))) > 0.99f);

        agent.IsStopped = true;
        // The agent may still be slowing down during this second; only in the half second after it
        // must it stand still.
        Run(1);
        var resting = agent.Transform.Position;
        Run(0.5f);
        Assert.Equal(resting, agent.Transform.Position);

        agent.IsStopped = false;
        agent.StoppingDistance = 1;
        Run(4);
        Assert.Equal(1, Vector3.Distance(new Vector3(10, 0, 5), agent.Transform.Position), 0.05f);
        Assert.InRange(agent.RemainingDistance, 0.9f, agent.StoppingDistance);
        Assert.Equal(Vector3.Zero, agent.Velocity);

        // A smaller stopping distance alone makes the agent walk the last metre, without a new
        // destination.
        agent.StoppingDistance = 0;
        Run(1);
        Assert.Equal(0, agent.RemainingDistance);
    }

    /// <summary>A runner and a rider, at different frame rates.</summary>
    [Theory]
    [InlineData(5, 0.033f)]
    [InlineData(9, 0.033f)]
    [InlineData(9, 0.05f)]
    [InlineData(9, 0.007f)]
    public void An_agent_stops_exactly_at_the_end_of_its_path_without_a_turn(float speed, float frame)
    {
        var agent = Agent(default);
        agent.Speed = speed;
        for (int i = 0; i < 20; i++)
        {
            var (sine, cosine) = MathF.SinCos(i);
            // The ends turn by one radian each time and lie 10 to 17 m from the middle, inside the
            // field. The longest way between two of them is about 16 m, a little over 3 s at speed
            // 5, so 6 s are ample.
            var end = new Vector3(sine, 0, cosine) * (10 + (0.37f * i));
            agent.SetDestination(end);
            var way = Vector3.Normalize(end - agent.Transform.Position);
            for (float time = 0; time < 6; time += frame) GameLoop.RunFrame(frame);
            Assert.Equal(0, Vector3.Distance(end, agent.Transform.Position), 0.03f);
            // A dot product of 0.999 allows for about 2.6 degrees. An agent that overshot and
            // turned back would face the other way.
            Assert.True(Vector3.Dot(agent.Transform.Forward, way) > 0.999f, $"It turned aside at the end of path {i}.");
        }
    }

    [Fact]
    public void An_agent_with_MovesObject_off_updates_its_next_position_but_does_not_move_its_object()
    {
        var agent = Agent(new Vector3(-10, 0, 0));
        agent.MovesObject = false;
        agent.SetDestination(new Vector3(10, 0, 0));
        Run(0.5f);
        Assert.Equal(new Vector3(-10, 0, 0), agent.Transform.Position);
        // In 25 frames the next position gets only about 0.1 m ahead of the object that stays
        // behind; it does not run off along the path.
        Assert.InRange(agent.NextPosition.X, -9.95f, -9.85f);
    }

    [Fact]
    public void An_agent_moved_by_other_code_arrives_even_if_the_ground_is_slightly_higher_than_the_mesh()
    {
        var agent = Agent(new Vector3(-10, 0, 0));
        agent.MovesObject = false;
        agent.SetDestination(new Vector3(10, 0, 0));
        for (int i = 0; i < 250; i++)
        {
            GameLoop.RunFrame(0.02);
            // Plays the part of the other code: it follows the next position but stands 0.05 above
            // it. The remaining distance must still become exactly 0, so that height must not
            // count as way left to go.
            agent.Transform.Position = agent.NextPosition with { Y = 0.05f };
        }

        Assert.Equal(0, agent.RemainingDistance);
        Assert.Equal(10, agent.Transform.Position.X, 0.1);
    }

    [Fact]
    public void An_agent_enabled_off_the_mesh_finds_no_path()
    {
        var agent = Agent(new Vector3(-10, 0, 0));
        // The agent is moved while it is disabled, so enabling it has to look for the mesh at the
        // new place, 80 m beyond the edge of the field.
        agent.Enabled = false;
        agent.Transform.Position = new Vector3(100, 0, 0);
        agent.Enabled = true;
        Assert.False(agent.IsOnMesh);
        Assert.False(agent.SetDestination(Vector3.Zero));
    }

    [Fact]
    public void Agents_avoid_each_other()
    {
        var agents = new NavigationAgent[8];
        for (int i = 0; i < agents.Length; i++)
        {
            // The agents stand evenly on a circle and each walks to the opposite side, so all the
            // straight ways cross in the middle at the same time. The 20 m take 4 s at full speed;
            // the 10 s of the loop leave time to give way.
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / agents.Length);
            agents[i] = Agent(new Vector3(sine, 0, cosine) * 10);
            agents[i].SetDestination(new Vector3(-sine, 0, -cosine) * 10);
        }

        float closest = float.MaxValue;
        for (int frame = 0; frame < 500; frame++)
        {
            GameLoop.RunFrame(0.02);
            for (int i = 0; i < agents.Length; i++)
                for (int j = 0; j < i; j++)
                    closest = MathF.Min(closest, Vector3.Distance(agents[i].Transform.Position, agents[j].Transform.Position));
        }

        Assert.True(closest > 0.8f, $"They came within {closest} of each other.");
        foreach (var agent in agents) Assert.True(agent.RemainingDistance < 0.1f, $"{agent.RemainingDistance} is left.");
    }

    [Fact]
    public void Agents_follow_paths_around_obstacles_and_over_off_mesh_links()
    {
        var agent = Agent(new Vector3(-10, 0, 0));
        agent.SetDestination(new Vector3(10, 0, 0));
        Run(0.5f);
        // The wall appears while the agent is already walking, and no new destination is set, so
        // the agent itself has to react to it.
        var wall = new GameObject("wall").AddComponent<NavigationObstacle>();
        wall.Size = new Vector3(1, 2, 10);
        float widest = 0;
        for (int i = 0; i < 250; i++)
        {
            GameLoop.RunFrame(0.02);
            var position = agent.Transform.Position;
            widest = MathF.Max(widest, MathF.Abs(position.Z));
            // The wall reaches 0.5 from the middle along X and 5 along Z; the agent has to keep
            // another 0.4 away from it.
            Assert.False(MathF.Abs(position.X) < 0.9f && MathF.Abs(position.Z) < 5.4f);
        }

        Assert.InRange(widest, 5.4f, 6.5f);
        Assert.True(Vector3.Distance(new Vector3(10, 0, 0), agent.Transform.Position) < 0.1f);

        // A wall across the whole mesh, and an off-mesh link over it.
        wall.Size = new Vector3(1, 2, 60);
        // The ends of the link are relative to its object. The wall stands unrotated at the
        // origin, so they are world positions here, one on either side of it.
        var link = wall.GameObject.AddComponent<NavigationLink>();
        link.Start = new Vector3(3, 0, 0);
        link.End = new Vector3(-3, 0, 0);
        Assert.True(agent.SetDestination(new Vector3(-10, 0, 0)));
        Assert.Equal(PathStatus.Complete, agent.Path.Status);
        // With crossing switched off, the agent waits at the start of the link, at X = 3.
        // Switching it on again is enough to take it across and on to the destination.
        agent.CrossesLinks = false;
        Run(3);
        Assert.True(agent.IsOnLink);
        Assert.Equal(3, agent.Transform.Position.X, 0.1f);
        agent.CrossesLinks = true;
        Run(4);
        Assert.False(agent.IsOnLink);
        Assert.True(Vector3.Distance(new Vector3(-10, 0, 0), agent.Transform.Position) < 0.1f);
    }

    [Fact]
    public void Agents_that_walk_around_posts_arrive_at_most_half_a_second_late()
    {
        var random = new Random(1);
        for (int i = 0; i < 16; i++)
        {
            var post = new GameObject("post");
            post.Transform.Position = Middle(i) + new Vector3(random.NextSingle(), 1, random.NextSingle());
            post.Transform.Rotation = Mathx.AngleAxis(i * 10, Vector3.UnitY);
            post.AddComponent<BoxCollider>().Size = new Vector3(0.3f, 2, 0.3f);
        }

        // All agents start next to a post, and most have to go round it: half of them slowly, and with varying frame times. A third gets another
        // destination on the way, while momentum still carries it on.
        GameObject.Find("surface")!.GetComponent<NavigationSurface>()!.Build();
        // There are 100 agents for each post. They don't avoid each other, so that only the posts
        // can delay them.
        var agents = new NavigationAgent[1600];
        // The latest time at which each agent may arrive: the length of its path at full speed,
        // plus half a second for speeding up, turning and braking.
        float[] due = new float[agents.Length];
        for (int i = 0; i < agents.Length; i++)
        {
            // A point this close to the middle may fall into the post or its margin, so it is
            // moved to the nearest place on the mesh.
            NavigationWorld.SamplePosition(Middle(i) + (Around() * (0.6f + (0.4f * random.NextSingle()))), 2, out var start);
            agents[i] = Agent(start.Position);
            (agents[i].Speed, agents[i].AvoidsOthers) = (i < 800 ? 1 : 5, false);
            agents[i].SetDestination(Middle(i) + (Around() * 1.5f));
            due[i] = (agents[i].RemainingDistance / agents[i].Speed) + 0.5f;
        }

        // The latest due time is taken anew in each pass, because a new destination can move it.
        for (float time = 0; time < due.Max();)
        {
            for (int i = 0; i < agents.Length; i += 3)
            {
                // New destinations come only within the first 1.5 s, in about one of eight frames
                // for an agent, and not at time 0, when nobody has momentum yet.
                if (time is 0 or > 1.5f || random.Next(8) > 0) continue;
                agents[i].SetDestination(Middle(i) + (Around() * 1.5f));
                // The deadline counts from now, with the path as it is after the change.
                due[i] = time + (agents[i].RemainingDistance / agents[i].Speed) + 0.5f;
            }

            float frame = 0.02f + (0.03f * random.NextSingle());
            GameLoop.RunFrame(frame);
            time += frame;
            Assert.Empty(agents.Where((agent, i) => time > due[i] && agent.RemainingDistance > 0));
        }

        // Spreads the indices over a grid of 4 by 4 places, 9 m apart, from -13 to 14 on both
        // axes. Index 16 is at the same place as index 0, which is how agents share the posts.
        static Vector3 Middle(int i) => new((i % 4 * 9) - 13, 0, (i / 4 % 4 * 9) - 13);

        Vector3 Around()
        {
            var (sine, cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            return new Vector3(sine, 0, cosine);
        }
    }

    /// <summary>
    /// Sets the position before it adds the component, so that the agent starts on the mesh at its
    /// own place and not at the origin.
    /// </summary>
    private static NavigationAgent Agent(Vector3 position)
    {
        var walker = new GameObject("walker");
        walker.Transform.Position = position;
        return walker.AddComponent<NavigationAgent>();
    }

    private static void Run(float seconds)
    {
        // Rounding keeps float errors in the division from costing a frame: 0.5 s are 25 frames.
        for (int i = 0; i < MathF.Round(seconds / 0.02f); i++) GameLoop.RunFrame(0.02);
    }
}
