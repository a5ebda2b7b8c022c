using KX.Manager;

namespace DynamicScene;

/// <summary>Registers the root object of a sub-scene with the streamers while it is loaded.</summary>
public sealed class SceneSplitInfo : Behaviour
{
    public int id;
    public int sectionID;
    public int areaID;

    protected override void OnAdded() => Streamer.RegisterSceneGameObject(id, sectionID, areaID, GameObject);

    protected override void OnDestroy() => Streamer.UnRegisterSceneGameobject(id, sectionID, areaID);
}
