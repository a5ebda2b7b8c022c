using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Game;

namespace KX.Manager;

/// <summary>Runs cutscenes for the scripts. Only one is active at a time; others can be prepared, with their models preloaded.</summary>
[Exposed]
public partial class CutsceneManager
{
    private static readonly Vector3 hiddenPosition = new(10_000);

    private readonly Dictionary<string, CutsceneActors> clipCache = [];
    private CutsceneActors? actors;
    private CutsceneCamera? camera;

    /// <summary>The scene settings to which <see cref="skybox"/> belongs. Another scene may be loaded during the cutscene.</summary>
    private RenderSettings? skyOwner;

    /// <summary>What controls the camera in the next cutscene.</summary>
    [Exposed] public CutsceneCameraMode cameraMode { get; set; } = CutsceneCameraMode.PLAYER;

    /// <summary>The scene's own sky, which is restored at the end of the cutscene; null without a cutscene.</summary>
    [Exposed] public Material? skybox { get; set; }

    /// <summary>The root object of the active cutscene.</summary>
    [Exposed] public GameObject? cutsceneRoot => actors?.Root.OrNull();

    /// <summary>The parent objects of preloaded models, by the name of their cutscene.</summary>
    [Exposed] public Dictionary<string, GameObject> preCutsceneRoots => clipCache.ToDictionary(static one => one.Key, static one => one.Value.Root);

    // ---- Start and end ---------------------------------------------------------------------------------------

    /// <summary>
    /// Starts a cutscene, still without actors. An active one is replaced: its actors are destroyed, but camera and sky are only restored after
    /// the new one.
    /// </summary>
    /// <param name="cutsceneName">Not used.</param>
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
        skyOwner!.Sky = skybox;
        (skyOwner, skybox) = (null, null);
        camera?.Dispose();
        camera = null;
    }

    private void KeepSky()
    {
        if (skyOwner != RenderSettings.Current) (skyOwner, skybox) = (RenderSettings.Current, RenderSettings.Current.Sky);
    }

    /// <summary>Creates the parent object for a cutscene's preloaded models. Scripts then load the models.</summary>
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

    // ---- Visibility ------------------------------------------------------------------------------------------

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

    /// <summary>Hides all objects of a layer from a camera, until <see cref="ShowLayer"/> or the end of a cutscene that moves this camera.</summary>
    /// <param name="camera">Null for the hero's camera.</param>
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
