namespace KX;

/// <summary>The ground at one point of a map.</summary>
[Record]
public struct MapHeightInfo
{
    public int type;
    public float height;
}
