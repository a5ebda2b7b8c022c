using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.People;

/// <summary>A pair of eyes for the bone of the head. They are white, and take the colour that their owner gives them.</summary>
public sealed class Eyes : Recipe<GameObject>
{
    /// <summary>How far behind the face an eye turns, so that it wanders when it does.</summary>
    private const float Depth = 0.03f;

    /// <summary>1 for round ones.</summary>
    public float Openness = 1;

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var eyes = context.CreateObject(nameof(Eyes));

        // The client holds the eyes to some degrees around the half turn.
        var turned = context.CreateObject("Turned", eyes, yaw: 180);
        var mesh = Draw().ToMesh(nameof(Eyes));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            var place = new Vector3(0.036f * side, 1.612f, 0.1f - Depth) - Skeleton.PlaceOf(Skeleton.Head);
            var eye = context.CreateObject(side < 0 ? "Left" : "Right", turned);
            eye.Transform.Position = place;
            eye.Transform.Rotation = Quaternion.Identity;
            var ball = context.CreateObject("Ball", eye);
            ball.Transform.LocalPosition = new Vector3(0, 0, Depth);
            context.AddMesh(ball, mesh, Surface, ShadowCasting.Off);
            context.AddComponent(ball, "MeshRenderInfo");
        }

        return eyes;
    }

    private MeshBuilder Draw()
    {
        var eye = new MeshBuilder();
        Add(Grey(0.9f), new Vector3(0.0115f, 0.0175f * Openness, 0.0046f), default);
        Add(Grey(0.12f), new Vector3(0.0062f, 0.0095f * Openness, 0.003f), new Vector3(0, -0.001f, 0.0026f));

        // A spark, which shines by itself.
        Add(Color.White, new Vector3(0.0028f, 0.0032f, 0.0015f), new Vector3(0.004f, 0.0066f * Openness, 0.0042f), glow: 0.2f);
        return eye;

        static Color Grey(float light) => new(light, light, light);

        void Add(Color color, Vector3 size, Vector3 place, float glow = 0) => eye.Add(new MeshBuilder { Color = color, Glow = glow, Crease = 60 }.Sphere(default, 1, 1).Bend(at => at * size), place);
    }
}
