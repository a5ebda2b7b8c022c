using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>Shows its scene in other lights, and gives it back its own.</summary>
public class SceneEffectView : View
{
    /// <summary>That which is shown. A clip may change it meanwhile.</summary>
    public SceneEffectData sceneEffectData = new();
    public SceneEffectData[] sceneEffectDatas = [];

    // For makers: play the clip and the light named here, or give the scene back its own, in the next frame.
    public string animName = "";
    public int index;
    public bool apply;
    public bool revert;

    private IDisposable? cover;
    private bool needUpdate;

    /// <param name="animName">A clip that changes the values of the light; none when it is empty.</param>
    public void PlayEffect(string animName, int index)
    {
        if ((uint)index < (uint)sceneEffectDatas.Length) sceneEffectData = sceneEffectDatas[index];
        needUpdate = animName.Length > 0 && GetComponent<ClipPlayer>()?.Play(animName) == true;
        Apply();
    }

    public void StopEffect()
    {
        needUpdate = false;
        cover?.Dispose();
        cover = null;
    }

    protected override void OnFrame()
    {
        if (apply) PlayEffect(animName, index);
        if (revert) StopEffect();
        (apply, revert) = (false, false);
        if (!needUpdate) return;
        Apply();
        needUpdate = GetComponent<ClipPlayer>() is { IsPlaying: true };
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        StopEffect();
    }

    private void Apply()
    {
        var former = cover;
        cover = WorldLook.Override(sceneEffectData.Look, seconds: 0);
        former?.Dispose();
    }
}
