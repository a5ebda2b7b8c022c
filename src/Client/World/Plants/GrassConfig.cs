namespace KX;

/// <summary>The grass in one cell of a map.</summary>
[Record]
public struct GrassConfig
{
    /// <summary>0 for a cell without grass. All other values mean the same.</summary>
    public int id;
    public Vector4 pos;
    public Vector4 color;

    /// <summary>Values for the grass shader, which are passed to it unchanged.</summary>
    public Vector4 Attribute;
}
