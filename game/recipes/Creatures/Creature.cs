using Engine.Graphics;

namespace Recipes.Creatures;

/// <summary>A creature: one body on a skeleton, with the points that names, cameras and blows look for.</summary>
public abstract class Creature : Recipe<GameObject>
{
    /// <summary>Enough for one as tall as a finger in the picture, and for its shadow.</summary>
    private const int FarTriangles = 500;

    /// <summary>What it is painted with. The colours come from the mesh.</summary>
    public Material? Surface;

    /// <summary>The bones; the first one carries all others.</summary>
    protected abstract Rig Bones { get; }

    /// <summary>Points that hang on bones. Those whose names end in "hit" are where blows land.</summary>
    protected abstract (string Name, string Bone, Vector3 Place)[] Points { get; }

    protected abstract MeshBuilder Shape(Skin skin);

    protected override GameObject Build(RecipeContext context)
    {
        string name = GetType().Name;
        var figure = context.CreateObject(name);
        var bones = Bones.Hang(context, figure);
        var mesh = Shape(new Skin(Bones.Joints)).Occlude(reach: 0.7f, strength: 0.5f, onGround: false).ToMesh(name);
        Simplifier.AddFarForms(mesh, FarTriangles);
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
