namespace KX;

/// <summary>What grows in one cell of a map.</summary>
[Record]
public struct GrassConfig
{
    /// <summary>0 where nothing grows.</summary>
    public int id;
    public Vector4 pos;
    public Vector4 color;

    /// <summary>Goes to the shader as it is.</summary>
    public Vector4 Attribute;
}
