using KX.Core;
using KX.FYScene;
using KX.SceneEntry;
using KX.Utility;

namespace KX.Command;

/// <summary>Enters a scene: the first one leads through the boot to the login, all others tell the scripts.</summary>
public class EnterSceneCommand : ICommand
{
    public void Execute(IMessage message)
    {
        if (StartUp.instance.OrNull() is not { } scene) return;
        GameLog.Log($"Entering the scene {scene.GameObject.Scene}.");
        if (scene.IsInitScene()) scene.GameObject.AddComponent<InitSceneEntry>();
        else scene.GameObject.AddComponent<SceneView>();
    }
}
