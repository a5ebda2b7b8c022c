using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// Controls the camera and its effects during a cutscene, and loads the animation clips that it needs.
public partial class CutsceneManager
{
    private const string PATH_FORMAT_CAMERACLIP = "Adapter/Ani/CameraShake/{0}.anim";

    [Exposed] public const string PATH_FORMAT_CINEMATICCLIP = "Adapter/Ani/Cinematic/{0}.anim";
    [Exposed] public const string PATH_FORMAT_CHARACTERCLIP = "Character/{0}/ani/{0}{1}.fbx";
    [Exposed] public const string PATH_FORMAT_CHARACTER_CLIP_NAME = "{0}{1}";
    [Exposed] public const string PATH_FORMAT_MODELMOVE_CLIP = "Adapter/Ani/ModelMove/{0}.anim";

    /// <summary>The name of the object whose <see cref="SceneEffectView"/> has the scene's alternative lightings.</summary>
    [Exposed] public const string ROOT_NAME = "root";

    // ---- The camera, while the cutscene controls it ----------------------------------------------------------

    [Exposed] public void SetCamera(float[] pos, float[] rot, float fov) => MoveCamera(pos, rot, fov);

    [Exposed] public void MoveCamera(float[] pos, float[] rot, float fov) => Held?.MoveTo(VectorOf(pos), VectorOf(rot), fov);

    [Exposed]
    public void ShakeCamera(bool start, string? anim)
    {
        if (string.IsNullOrEmpty(anim) || Held?.Shaker is not { } shaker) return;
        if (!start) shaker.RemoveClip(anim);
        else if (Load<AnimationClip>(string.Format(PATH_FORMAT_CAMERACLIP, anim)) is { } clip)
        {
            shaker.AddClip(clip, anim);
            shaker.Play(anim);
        }
    }

    private CutsceneCamera? Held
    {
        get
        {
            // The hero may have been created again, together with its camera.
            if (camera is { IsThere: false }) camera = CutsceneCamera.Take() ?? camera;
            return camera is { IsThere: true } ? camera : null;
        }
    }

    private static CameraEffectView? Effects => WorldCamera.Current.OrNull()?.GetComponentInParent<CameraEffectView>();

    [Exposed]
    public void CameraBlur(bool start, string? anim)
    {
        if (start && !string.IsNullOrEmpty(anim)) Effects.OrNull()?.PlayRadialBlur(anim);
    }

    [Exposed] public void StopCameraBlur() => Effects.OrNull()?.KillRadialBlur();

    [Exposed]
    public void CameraColorEffect(bool start, string? anim, string? imageName, float duration)
    {
        if (string.IsNullOrEmpty(anim) || string.IsNullOrEmpty(imageName) || Effects is not { } effects) return;
        if (!start)
        {
            effects.RestoreColorData();
            return;
        }

        effects.BackupColorData();
        effects.PlayColorEffect(anim, imageName, duration);
    }

    // ---- The whole screen ------------------------------------------------------------------------------------

    /// <summary>Fades the screen to a colour and back.</summary>
    /// <param name="maskType">1 for nearly black, otherwise white.</param>
    /// <param name="time">The duration in seconds.</param>
    [Exposed] public void ScreenFlash(int maskType, float time) => Facade.GetManager<IUserInterface>()?.Flash(maskType == 1 ? new Color(0.02f, 0.02f, 0.02f) : Color.White, time);

    /// <summary>Replaces the sky until the cutscene ends; without a cutscene, for good.</summary>
    [Exposed]
    public void ChangeSkyBox(string path)
    {
        if (Load<Material>(path) is not { } sky) return;
        if (actors is not null) KeepSky();
        RenderSettings.Current.Sky = sky;
    }

    /// <summary>Sends a screenshot with the message "CUTSCENE_SHOWCAPTURE", at the end of the frame.</summary>
    /// <param name="start">False to send the message at once, without a screenshot.</param>
    [Exposed]
    public void CaptureScreen(bool start)
    {
        if (start) Facade.GetManager<AsyncRequestManager>().StartRoutine(ScreenCapture.Take(static picture => ShowCapture(picture)));
        else ShowCapture(null);
    }

    private static void ShowCapture(Texture2D? picture) => Facade.instance?.SendMessageCommand("CUTSCENE_SHOWCAPTURE", picture);

    /// <summary>Applies an alternative lighting to the scene.</summary>
    /// <param name="start">False to restore the scene's own lighting.</param>
    /// <param name="proxy">{ clip, index }: the index of the lighting, and the clip that animates it.</param>
    [Exposed]
    public void PlaySceneEffectView(bool start, LuaTable? proxy)
    {
        if (GameObject.Find(ROOT_NAME).OrNull()?.GetComponent<SceneEffectView>() is not { } view) return;
        if (start) view.PlayEffect(proxy?.Get("clip", "") ?? "", proxy?.Get("index", -1) ?? -1);
        else view.StopEffect();
    }

    // ---- Clips and effects -----------------------------------------------------------------------------------

    [Exposed] public AnimationClip? GetCinematicClip(string name) => GetClip(PATH_FORMAT_CINEMATICCLIP, name, nameof(GetCinematicClip));

    [Exposed] public AnimationClip? GetModelMoveClip(string name) => GetClip(PATH_FORMAT_MODELMOVE_CLIP, name, nameof(GetModelMoveClip));

    /// <summary>Loads an animation clip of a character's skeleton; null when it is missing.</summary>
    /// <param name="name">The file's name, without the skeleton's number and the extension. Not used if there is a <paramref name="file"/>.</param>
    /// <param name="file">Replaces <paramref name="name"/>; null or empty to use that.</param>
    [Exposed]
    public AnimationClip? GetCharacterClip(int skeleton, string name, string? file) =>
        Load<AnimationClip>(string.Format(PATH_FORMAT_CHARACTERCLIP, skeleton, string.IsNullOrEmpty(file) ? name : file));

    private static AnimationClip? GetClip(string format, string name, string asked)
    {
        var clip = Load<AnimationClip>(string.Format(format, name));
        if (clip) clip.Name = name;
        else GameLog.LogError($"{name}\n{asked} NULL");
        return clip;
    }

    private static T? Load<T>(string path) where T : EngineObject
    {
        var resources = Facade.GetManager<ResourcesManager>();
        return resources.DisposeOnChangeScene<T>(resources.LoadAsset(path, typeof(T), -1)).OrNull();
    }

    [Exposed]
    public void PlayEffect(GameObject owner, string key, LuaTable proxy)
    {
        var (effects, bones) = (owner.GetOrAddComponent<EffectView>(), owner.GetOrAddComponent<SkeletonView>());
        if (!bones.skeletonRoot) bones.Init(owner.Transform);
        effects.InitEffect(owner.Transform, null, bones.GetBone, null);
        effects.PlayEffect(key, proxy, null);
    }

    [Exposed] public void StopEffect(GameObject owner, string key) => owner.GetComponentInChildren<EffectView>()?.StopEffect(key);
}
