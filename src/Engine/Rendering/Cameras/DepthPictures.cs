namespace Engine.Rendering;

/// <summary>What a pipeline keeps of a camera's view beside its colours, for shaders to read. The numbers are stored.</summary>
[Exposed, Flags]
public enum DepthPictures
{
    None = 0,
    Depth = 1,
    DepthAndNormals = 2,
    Motion = 4,
}
