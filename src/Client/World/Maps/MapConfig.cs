namespace KX;

/// <summary>The prefab and the placement of a prop on the map.</summary>
[Record]
public sealed class MapConfig
{
    public string name = "";

    /// <summary>The prop's position relative to its parent object, as are rotation and scale.</summary>
    public Vector3 pos;
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 scale = Vector3.One;

    /// <summary>The path of the prop's parent object, relative to the map's root object.</summary>
    public string objPath = "";

    public string prefabPath = "";

    /// <summary>The prop's horizontal distance from the centre of the props that are shown, in metres.</summary>
    [Runtime] public float distance;
}
