using KX.Manager;

namespace DynamicScene;

/// <summary>Stands on the topmost object of a sub-scene, and tells the streamers when that comes and goes.</summary>
public sealed class SceneSplitInfo : Behaviour
{
    public int id;
    public int sectionID;
    public int areaID;

    protected override void OnAdded() => Streamer.RegisterSceneGameObject(id, sectionID, areaID, GameObject);

    protected override void OnDestroy() => Streamer.UnRegisterSceneGameobject(id, sectionID, areaID);
}
