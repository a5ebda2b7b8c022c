namespace KX;

/// <summary>Enters a scene that knows its ground.</summary>
public class Init : GlobalGenerator
{
    /// <summary>The heights of the ground, and what is shown near the camera.</summary>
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

    /// <summary>The ground counts too when the scene comes beside others.</summary>
    protected override void OnEnterAddtiveScene()
    {
        EnterMap();
        AppFacade.batchManager.StartBatch(GameObject.Scene!);
    }
}
