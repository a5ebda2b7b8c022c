using Engine.Physics;

namespace Recipes.Buildings;

/// <summary>Adds collision walls that stop characters, the camera and teleport skills.</summary>
internal static class Walls
{
    public static void AddWalls(this RecipeContext context, GameObject owner, MeshBuilder body)
    {
        owner.Layer = context.FindLayer("Ground");
        context.AddCollider(owner, body, "Walls");
        var barrier = context.CreateObject("Barrier", owner);
        barrier.Layer = context.FindLayer("StaticWall");
        barrier.AddComponent<MeshCollider>().Mesh = owner.GetComponent<MeshCollider>()!.Mesh;
    }
}
