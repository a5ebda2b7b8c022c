namespace Crafts.Landscape;

/// <summary>A level designer's plan of a landscape. Positions are x and z in metres, from the south-western corner of the playable area.</summary>
[Record]
public sealed class LandPlan
{
    /// <summary>Side of the square playable area, in metres.</summary>
    public float Size = 256;

    /// <summary>Width of the scenery around the playable area, in metres.</summary>
    public float Margin = 24;

    public int Seed = 1;

    /// <summary>The spot heights from which the hills are interpolated: [x, height, z]. Fewer than three are ignored.</summary>
    public Vector3[] Heights = [];

    /// <summary>Height of the random bumps, in metres.</summary>
    public float Roughness = 0.35f;

    public CliffPlan Cliffs = new();
    public LakePlan Lake = new();
    public WayPlan[] Streams = [];
    public WayPlan[] Paths = [];

    /// <summary>Level areas: for houses, squares, towers.</summary>
    public PlatformPlan[] Platforms = [];

    /// <summary>Areas with a colour of their own: fields, the floor of woods.</summary>
    public AreaPlan[] Areas = [];

    public LandColors Colors = new();
}

/// <summary>The cliffs around the landscape, which players can't climb.</summary>
[Record]
public sealed class CliffPlan
{
    /// <summary>The closed line along the foot of the cliffs.</summary>
    public Vector2[] Foot = [];

    public float Height = 9;
}

/// <summary>A lake, with its surface at height 0.</summary>
[Record]
public sealed class LakePlan
{
    public Vector2[] Shore = [];
    public float Depth = 3;
}

/// <summary>A path, or a stream from its source to its mouth.</summary>
[Record]
public sealed class WayPlan
{
    public string Name = "";
    public Vector2[] Course = [];
    public float Width = 2;
}

[Record]
public sealed class PlatformPlan
{
    public Vector2 At;
    public float Radius = 5;

    /// <summary>The height of the level area, in metres; null for the height of the hills at its centre.</summary>
    public float? Height;
}

[Record]
public sealed class AreaPlan
{
    public string Name = "";
    public Vector2[] Outline = [];
    public Color Color = Color.White;

    /// <summary>Distance on both sides of the outline over which the colour fades into the surroundings, in metres; 0 for a sharp edge.</summary>
    public float Fade;
}

[Record]
public sealed class LandColors
{
    public Color Meadow = new(0.55f, 0.64f, 0.3f);
    public Color DryMeadow = new(0.72f, 0.69f, 0.37f);
    public Color LushMeadow = new(0.38f, 0.55f, 0.3f);
    public Color Path = new(0.79f, 0.67f, 0.47f);
    public Color Sand = new(0.84f, 0.76f, 0.57f);
    public Color LakeBed = new(0.36f, 0.5f, 0.47f);
    public Color Rock = new(0.6f, 0.57f, 0.56f);
    public Color DarkRock = new(0.44f, 0.43f, 0.47f);
}
