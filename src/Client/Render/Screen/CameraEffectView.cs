using System.Collections;
using CustomPipeline;
using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>Full-screen effects of a camera: shake, radial blur and wave. Also sets shader globals for the hero's position and movement.</summary>
/// <remarks>The components for blur and wave, and the animation clips that play them, belong to the camera's prefab.</remarks>
[Exposed]
public class CameraEffectView : View
{
    /// <summary>The distance of the camera's near plane, in metres, except next to a wall.</summary>
    public const float Near = 0.5f;

    /// <summary>Duration of a camera shake, in seconds.</summary>
    private const float ShakeDuration = 0.2f;

    /// <summary>The range of a shake's random offsets for each unit of <see cref="shakeLv"/>, as a fraction of the window's size.</summary>
    private const float shakeDelta = 0.005f;

    private static readonly string[] msgList =
    [
        "HIDE_LOADING_PANEL_PREPARE", "CAMERA_RADIAL_BLUR", "CAMERA_RADIAL_BLUR_LOOP", "CAMERA_RADIAL_BLUR_STOP", "SHOW_SCREEN_EFF_WAVE",
        "ENTER_BOSS_ROOM", "EXIT_BOSS_ROOM", "MAIN_PLAYER_BORN", "MAIN_PLAYER_DEAD", "SWITCH_DEPTH_OF_FILED_TARGET",
        "ENTER_NERA_PREVIOUS_TWO", "OUT_NEAR_PREVIOUS_TWO", "DISABLE_BLOOM", "DISABLE_CMD_SHOT", "CAMERA_SHAKE",
    ];

    private static readonly PropertyId moveAttenID = KeywordStrings.MoveAtten;
    private static readonly PropertyId mainPlayerPositionID = KeywordStrings.MainPlayerPosition;

    private ClipPlayer? cameraEffectAnim;
    private RadialBlurFX? radialBlur;
    private ScreenWave? screenWave;

    private float shakeTime = ShakeDuration;
    private float frameTime;
    private float moveAtten;
    private int seenMove;

    [Exposed] public override string[] messages => msgList;

    [Exposed] public bool editorMode { get; set; }

    [Exposed] public float colorEffectSpeed { get; set; }

    /// <summary>Whether the camera shakes. True starts a short shake, which ends by itself; false restores the full viewport.</summary>
    [Exposed]
    public bool isShake
    {
        get;
        set
        {
            field = value;
            if (value || !targetCamera) return;
            targetCamera.Viewport = new Rect(0, 0, 1, 1);
            (shakeTime, frameTime) = (ShakeDuration, 0);
        }
    }

    [Exposed] public float shakeLv { get; set; } = 3;

    /// <summary>Movements per second of a shake.</summary>
    [Exposed] public float shakeFps { get; set; } = 45;

    public Camera? targetCamera { get; private set; }

    [Exposed]
    public void Initialize()
    {
        targetCamera = GetComponentInChildren<Camera>(includeInactive: true);
        if (!targetCamera) return;
        targetCamera.Near = Near;
        CustomRenderTarget.UseHDR = RenderQuality.GlobalQualityLevel < RenderQuality.Low;
        if (!CustomRenderTarget.Instance) targetCamera.GameObject.AddComponent<CustomRenderTarget>();
        cameraEffectAnim = targetCamera.GetComponent<ClipPlayer>();
        radialBlur = targetCamera.GetComponent<RadialBlurFX>();
        screenWave = targetCamera.GetComponent<ScreenWave>();
    }

    [Exposed] public void SetQuality(int quality) => RenderQuality.GlobalQualityLevel = quality;

    /// <summary>Plays an animation clip of the radial blur by its name. The blur itself is off if the player has disabled such effects.</summary>
    [Exposed]
    public void PlayRadialBlurLoop(string key)
    {
        if (cameraEffectAnim.OrNull()?.GetState(key) is null) return;
        if (radialBlur) radialBlur!.Enabled = StoredSettings.GetInt("qualityEffect", 1) == 1;
        cameraEffectAnim!.Play(key);
    }

    [Exposed]
    public void KillRadialBlurLoop()
    {
        if (radialBlur) radialBlur!.Enabled = false;
        cameraEffectAnim.OrNull()?.Stop();
    }

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        switch (message.name)
        {
            case "HIDE_LOADING_PANEL_PREPARE":
                Facade.GetManager<IUserInterface>()?.ShowChildCanvasAfterLoading();
                break;
            case "CAMERA_RADIAL_BLUR" or "CAMERA_RADIAL_BLUR_LOOP" or "CAMERA_RADIAL_BLUR_STOP":
                message.handled = true;
                break;
            case "SHOW_SCREEN_EFF_WAVE":
                if (screenWave) screenWave!.Enabled = true;
                break;
            case "CAMERA_SHAKE":
                isShake = true;
                break;
        }
    }

    protected override void OnFrame()
    {
        if (isShake && targetCamera) Shake(targetCamera, Time.DeltaTime);
    }

    /// <summary>Sets the shader globals for the hero's position, by now final, and movement: 1 while moving, then fading to 0.</summary>
    protected override void OnLateFrame()
    {
        if (HeroTransforms.Agent.OrNull() is not { } agent) return;
        if (seenMove != agent.Version) (seenMove, moveAtten) = (agent.Version, 1);
        if (moveAtten > 0) moveAtten = Math.Clamp(moveAtten - (2 * Time.DeltaTime), 0, 1);
        ShaderGlobals.SetFloat(moveAttenID, moveAtten);
        ShaderGlobals.SetVector(mainPlayerPositionID, new Vector4(agent.Position, 0));
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ShaderGlobals.SetVector(mainPlayerPositionID, default);
    }

    private void Shake(Camera camera, float seconds)
    {
        shakeTime -= seconds;
        if (shakeTime <= 0)
        {
            isShake = false;
            return;
        }

        frameTime += seconds;
        if (frameTime <= 1 / shakeFps) return;
        frameTime = 0;
        camera.Viewport = Rect.FromMinMax(new Vector2(RandomOffset(), RandomOffset()), Vector2.One);
    }

    private float RandomOffset() => shakeDelta * ((shakeLv * Random.Shared.NextSingle()) - 1);

    // ---- Can be called, but have no effect -------------------------------------------------------------------

    [Exposed]
    public void SetCameraPlugin(LuaTable? config)
    {
    }

    [Exposed]
    public void SetColorGradingData(LuaTable? config)
    {
    }

    [Exposed]
    public void SetBloomData(LuaTable? config)
    {
    }

    public void SetSpecialCameraData(LuaTable? table)
    {
    }

    public void ResetSpecialCameraData()
    {
    }

    [Exposed]
    public void BackupColorData()
    {
    }

    [Exposed]
    public void RestoreColorData()
    {
    }

    [Exposed]
    public void ColorBlendTo(Texture? lutBlendTexture, float blendTimeInSec)
    {
    }

    [Exposed]
    public void ResetColorGrading()
    {
    }

    /// <summary>Has no effect: returns a routine that waits for a frame.</summary>
    [Exposed]
    public IEnumerator LoadLutTexture(string path, Component? colorGrading, bool enable)
    {
        yield return null;
    }

    /// <summary>Has no effect.</summary>
    [Exposed]
    public void SetDepthOfField(View? target, bool changefromDis)
    {
    }

    [Exposed]
    public void InitSceneData()
    {
    }

    [Exposed]
    public void ReSizeScreen()
    {
    }

    [Exposed]
    public void PlayRadialBlur(string key)
    {
    }

    [Exposed]
    public void KillRadialBlur()
    {
    }

    [Exposed]
    public void PlayColorEffect(string key, string imageName, float duration)
    {
    }

    [Exposed]
    public void KillColorEffect()
    {
    }

    [Exposed]
    public void PlayColorEffectLoop(string key, string imageName)
    {
    }

    [Exposed]
    public void KillColorEffectLoop()
    {
    }
}
