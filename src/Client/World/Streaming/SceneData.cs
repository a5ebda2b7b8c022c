namespace DynamicScene;

/// <summary>One sub-scene of a level that is too large to be loaded whole.</summary>
[Record]
public sealed class SceneData
{
    public int id;

    /// <summary>Determines when the sub-scene is loaded: always (1), by distance and grid cell (0), or only by distance (others).</summary>
    /// <remarks>Without <see cref="KX.Manager.Streamer.UseDistance"/>, all but 1 are loaded by grid cell.</remarks>
    public int sceneType;

    public Vector3 TopLeft;
    public Vector3 TopRight;
    public Vector3 BottomLeft;
    public Vector3 BottomRight;

    /// <summary>The distance from the player up to which the sub-scene is loaded, in metres.</summary>
    public float LoadDistance = 165;

    /// <summary>
    /// The distance at which the sub-scene is unloaded, in metres. Should exceed <see cref="LoadDistance"/>, so that small movements don't load and
    /// unload it repeatedly.
    /// </summary>
    public float UnLoadDistance = 193;

    public float maxX;
    public float minX;
    public float maxZ;
    public float minZ;

    /// <summary>The index of the sub-scene's grid cell on the x axis.</summary>
    public int posX;
    public int posY;
    public int posZ;

    /// <summary>The name of the scene to load, with or without the extension ".scene".</summary>
    public string sceneName = "";
    public string scenePath = "";

    /// <summary>The root object of the loaded scene; null until it is loaded.</summary>
    [Runtime] public GameObject? sceneGo;

    /// <summary>
    /// Whether the sub-scene is loaded, being loaded, or waiting to be loaded. Stays true if loading fails, so that it isn't requested again until it
    /// has been unloaded.
    /// </summary>
    [Runtime] public bool loaded;

    public int posXLimitMove;
    public int xDeloadLimit;
    public int posYLimitMove;
    public int yDeloadLimit;
    public int posZLimitMove;
    public int zDeloadLimit;

    /// <summary>Returns the horizontal distance between a position and the area of the sub-scene; 0 inside it.</summary>
    public float GetDistance(Vector3 position)
    {
        var (x, z) = (position.X, position.Z);
        bool insideX = x >= minX && x <= maxX;
        bool insideZ = z >= minZ && z <= maxZ;
        if (insideX && insideZ) return 0;
        if (insideX) return MathF.Min(MathF.Abs(z - maxZ), MathF.Abs(z - minZ));
        if (insideZ) return MathF.Min(MathF.Abs(x - maxX), MathF.Abs(x - minX));

        var place = new Vector3(x, 0, z);
        return MathF.Sqrt(MathF.Min(
            MathF.Min(Vector3.DistanceSquared(place, TopLeft), Vector3.DistanceSquared(place, TopRight)),
            MathF.Min(Vector3.DistanceSquared(place, BottomLeft), Vector3.DistanceSquared(place, BottomRight))));
    }
}
