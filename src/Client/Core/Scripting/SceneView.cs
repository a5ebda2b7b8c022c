using KX.Core;

namespace KX.FYScene;

/// <summary>Notifies the scripts in the first frame of a scene and when it is destroyed, by functions of "kx.SceneAdapter".</summary>
public class SceneView : View
{
    private const string LUA_SCENE_MGR_PATH = "kx.SceneAdapter";

    protected override void OnFirstFrame() => facade.CallLua($"{LUA_SCENE_MGR_PATH}.start", this);

    protected override void OnDestroy()
    {
        base.OnDestroy();
        facade.CallLua($"{LUA_SCENE_MGR_PATH}.onDestroy", this);
    }
}
