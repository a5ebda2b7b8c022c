using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>What a camera does to the whole picture: it trembles, blurs, and tells shaders where the hero is.</summary>
[Exposed]
public class CameraEffectView : View
{
    private static readonly PropertyId mainPlayerPositionID = KeywordStrings.MainPlayerPosition;

    [Exposed] public bool editorMode { get; set; }

    [Exposed] public float colorEffectSpeed { get; set; }

    [Exposed] public bool isShake { get; set; }

    [Exposed] public float shakeLv { get; set; } = 3;

    [Exposed] public float shakeFps { get; set; } = 45;

    public Camera? targetCamera { get; private set; }

    [Exposed] public void Initialize() => targetCamera = GetComponentInChildren<Camera>(includeInactive: true);

    protected override void OnLateFrame()
    {
        if (HeroPlace.Agent.OrNull() is { } hero) ShaderGlobals.SetVector(mainPlayerPositionID, new Vector4(hero.Position, 0));
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ShaderGlobals.SetVector(mainPlayerPositionID, default);
    }

    [Exposed]
    public void SetQuality(int quality)
    {
    }

    [Exposed]
    public void PlayRadialBlurLoop(string key)
    {
    }

    [Exposed]
    public void KillRadialBlurLoop()
    {
    }

    // ---- Accepted, and without effect ------------------------------------------------------------------------

    [Exposed]
    public void SetCameraPlugin(LuaTable config)
    {
    }

    public void SetSpecialCameraData(LuaTable table)
    {
    }

    public void ResetSpecialCameraData()
    {
    }

    [Exposed]
    public void ColorBlendTo(Texture lutBlendTexture, float blendTimeInSec)
    {
    }

    [Exposed]
    public void ResetColorGrading()
    {
    }

    /// <param name="target">Who stays sharp; null for all.</param>
    [Exposed]
    public void SetDepthOfField(View? target, bool changefromDis)
    {
    }
}
