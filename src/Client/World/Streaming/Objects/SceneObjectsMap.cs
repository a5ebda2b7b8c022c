namespace DynamicScene;

/// <summary>The scene objects of a level that are shown only near the hero, and the grid for finding them.</summary>
public sealed class SceneObjectsMap : DataAsset
{
    /// <summary>The south-western corner of the map, as x and z in metres.</summary>
    public Vector2 mapOffset;

    /// <summary>The size of the map in metres.</summary>
    public Point2 mapSize = new(256, 256);

    /// <summary>The size of a grid cell in metres. Objects are shown when the hero is in their cell or in one beside it.</summary>
    public Point2 cellSize = new(16, 16);

    /// <summary>More metres than this along x or z in one frame count as a teleport of the hero. Only the first component is used.</summary>
    public Point2 viewCellSize = new(3, 3);

    public BlockObjectInfo[] BlockMap = [];
}

/// <summary>The scene objects of one grid cell.</summary>
[Record]
public sealed class BlockObjectInfo
{
    public List<DynamicObjectInfo> infoList = [];
}

/// <summary>A scene object and its placement.</summary>
[Record]
public sealed class DynamicObjectInfo
{
    /// <summary>The type of the object, which determines its pool.</summary>
    public int groupId;
    public int objectId;

    /// <summary>The centre of the object's bounds, which determines its grid cell.</summary>
    public Vector3 boundsCenter;
    public Vector3 position;

    /// <summary>The Euler angles in degrees.</summary>
    public Vector3 rotation;
    public Vector3 scale = Vector3.One;
}

/// <summary>The pool of game objects for the scene objects of one type.</summary>
[Record]
public sealed class StaticObjects
{
    public int groupId;
    public List<GameObject?> list = [];

    /// <summary>The template for further game objects when all are in use; null if no more may be created.</summary>
    public GameObject? template;
}
