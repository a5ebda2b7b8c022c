namespace DynamicScene;

/// <summary>One sub-scene of a level that is too large to be loaded whole.</summary>
[Record]
public sealed class SceneData
{
    public int id;

    /// <summary>0 comes and goes with the grid cell of the player, 1 is always there, 2 and 3 come and go by distance.</summary>
    public int sceneType;

    public Vector3 TopLeft;
    public Vector3 TopRight;
    public Vector3 BottomLeft;
    public Vector3 BottomRight;

    /// <summary>It stays as it is between the two distances, so that nobody can make it flicker by walking to and fro.</summary>
    public float LoadDistance = 165;
    public float UnLoadDistance = 193;

    public float maxX;
    public float minX;
    public float maxZ;
    public float minZ;

    /// <summary>Its cell in the grid.</summary>
    public int posX;
    public int posY;
    public int posZ;

    /// <summary>The name of its level.</summary>
    public string sceneName = "";
    public string scenePath = "";

    /// <summary>Its topmost object, once it has arrived.</summary>
    [Runtime] public GameObject? sceneGo;

    /// <summary>Somebody has asked for it.</summary>
    [Runtime] public bool loaded;

    public int posXLimitMove;
    public int xDeloadLimit;
    public int posYLimitMove;
    public int yDeloadLimit;
    public int posZLimitMove;
    public int zDeloadLimit;

    /// <summary>How far a place is from the ground that the sub-scene covers; 0 above and below it.</summary>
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
