namespace KX;

/// <summary>A template that has a place on the map.</summary>
[Record]
public sealed class MapConfig
{
    public string name = "";

    /// <summary>Its placement below its parent.</summary>
    public Vector3 pos;
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 scale = Vector3.One;

    /// <summary>The path of that parent from the top of the map on.</summary>
    public string objPath = "";

    public string prefabPath = "";

    /// <summary>How far it is from what the camera looks at.</summary>
    [Runtime] public float distance;
}
