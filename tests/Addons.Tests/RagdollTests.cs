/*
 * Builds a small figure of bones on bumpy ground and runs physics frames to see a ragdoll
 * collapse, freeze and revive, and a held prop fall and return. The constructor makes the ground,
 * CreateRig makes the bones and then initializes the rig with them, and Bone finds a bone by name.
 * The figure stands at the origin, and the revived pose is compared with the positions in
 * skeleton.
 */
using Addons.Ragdoll;
using Engine.Physics;

namespace Addons.Tests;

public sealed class RagdollTests : IDisposable
{
    /// <summary>
    /// Parents come before their children, because CreateRig looks up a parent among the bones it
    /// has already made. Positions are in world space, not relative to the parent.
    /// </summary>
    private static readonly (string Name, string? Parent, Vector3 Position, float Radius)[] skeleton =
    [
        ("hips", null, new(0, 1, 0), 0.13f),
        ("chest", "hips", new(0, 1.25f, 0), 0.14f),
        ("head", "chest", new(0, 1.6f, 0), 0.1f),
        ("left arm", "chest", new(-0.2f, 1.5f, 0), 0.05f),
        ("left hand", "left arm", new(-0.5f, 1.5f, 0), 0.04f),
        ("right arm", "chest", new(0.2f, 1.5f, 0), 0.05f),
        ("right hand", "right arm", new(0.5f, 1.5f, 0), 0.04f),
        ("left thigh", "hips", new(-0.1f, 0.95f, 0), 0.08f),
        ("left shin", "left thigh", new(-0.1f, 0.5f, 0), 0.06f),
        ("right thigh", "hips", new(0.1f, 0.95f, 0), 0.08f),
        ("right shin", "right thigh", new(0.1f, 0.5f, 0), 0.06f),
    ];

    private readonly GameObject figure = new("figure");

    public RagdollTests()
    {
        // Slightly uneven ground.
        var random = new Random(4);
        // A grid of 41 by 41 points, 1 unit apart, with heights from -0.1 to 0. The fixed seed
        // repeats the same ground in each run.
        var vertices = new Vector3[41 * 41];
        var corners = new List<int>();
        for (int i = 0; i < vertices.Length; i++)
        {
            vertices[i] = new Vector3((i % 41) - 20.3f, random.NextSingle() * -0.1f, (i / 41) - 20.4f);
            // A cell gives two triangles with the same winding. The last column and row start no
            // cell: point 40 would join with 41, the first point of the next row, and i + 41 would
            // leave the array.
            if (i % 41 < 40 && i / 41 < 40) corners.AddRange([i, i + 41, i + 1, i + 1, i + 41, i + 42]);
        }

        new GameObject("ground").AddComponent<MeshCollider>().SetTriangles(vertices, [.. corners]);
    }

    public void Dispose()
    {
        foreach (var root in Scenes.Active.Roots.ToArray()) EngineObject.DestroyNow(root);
    }

    [Fact]
    public void Ragdoll_falls_to_rest_and_regains_its_pose_when_revived()
    {
        var rig = CreateRig();
        rig.Mode = RagdollMode.Disabled;
        Run(0.1f);
        Assert.Equal(1.6f, Bone("head").Position.Y, 1e-4f);

        int mapped = 0;
        rig.Mapped += () => mapped++;
        rig.Mode = RagdollMode.Active;
        rig.State = RagdollState.Frozen;
        rig.Muscles.Single(muscle => muscle.Body.Name == "chest").Body.AddVelocity(new Vector3(1.5f, 0, 1));
        // The figure has at most 600 frames, about 12 s, to come to rest, and meanwhile each bone
        // must stay within 0.25 of its body.
        for (int i = 0; i < 600 && !rig.IsFrozen; i++)
        {
            Run(0.02f);
            foreach (var muscle in rig.Muscles)
                Assert.True(Vector3.Distance(muscle.Bone.Position, muscle.Body.Transform.Position) < 0.25f, $"{muscle.Body.Name} came off.");
        }

        Assert.True(rig.IsFrozen);
        Assert.True(mapped > 20);
        Assert.True(Bone("head").Position.Y < 0.4f);
        foreach (var (name, _, _, _) in skeleton) Assert.InRange(Bone(name).Position.Y, -0.1f, 0.7f);

        var lying = Bone("head").Position;
        Run(0.2f);
        Assert.True(Vector3.Distance(lying, Bone("head").Position) < 1e-5f);
        rig.Revive();
        Run(0.1f);
        foreach (var (name, _, position, _) in skeleton) Assert.True(Vector3.Distance(position, Bone(name).Position) < 1e-3f);
    }

    [Fact]
    public void Prop_falls_when_released_and_regains_its_held_pose_when_reset()
    {
        CreateRig();
        var sword = new GameObject("sword");
        sword.AddComponent<BoxCollider>().Size = new Vector3(0.1f, 0.1f, 0.8f);
        sword.Transform.Position = new Vector3(0.5f, 1.5f, 0.3f);
        var prop = sword.AddComponent<Prop>();
        var hand = Bone("right hand").GameObject.AddComponent<PropHolder>();
        hand.CurrentProp = prop;
        Bone("right hand").Position += new Vector3(0, 0.2f, 0);
        Assert.Equal(1.7f, sword.Transform.Position.Y, 1e-4f);

        hand.CurrentProp = null;
        Run(2);
        // The sword is 0.1 thick, so lying flat its centre is 0.05 above ground that is between
        // -0.1 and 0: about -0.05 to 0.05.
        Assert.Equal(0, sword.Transform.Position.Y, 0.06f);
        var stick = new GameObject("stick").AddComponent<Prop>();
        hand.CurrentProp = stick;
        // Reset must let go of the stick and bring the sword back to its offset from the hand,
        // which is still raised: 1.5 + 0.2 = 1.7.
        hand.Reset(prop);
        Assert.False(stick.Transform.Parent);
        Run(0.1f);
        Assert.True(Vector3.Distance(new Vector3(0.5f, 1.7f, 0.3f), sword.Transform.Position) < 1e-3f);
    }

    private RagdollRig CreateRig()
    {
        var rig = new GameObject("rig").AddComponent<RagdollRig>();
        rig.Transform.SetParent(figure.Transform);
        foreach (var (name, parent, position, radius) in skeleton)
        {
            var bone = new GameObject(name);
            bone.Transform.Position = position;
            bone.Transform.SetParent(parent is null ? figure.Transform : Bone(parent));
            rig.Bones.Add(new RagdollBone { Bone = bone.Transform, Radius = radius });
        }

        rig.Initialize();
        return rig;
    }

    private Transform Bone(string name) => Find(figure.Transform, name)!;

    /// <summary>
    /// Searches depth first. A child with a RagdollRig is skipped with all below it, since muscle
    /// bodies bear the names of bones and the search must return bones only.
    /// </summary>
    private static Transform? Find(Transform at, string name)
    {
        if (at.GameObject.Name == name) return at;
        for (int i = 0; i < at.ChildCount; i++)
            if (at.GetChild(i).GetComponent<RagdollRig>() is null && Find(at.GetChild(i), name) is { } found) return found;
        return null;
    }

    private static void Run(float seconds)
    {
        // Rounding keeps an inexact float quotient from losing or adding a frame: 0.1 s gives 5
        // frames.
        for (int i = 0; i < MathF.Round(seconds / 0.02f); i++) GameLoop.RunFrame(0.0200001);
    }
}
