using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Creatures;

/// <summary>A small creature for swarms. Its animations are baked as vertex positions, which all instances share: it has no bones.</summary>
public abstract class SwarmCreature : Recipe<GameObject>
{
    /// <summary>The number of poses that are baked for each second of an animation.</summary>
    private const float Rate = 20;

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    /// <summary>The material of the dark spot on the ground, which replaces a shadow.</summary>
    public Material? Shade;

    /// <summary>The skeleton with which the animations are baked.</summary>
    protected abstract Rig Bones { get; }

    /// <summary>The animations by the names that the swarm uses. The first one is the default.</summary>
    protected abstract IReadOnlyDictionary<string, Motion> Moves { get; }

    /// <summary>Width of the dark spot on the ground that replaces the creature's shadow, in metres.</summary>
    protected abstract float Width { get; }

    protected abstract MeshBuilder Shape(Skin skin);

    protected override GameObject Build(RecipeContext context)
    {
        string name = GetType().Name;
        var mesh = Shape(new Skin(Bones.Joints)).Occlude(reach: 0.3f, strength: 0.5f, onGround: false).ToMesh(name);
        var corners = mesh.Vertices.ToArray();
        var weights = mesh.BoneWeights.ToArray();
        mesh.BoneWeights = default;

        var figure = context.CreateObject(name);
        context.AddMesh(figure, mesh, Surface, ShadowCasting.Off);
        context.AddMesh(context.CreateObject("shadow", figure, new Vector3(0, 0.03f, 0)), Patch(), Shade, ShadowCasting.Off);
        DataAsset[] clips = [.. Moves.Select(move => Bake(context, move.Key, move.Value, corners, weights))];
        context.AddComponent(figure, "MAnimatorData", ("animations", clips), ("default_animation", clips[0]), ("baseMesh", mesh));
        return figure;
    }

    private DataAsset Bake(RecipeContext context, string name, Motion move, Vector3[] corners, BoneWeight[] weights)
    {
        int frames = (int)MathF.Round(move.Length * Rate) + 1;
        var places = new Vector3[frames * corners.Length];
        for (int frame = 0; frame < frames; frame++)
        {
            var pose = new RigPose(Bones);
            move.Pose(pose, move.Length * frame / (frames - 1));
            for (int i = 0; i < corners.Length; i++) places[(frame * corners.Length) + i] = pose.Carry(weights[i].Bone0, corners[i]);
        }

        var clip = context.Create<DataAsset>("MAnimationData", ("length", (ushort)corners.Length), ("frameCount", frames), ("vs", places));
        clip.Name = name;
        return clip;
    }

    private Mesh Patch()
    {
        float side = Width / 2;
        var patch = new Mesh { Name = "Shade", Vertices = [new(-side, 0, -side), new(-side, 0, side), new(side, 0, side), new(side, 0, -side)] };
        patch.Uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
        patch.Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY];
        var white = (Color32)Color.White;
        patch.Colors = [white, white, white, white];
        patch.SetTriangles([0, 1, 2, 0, 2, 3]);
        return patch;
    }
}
