using KX.Core;

namespace KX.FYScene;

/// <summary>Notifies the scripts when a scene starts and when it is destroyed.</summary>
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
