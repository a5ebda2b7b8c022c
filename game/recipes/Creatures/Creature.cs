using Engine.Graphics;

namespace Recipes.Creatures;

/// <summary>A creature: one skinned mesh, with attachment points for name plates, cameras and hits.</summary>
public abstract class Creature : Recipe<GameObject>
{
    /// <summary>Triangles of the lower level of detail: enough for shadows, and for a creature that is small on the screen.</summary>
    private const int FarTriangles = 500;

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    /// <summary>The skeleton; its first bone is the root.</summary>
    protected abstract Rig Bones { get; }

    /// <summary>Attachment points: name, bone, and position in the rest pose. Most hit effects appear at "HP_body_hit".</summary>
    protected abstract (string Name, string Bone, Vector3 Place)[] Points { get; }

    protected abstract MeshBuilder Shape(Skin skin);

    protected override GameObject Build(RecipeContext context)
    {
        string name = GetType().Name;
        var figure = context.CreateObject(name);
        var bones = Bones.CreateObjects(context, figure);
        var mesh = Shape(new Skin(Bones.Joints)).Occlude(reach: 0.7f, strength: 0.5f, onGround: false).ToMesh(name);
        Simplifier.AddLods(mesh, FarTriangles);
        var body = context.AddSkin(context.CreateObject("Body", figure), mesh, bones);
        body.SharedMaterial = Surface;
        body.RootBone = bones[0].Transform;
        body.OwnBounds = Bounds.FromCenter(default, mesh.Bounds.Size * 1.5f);
        context.AddComponent(body.GameObject, "MeshRenderInfo");
        foreach (var (point, bone, place) in Points)
            context.CreateObject(point, bones[Bones.Find(bone)], place - Bones.PlaceOf(bone));
        return figure;
    }
}
