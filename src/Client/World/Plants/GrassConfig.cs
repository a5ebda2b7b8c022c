namespace KX;

/// <summary>The grass in one cell of a map.</summary>
[Record]
public struct GrassConfig
{
    /// <summary>0 for no grass.</summary>
    public int id;
    public Vector4 pos;
    public Vector4 color;

    /// <summary>Passed to the shader unchanged.</summary>
    public Vector4 Attribute;
}
