using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A pine: a slightly bent trunk under tiers of drooping branches.</summary>
public sealed class PineTree : Recipe<Mesh>
{
    public float Height = 7;

    /// <summary>Length of the lowest branches, as a fraction of the height.</summary>
    public float Spread = 0.27f;

    /// <summary>Height at which the branches begin, as a fraction of the tree's height.</summary>
    public float Clear = 0.2f;

    public int Tiers = 6;

    /// <summary>Average number of branches in a tier.</summary>
    public int Branches = 8;

    /// <summary>Whether to create the simpler mesh for a lower level of detail (LOD) or the shadow: without undersides, with a short trunk.</summary>
    public bool IsSimple;

    public int Seed = 1;
    public Color Needles = new(0.22f, 0.42f, 0.24f);
    public Color Bark = new(0.36f, 0.26f, 0.18f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var lean = new Vector3(dice.Between(-0.04f, 0.04f), 0, dice.Between(-0.04f, 0.04f)) * Height;
        Vector3 Along(float share) => new Vector3(0, Height * share, 0) + (lean * share * share);

        var tree = new MeshBuilder { Color = Bark };
        if (IsSimple) tree.Sweep([Along(-0.03f), Along(0.3f)], [Height * 0.024f, Height * 0.02f], sides: 3);
        else tree.Sweep([Along(-0.03f), Along(0.03f), Along(0.5f), Along(0.95f)], [Height * 0.035f, Height * 0.024f, Height * 0.014f, 0], sides: 7);
        for (int tier = 0; tier < Tiers; tier++)
        {
            float share = tier / (float)Tiers;
            float reach = Height * Spread * MathF.Pow(1 - share, 0.8f);
            tree.Add(BuildTier(reach, Height * 1.15f / Tiers, dice), Along(Clear + (share * (0.92f - Clear))), dice.Between(0f, 360));
        }

        return tree.Occlude(reach: Height * 0.25f, strength: 0.6f).ToMesh();
    }

    /// <summary>Builds a tier: a star of branches around the trunk, with hanging, lighter tips.</summary>
    /// <param name="reach">Average length of the branches.</param>
    /// <param name="height">Height of the tier's top above its origin.</param>
    private MeshBuilder BuildTier(float reach, float height, SeededRandom dice)
    {
        var tier = new MeshBuilder { Crease = 25 };
        int branches = dice.Between(Branches - 1, Branches + 1);
        var (tips, notches) = (new Vector3[branches], new Vector3[branches]);
        for (int i = 0; i < branches; i++)
        {
            float turn = (i + dice.Between(-0.15f, 0.15f)) * MathF.Tau / branches;
            float length = reach * dice.Between(0.85f, 1.12f);
            tips[i] = new Vector3(MathF.Cos(turn) * length, -length * dice.Between(0.25f, 0.4f), MathF.Sin(turn) * length);
            turn += MathF.PI / branches;
            notches[i] = new Vector3(MathF.Cos(turn), -0.12f, MathF.Sin(turn)) * reach * 0.62f;
        }

        var (top, under) = (new Vector3(0, height, 0), new Vector3(0, height * 0.12f, 0));
        for (int i = 0; i < branches; i++)
        {
            tier.Color = dice.Shade(Needles, 0.12f);
            var (tip, left, right) = (tips[i], notches[(i + branches - 1) % branches], notches[i]);
            tier.Triangle(top, tip, left).Triangle(top, right, tip);
            if (!IsSimple) tier.Triangle(under, left, tip).Triangle(under, tip, right);
        }

        return tier.Paint((place, _, color) =>
            Color.Lerp(color, new Color(0.56f, 0.68f, 0.36f), 0.45f * MathF.Pow(new Vector2(place.X, place.Z).Length() / reach, 2)));
    }
}
