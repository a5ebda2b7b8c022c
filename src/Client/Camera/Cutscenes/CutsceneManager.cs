using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Game;

namespace KX.Manager;

/// <summary>Stages cutscenes for the scripts. One is live at a time; others wait on a shelf, with their models loaded ahead.</summary>
[Exposed]
public partial class CutsceneManager
{
    private static readonly Vector3 hiddenPosition = new(10_000);

    private readonly Dictionary<string, CutsceneActors> clipCache = [];
    private CutsceneActors? actors;
    private CutsceneCamera? camera;

    /// <summary>The place whose sky is <see cref="skybox"/>. A scene may lead to another one.</summary>
    private RenderSettings? place;

    /// <summary>Says who leads the camera of the next cutscene.</summary>
    [Exposed] public CutsceneCameraMode cameraMode { get; set; } = CutsceneCameraMode.PLAYER;

    /// <summary>The sky that comes back at the end.</summary>
    [Exposed] public Material? skybox { get; set; }

    /// <summary>What the live cutscene stands below.</summary>
    [Exposed] public GameObject? cutsceneRoot => actors?.Root.OrNull();

    /// <summary>The same for those on the shelf, by their names.</summary>
    [Exposed] public Dictionary<string, GameObject> preCutsceneRoots => clipCache.ToDictionary(static one => one.Key, static one => one.Value.Root);

    // ---- Beginning and end -----------------------------------------------------------------------------------

    /// <summary>Who begins anew has another stage, and the camera is still that which was taken first.</summary>
    [Exposed]
    public void StartCutscene(string? cutsceneName)
    {
        if (actors is null) KeepSky();
        actors?.Dismiss();
        actors = new CutsceneActors("CutsceneRoot", default);
        if (cameraMode == CutsceneCameraMode.PRESET) camera ??= CutsceneCamera.Take();
    }

    [Exposed]
    public void EndCutscene(string? cutsceneName)
    {
        if (actors is null) return;
        actors.Dismiss();
        actors = null;
        place!.Sky = skybox;
        (place, skybox) = (null, null);
        camera?.Dispose();
        camera = null;
    }

    private void KeepSky()
    {
        if (place != RenderSettings.Current) (place, skybox) = (RenderSettings.Current, RenderSettings.Current.Sky);
    }

    /// <summary>Lets models be loaded before their cutscene begins.</summary>
    [Exposed]
    public void StartPreLoad(string cutsceneName)
    {
        if (!clipCache.ContainsKey(cutsceneName)) clipCache[cutsceneName] = new CutsceneActors(cutsceneName, hiddenPosition);
    }

    [Exposed]
    public void EndPreLoad(string cutsceneName)
    {
        if (clipCache.Remove(cutsceneName, out var waiting)) waiting.Dismiss();
    }

    // ---- Who is seen -----------------------------------------------------------------------------------------

    [Exposed] public void HideMainPlayer(Camera? camera) => HideLayer(Const.LayerDefine.LAYER_MAIN_PLAYER, camera);

    [Exposed] public void RestoreMainPlayer(Camera? camera) => ShowLayer(Const.LayerDefine.LAYER_MAIN_PLAYER, camera);

    [Exposed] public void HideOtherPlayers(Camera? camera) => HideLayer(Const.LayerDefine.LAYER_PLAYER, camera);

    [Exposed] public void RestoreOtherPlayers(Camera? camera) => ShowLayer(Const.LayerDefine.LAYER_PLAYER, camera);

    [Exposed]
    public void HideAllPlayers(Camera? camera)
    {
        HideMainPlayer(camera);
        HideOtherPlayers(camera);
    }

    [Exposed]
    public void RestoreAllPlayers(Camera? camera)
    {
        RestoreMainPlayer(camera);
        RestoreOtherPlayers(camera);
    }

    [Exposed] public void HideAllNPC(Camera? camera) => HideLayer(Const.LayerDefine.LAYER_NPC, camera);

    [Exposed] public void RestoreAllNPC(Camera? camera) => ShowLayer(Const.LayerDefine.LAYER_NPC, camera);

    /// <param name="camera">That of the world when it is left out.</param>
    [Exposed]
    public void HideLayer(int layer, Camera? camera)
    {
        if (ShownBy(camera) is { } shown) shown.CullingMask &= ~(1 << layer);
    }

    [Exposed]
    public void ShowLayer(int layer, Camera? camera)
    {
        if (ShownBy(camera) is { } shown) shown.CullingMask |= 1 << layer;
    }

    [Exposed] public void SetEntityVisible(Entites.Entity? entity, bool visible) => entity.OrNull()?.GameObject.SetActive(visible);

    private static Camera? ShownBy(Camera? camera) => camera.OrNull() ?? WorldCamera.Current.OrNull() ?? Camera.Main;
}
