using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>Applies alternative lightings to the current scene, and restores the original one.</summary>
public class SceneEffectView : View
{
    /// <summary>The alternative lighting that <see cref="PlayEffect"/> applies. An animation clip can change its values.</summary>
    public SceneEffectData sceneEffectData = new();
    public SceneEffectData[] sceneEffectDatas = [];

    // Designers set these fields to try a lighting: "apply" calls PlayEffect with the animation clip animName and the index, "revert" StopEffect.
    public string animName = "";
    public int index;
    public bool apply;
    public bool revert;

    private IDisposable? lightingOverride;
    private bool needUpdate;

    /// <summary>Applies an alternative lighting until <see cref="StopEffect"/>.</summary>
    /// <param name="index">The index in <see cref="sceneEffectDatas"/>. Any other value applies <see cref="sceneEffectData"/> again.</param>
    /// <param name="animName">An animation clip that changes the values of the lighting; empty for none.</param>
    public void PlayEffect(string animName, int index)
    {
        if ((uint)index < (uint)sceneEffectDatas.Length) sceneEffectData = sceneEffectDatas[index];
        needUpdate = animName.Length > 0 && GetComponent<ClipPlayer>()?.Play(animName) == true;
        Apply();
    }

    public void StopEffect()
    {
        needUpdate = false;
        lightingOverride?.Dispose();
        lightingOverride = null;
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
        var previous = lightingOverride;
        lightingOverride = WorldLook.Override(sceneEffectData.Look, seconds: 0);
        previous?.Dispose();
    }
}
