using Engine.Graphics;

namespace Recipes.Smithy;

/// <summary>A weapon. It is built upright, with its grip at the origin and its edge towards +x.</summary>
/// <remarks>
/// A weapon has a child object for each attachment point where a character can carry it, such as "HP_right_hand". The child has the pose of
/// the weapon at that point.
/// </remarks>
public abstract class Weapon : Recipe<GameObject>
{
    /// <summary>The direction from the wrist to the fingers of the right hand, in the rest pose.</summary>
    private static readonly Vector3 hand = Vector3.Normalize(new Vector3(0.63f, -0.78f, 0));

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    protected static Color Iron => new(0.36f, 0.4f, 0.47f);

    protected static Color Brass => new(0.72f, 0.52f, 0.24f);

    protected static Color Leather => new(0.36f, 0.22f, 0.15f);

    protected static Color Wood => new(0.42f, 0.29f, 0.19f);

    /// <summary>A new mesh builder for glowing parts, in the colour of the lanterns.</summary>
    protected static MeshBuilder Lamplight => new() { Color = new(1, 0.6f, 0.13f), Glow = 0.35f, Crease = 0 };

    /// <summary>The middle of the blade in the weapon's space, where effects can be attached.</summary>
    protected abstract Vector3 BladeMiddle { get; }

    /// <summary>Direction of the weapon in a lowered hand: 0 points forward, 1 up along the arm, values between are interpolated.</summary>
    protected virtual float Raised => 0.15f;

    /// <summary>Distance from the shoulder down to the grip of a weapon on the back, in metres.</summary>
    protected virtual float Lowered => 0;

    /// <summary>Whether the weapon's head points up on the back, instead of the grip.</summary>
    protected virtual bool HangsUpright => false;

    protected abstract MeshBuilder Forge();

    protected override GameObject Build(RecipeContext context)
    {
        string name = GetType().Name;
        var weapon = context.CreateObject(name);
        var body = context.CreateObject("Body", weapon);
        context.AddMesh(body, Forge().Occlude(reach: 0.2f, strength: 0.4f, onGround: false).ToMesh(name), Surface);
        context.AddComponent(body, "MeshRenderInfo", ("meshType", "Weapons"));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            var down = hand * new Vector3(side, 1, 0);
            Hang(side < 0 ? "HP_left_hand" : "HP_right_hand", default, Vector3.Lerp(Vector3.UnitZ, -down, Raised), down);
        }

        // Over a cloak, or close to the back without one.
        Vector3 over = new(-0.55f, -0.83f, -0.06f), close = new(-0.55f, -0.83f, -0.02f);
        var edge = new Vector3(-0.83f, 0.55f, 0);
        float turn = HangsUpright ? -1 : 1;
        Hang("HP_hang_back", new Vector3(0.2f, 0.3f, -0.07f) + (over * Lowered), over * turn, edge * turn);
        Hang("HP_hang_shirt", new Vector3(0.2f, 0.3f, -0.025f) + (close * Lowered), close * turn, edge * turn);
        Hang("HP_hang_saddle", new Vector3(-0.05f, 0.05f, 0.1f), new Vector3(-0.1f, -0.5f, -0.86f), new Vector3(0, -0.86f, 0.5f));
        context.CreateObject("Hp_Effect_Hang", weapon, BladeMiddle);
        return weapon;

        void Hang(string place, Vector3 offset, Vector3 along, Vector3 edge) =>
            context.CreateObject(place, weapon, offset).Transform.LocalRotation = Mathx.LookRotation(Vector3.Cross(edge, along), along);
    }
}
