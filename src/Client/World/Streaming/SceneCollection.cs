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

    /// <summary>The axes along which the level is split, and the size of the grid cells.</summary>
    public bool xSplitIs = true;
    public bool ySplitIs;
    public bool zSplitIs = true;
    public int xSize = 60;
    public int ySize = 60;
    public int zSize = 60;

    /// <summary>The lowest and the highest cell on each axis.</summary>
    public int xLimitsx = int.MaxValue;
    public int xLimitsy = int.MinValue;
    public int yLimitsx = int.MaxValue;
    public int yLimitsy = int.MinValue;
    public int zLimitsx = int.MaxValue;
    public int zLimitsy = int.MinValue;

    /// <summary>Display settings of the tools.</summary>
    public bool collapsed = true;
    public int layerNumber;
    public Color color = Color.Red;

    /// <summary>Copies all values of another split except <see cref="collapsed"/> and <see cref="layerNumber"/>.</summary>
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
