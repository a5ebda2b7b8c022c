/*
 * Builds a fence as one mesh plus one invisible box per field between posts. FindPosts spreads the
 * posts along the course and sets them on the terrain; Build then walks through them, adding each
 * post and the rails and collider back to the one before. All randomness comes from one sequence
 * started by Seed, so the order of the draws is part of the result.
 */
using Engine.Graphics;
using Engine.Physics;

namespace Recipes.Buildings;

/// <summary>A wooden fence that follows the terrain, with uneven rails.</summary>
public sealed class Fence : Recipe<GameObject>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>Points through which the fence runs, in map coordinates (x and z in metres).</summary>
    public Vector2[] Course = [];

    public float Height = 1.05f;
    public float Spacing = 2.1f;
    public int Seed = 1;
    public Color Wood = new(0.55f, 0.45f, 0.34f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var dice = new SeededRandom(Seed);
        var posts = FindPosts(ground);
        var wood = new MeshBuilder { Crease = 20 };
        // The object stands at the foot of the first post, so mesh and colliders use positions
        // relative to posts[0].
        var fence = context.CreateObject(nameof(Fence), position: posts[0]);
        for (int i = 0; i < posts.Length; i++)
        {
            var foot = posts[i] - posts[0];
            var lean = new Vector3(dice.Between(-0.07f, 0.07f), 0, dice.Between(-0.07f, 0.07f));
            wood.Color = dice.Shade(Wood, 0.12f);
            // The post starts 0.4 below the ground, which hides its foot on slopes. Only its top
            // leans, so the foot stays where the rails expect it.
            wood.Beam(foot - new Vector3(0, 0.4f, 0), foot + lean + new Vector3(0, Height * dice.Between(0.95f, 1.1f), 0), 0.13f, 0.13f);
            if (i == 0) continue;
            var before = posts[i - 1] - posts[0];
            foreach (float share in (ReadOnlySpan<float>)[0.45f, 0.84f])
            {
                wood.Color = dice.Shade(Wood, 0.14f);
                // Each end gets its own offset, which makes the rails slant a little.
                wood.Beam(before + Up(share + dice.Between(-0.05f, 0.05f)), foot + Up(share + dice.Between(-0.05f, 0.05f)), 0.06f, 0.12f);
            }

            AddCollider(context, fence, before, foot);
        }

        context.AddMesh(fence, Simplifier.AddTinyLod(wood.RemoveHidden().Occlude(reach: 0.6f, strength: 0.5f, rays: 20, onGround: false).ToMesh(nameof(Fence))), Surface);
        return fence;
    }

    private Vector3 Up(float share) => new(0, Height * share, 0);

    private Vector3[] FindPosts(Ground ground)
    {
        var line = new Course(Course).Points;
        // The number of points serves as the length here, so Spacing holds in metres where points
        // are a metre apart. At least one field gives two posts.
        int fields = Math.Max(1, (int)MathF.Round(line.Length / Spacing));
        var posts = new Vector3[fields + 1];
        for (int i = 0; i <= fields; i++)
        {
            // Integer division picks existing points and hits both ends exactly: 22 points and 10
            // fields give 0, 2, 4 and so on to 18, then 21.
            var place = line[i * (line.Length - 1) / fields];
            posts[i] = new Vector3(place.X, ground.HeightAt(place), place.Y);
        }

        return posts;
    }

    private void AddCollider(RecipeContext context, GameObject fence, Vector3 from, Vector3 to)
    {
        var way = to - from;
        // The yaw turns the box's z axis along the field. It isn't pitched on slopes.
        var part = context.CreateObject("Rail", fence, (from + to) / 2, MathF.Atan2(way.X, way.Z) * Mathx.RadiansToDegrees);
        // The collider stops characters, while the camera can see between the rails.
        part.Layer = context.FindLayer("AirWall");
        var box = part.AddComponent<BoxCollider>();
        box.Center = Up(0.5f);
        // The added rise lets the level box cover both ends: with Height 1.05 and a rise of 0.4,
        // it reaches from the lower foot to 1.45 above it, the top at the higher foot.
        box.Size = new Vector3(0.2f, Height + MathF.Abs(way.Y), new Vector2(way.X, way.Z).Length());
    }
}
