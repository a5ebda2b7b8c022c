namespace DynamicScene;

/// <summary>The things of a level that are there only near the hero, with the grid that says what is near.</summary>
public sealed class SceneObjectsMap : DataAsset
{
    /// <summary>Its south-western corner, and its size from there.</summary>
    public Vector2 mapOffset;
    public Point2 mapSize = new(256, 256);

    /// <summary>The side of a square. Things come when the hero is in theirs or in one beside it.</summary>
    public Point2 cellSize = new(16, 16);

    /// <summary>Whoever is farther away than this from where he was a moment ago has jumped.</summary>
    public Point2 viewCellSize = new(3, 3);

    public BlockObjectInfo[] BlockMap = [];
}

/// <summary>The things of one square.</summary>
[Record]
public sealed class BlockObjectInfo
{
    public List<DynamicObjectInfo> infoList = [];
}

/// <summary>One thing, and how it is placed.</summary>
[Record]
public sealed class DynamicObjectInfo
{
    /// <summary>What kind of thing it is.</summary>
    public int groupId;
    public int objectId;

    /// <summary>Says in which square it is.</summary>
    public Vector3 boundsCenter;
    public Vector3 position;

    /// <summary>In degrees.</summary>
    public Vector3 rotation;
    public Vector3 scale = Vector3.One;
}

/// <summary>The objects that are ready to stand for things of one kind.</summary>
[Record]
public sealed class StaticObjects
{
    public int groupId;
    public List<GameObject?> list = [];

    /// <summary>What more of them are made from when all are in use.</summary>
    public GameObject? template;
}
