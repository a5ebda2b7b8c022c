namespace KX;

/// <summary>The entry component of a scene with terrain, whose data it provides.</summary>
public class Init : GlobalGenerator
{
    /// <summary>The terrain of the scene, and the props that are streamed near the camera.</summary>
    public MapCfgData? mapCfgData;

    protected override void OnAdded()
    {
        mapData = mapCfgData;
        base.OnAdded();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (mapData == mapCfgData) mapData = null;
    }

    /// <summary>Enters the map of this scene after it was loaded in addition to others.</summary>
    protected override void OnEnterAddtiveScene()
    {
        EnterMap();
        AppFacade.batchManager.StartBatch(GameObject.Scene!);
    }
}
