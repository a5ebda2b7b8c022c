namespace Recipes.Countryside;

/// <summary>Scatters objects over a landscape: woods, boulders, bushes. Each is placed on the ground, with random rotation and size.</summary>
public sealed class Scatter : Recipe<GameObject>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The names of the areas in the plan in which objects are placed. Ignored when <see cref="Outline"/> is set.</summary>
    public string[] Areas = [];
    public Vector2[] Outline = [];

    public ScatterKind[] Kinds = [];

    /// <summary>Minimum distance between two objects, in metres. With clumping, it is smaller in groups and greater between them.</summary>
    public float Spacing = 5;

    /// <summary>How much the objects are clustered: 0 for evenly distributed, 1 for dense groups with clearings between them.</summary>
    public float Clumping = 0.4f;

    public GroundKind[] On = [GroundKind.Meadow];
    public float MostSlope = 38;
    public float FromPaths = 1.6f;

    /// <summary>Maximum distance of the objects from a path, in metres; 0 for any distance.</summary>
    public float NearPaths;
    public float FromWater = 1.2f;

    /// <summary>Maximum depth of the lake where objects are placed, in metres, if <see cref="On"/> contains water.</summary>
    public float Shallow = 0.3f;

    /// <summary>Whether objects are placed on top of the cliffs around the landscape, which can't be reached, instead of on land inside.</summary>
    public bool IsBeyond;

    /// <summary>Circles in which no objects are placed: x and z of the centre, and the radius.</summary>
    public Vector3[] Free = [];

    public int Seed = 1;

    protected override GameObject Build(RecipeContext context)
    {
        if (Kinds.Length == 0 || Areas.Length + Outline.Length == 0) throw new RecipeException("it needs \"kinds\" of objects, and \"areas\" or an \"outline\" to scatter them in.");
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(Spacing);
        var ground = Ground.Of(context, Plan);
        var areas = Outline.Length > 0 ? [new Course(Outline, isClosed: true)] : Array.ConvertAll(Areas, name => ground.Paint.FindArea(name) ?? throw new RecipeException($"{Plan} has no area called {name}."));
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var taken = new NeighbourGrid(Spacing);
        var all = context.CreateObject(nameof(Scatter));
        var bare = new ScatteredObjects(context);
        var edge = areas.SelectMany(static area => area.Points.ToArray()).ToArray();
        var (from, to) = (edge.Aggregate(Vector2.Min), edge.Aggregate(Vector2.Max));
        int throws = (int)((to.X - from.X) * (to.Y - from.Y) / (Spacing * Spacing) * 9);
        for (int i = 0; i < throws; i++)
        {
            var place = new Vector2(dice.Between(from.X, to.X), dice.Between(from.Y, to.Y));
            float crowd = noise.Fractal(new Vector3(place.X, 0, place.Y) / (Spacing * 5), 2) * 2;
            float room = Spacing * (1 - (crowd * Clumping * 0.7f));
            if (crowd < (Clumping * 1.3f) - 1.3f || !Array.Exists(areas, area => area.Contains(place)) || !IsFree(place, ground)) continue;
            var foot = new Vector3(place.X, ground.HeightAt(place), place.Y);
            if (taken.Near(foot, room).MoveNext()) continue;
            taken.Add(i, foot);
            Place(context, all, bare, Choose(dice), foot, ground.NormalAt(place), dice);
        }

        bare.AddTo(all);
        return all;
    }

    private bool IsFree(Vector2 place, Ground ground)
    {
        if (Array.Exists(Free, free => Vector2.Distance(place, new Vector2(free.X, free.Y)) < free.Z)) return false;
        if (IsBeyond ? ground.Relief.BeyondCliffs(place) < 6.5f : ground.Relief.BeyondCliffs(place) > -1.5f) return false;
        if (ground.Relief.Shore.DistanceToBounds(place) == 0 && ground.HeightAt(place) < -Shallow) return false;
        var normal = ground.NormalAt(place);
        return normal.Y >= MathF.Cos(MostSlope * Mathx.DegreesToRadians)
            && Array.IndexOf(On, ground.Paint.KindAt(new Vector3(place.X, ground.HeightAt(place), place.Y), normal)) >= 0
            && ground.Paint.DistanceToPath(place) is var toPath && toPath >= FromPaths && (NearPaths == 0 || toPath <= NearPaths)
            && (Array.IndexOf(On, GroundKind.Water) >= 0 || MathF.Min(ground.Paint.DistanceToStream(place), ground.Relief.Shore.SignedDistance(place)) >= FromWater);
    }

    private ScatterKind Choose(SeededRandom dice)
    {
        float wanted = dice.Between(0, Kinds.Sum(static kind => kind.Share));
        foreach (var kind in Kinds)
            if ((wanted -= kind.Share) <= 0) return kind;
        return Kinds[^1];
    }

    private static void Place(RecipeContext context, GameObject all, ScatteredObjects bare, ScatterKind kind, Vector3 place, Vector3 normal, SeededRandom dice)
    {
        var foot = place - new Vector3(0, kind.Sunk, 0);
        var turn = new Vector3(dice.Between(-kind.Lean, kind.Lean), dice.Between(0f, 360), dice.Between(-kind.Lean, kind.Lean));
        float size = dice.Between(kind.Size.X, kind.Size.Y);
        if (kind.As != ScatterForm.Object) bare.Add(new ScatteredObject(kind, foot, normal, turn, size));
        if (kind.As != ScatterForm.Object && kind.Trunk == 0) return;

        // Instanced and streamed objects need permanent obstacles, or paths would lead through them.
        var thing = context.CreateObject(kind.Name, all, foot);
        thing.Transform.LocalRotation = Mathx.Euler(turn);
        thing.Transform.LocalScale = new Vector3(size);
        kind.Dress(thing, context);
    }
}
