namespace DynamicScene;

/// <summary>Describes how a level is split into sub-scenes.</summary>
public sealed class SceneCollection : Behaviour
{
    public string path = "";
    public string[] names = [];
    public int sectionID;
    public int areaID;
    public SceneData[] sceneData = [];
    public SceneData[] symbolSceneData = [];
    public SceneData[] baseSceneData = [];

    /// <summary>Whether the level is split along the x axis. Only for the level tools.</summary>
    public bool xSplitIs = true;
    public bool ySplitIs;
    public bool zSplitIs = true;

    /// <summary>The size of the grid cells along the x axis in metres; 0 for a single cell.</summary>
    public int xSize = 60;
    public int ySize = 60;
    public int zSize = 60;

    /// <summary>The index of the lowest grid cell on the x axis; <see cref="xLimitsy"/> is the highest. Only for the level tools.</summary>
    public int xLimitsx = int.MaxValue;
    public int xLimitsy = int.MinValue;
    public int yLimitsx = int.MaxValue;
    public int yLimitsy = int.MinValue;
    public int zLimitsx = int.MaxValue;
    public int zLimitsy = int.MinValue;

    /// <summary>A display setting of the level tools, as are <see cref="layerNumber"/> and <see cref="color"/>. The game ignores it.</summary>
    public bool collapsed = true;
    public int layerNumber;
    public Color color = Color.Red;

    /// <summary>Copies all values of another level's description except <see cref="collapsed"/> and <see cref="layerNumber"/>.</summary>
    public void Copy(SceneCollection other)
    {
        path = other.path;
        names = other.names;
        sectionID = other.sectionID;
        areaID = other.areaID;
        sceneData = other.sceneData;
        symbolSceneData = other.symbolSceneData;
        baseSceneData = other.baseSceneData;
        (xSplitIs, ySplitIs, zSplitIs) = (other.xSplitIs, other.ySplitIs, other.zSplitIs);
        (xSize, ySize, zSize) = (other.xSize, other.ySize, other.zSize);
        (xLimitsx, xLimitsy) = (other.xLimitsx, other.xLimitsy);
        (yLimitsx, yLimitsy) = (other.yLimitsx, other.yLimitsy);
        (zLimitsx, zLimitsy) = (other.zLimitsx, other.zLimitsy);
        color = other.color;
    }
}
