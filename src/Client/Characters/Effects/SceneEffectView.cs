using Engine.Animation;
using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>Lights a scene otherwise for a while, as one of its presets says, and puts back what there was.</summary>
public class SceneEffectView : View
{
    private const string MAIN_LIGHT_NAME = "root/light/mainlight/Directional light";

    /// <summary>The preset in force. Clips beside it may move its values.</summary>
    public SceneEffectData sceneEffectData = new();
    public SceneEffectData[] sceneEffectDatas = [];

    // For makers: play the clip and the preset named here, or put everything back, in the next frame.
    public string animName = "";
    public int index;
    public bool apply;
    public bool revert;

    /// <summary>What the scene itself says. Its flags tell what has been changed since.</summary>
    private SceneEffectData _sceneEffectData = new();
    private ClipPlayer? anim;
    private Light? mainLight;
    private bool needUpdate;
    private bool backuped;

    /// <param name="animName">A clip that moves the values of the preset; empty for none.</param>
    public void PlayEffect(string animName, int index)
    {
        Backup();
        if ((uint)index < (uint)sceneEffectDatas.Length) sceneEffectData = sceneEffectDatas[index];
        if (animName.Length > 0 && anim.OrNull()?.Play(animName) == true) needUpdate = true;
        Apply();
    }

    public void StopEffect()
    {
        Revert();
        needUpdate = false;
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        mainLight = GameObject.Find(MAIN_LIGHT_NAME).OrNull()?.GetComponent<Light>().OrNull() ?? Light.FindSun(LayerMask.All);
        anim = GetComponent<ClipPlayer>();
        Backup();
    }

    protected override void OnLateFrame()
    {
        if (apply)
        {
            Revert();
            PlayEffect(animName, index);
        }

        if (revert) Revert();
        (apply, revert) = (false, false);
        if (needUpdate) Apply();
    }

    private void Backup()
    {
        if (backuped) return;
        backuped = true;
        _sceneEffectData = SceneEffectData.Read(mainLight);
    }

    private void Apply()
    {
        _sceneEffectData.Note(sceneEffectData);
        sceneEffectData.Show(mainLight);
    }

    private void Revert()
    {
        if (backuped) _sceneEffectData.Show(mainLight);
        backuped = false;
    }
}
