namespace Engine.Rendering;

/// <summary>The textures that a camera requests from the pipeline besides its colours. The values are stored.</summary>
[Exposed, Flags]
public enum DepthPictures
{
    None = 0,
    Depth = 1,
    DepthAndNormals = 2,
    Motion = 4,
}
