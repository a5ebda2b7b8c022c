namespace Recipes.Countryside;

/// <summary>A way that leads over the ground or the water: a bridge, a jetty.</summary>
[Record]
public sealed class Span
{
    public Vector2 From;
    public Vector2 To;
    public float Width = 2;

    /// <summary>How high a level way lies over its beginning; 0 for one that leads from ground to ground.</summary>
    public float Above;

    /// <summary>How much higher its middle is than its ends.</summary>
    public float Rise;
}
