namespace KX;

/// <summary>The ground height at one point of a map.</summary>
[Record]
public struct MapHeightInfo
{
    public int type;
    public float height;
}
