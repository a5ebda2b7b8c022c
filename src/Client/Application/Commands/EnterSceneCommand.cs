using KX.Core;
using KX.FYScene;
using KX.SceneEntry;
using KX.Utility;

namespace KX.Command;

/// <summary>Enters a scene: starts the boot sequence in the first one; in any other, notifies the scripts.</summary>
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
