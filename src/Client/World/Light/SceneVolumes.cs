using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>Moves the light and the fog of the scene to those of the box that the player stands in, and back when he has left all.</summary>
internal static class SceneVolumes
{
    private static readonly PropertyId playerPositionId = KeywordStrings.MainPlayerPosition;

    /// <summary>Those at work. Where two overlap, the older one counts.</summary>
    private static readonly List<VolumeSceneData> volumeSceneDatas = [];

    private static LitScene? scene;

    /// <summary>What the scene had before any box changed it.</summary>
    private static VariableSceneData globalData;

    /// <summary>Where the player was last; a box that is gone since counts as left.</summary>
    [BareReference] private static VolumeSceneData? lastVolume;
    private static VariableSceneData toData;
    private static float volumeChangeProgress_total;
    private static float volumeChangeProgress_now;
    private static bool isChanging;
    private static int updatedFrame;

    public static void Add(VolumeSceneData volume) => volumeSceneDatas.Add(volume);

    /// <summary>Without any box nobody would lead the way back, so the last one takes its light along.</summary>
    public static void Remove(VolumeSceneData volume)
    {
        volumeSceneDatas.Remove(volume);
        if (volumeSceneDatas.Count == 0) Leave();
    }

    /// <summary>Called by every box, and done for the first one of each frame.</summary>
    public static void Update()
    {
        if (updatedFrame == Time.FrameCount) return;
        updatedFrame = Time.FrameCount;

        if (scene is null || scene.Settings != RenderSettings.Current || scene.Data != GlobalSceneData.Instance) Enter();
        Choose();
        if (isChanging) Blend();
    }

    private static void Enter()
    {
        Leave();
        var first = volumeSceneDatas[0];
        var data = GlobalSceneData.Instance.OrNull();
        scene = new LitScene(first.sceneLight.OrNull() ?? data?.shadowLight, first.charactorLight, RenderSettings.Current, data);
        globalData = scene.Read();
    }

    /// <summary>Gives the scene back what it had.</summary>
    private static void Leave()
    {
        if (lastVolume is not null || isChanging) scene?.Show(globalData);
        (scene, lastVolume, isChanging) = (null, null, false);
    }

    private static void Choose()
    {
        var place = ShaderGlobals.GetVector(playerPositionId).AsVector3();
        VolumeSceneData? chosen = null;
        for (int i = 0; i < volumeSceneDatas.Count && chosen is null; i++)
            if (volumeSceneDatas[i].Contains(place)) chosen = volumeSceneDatas[i];
        if (ReferenceEquals(chosen, lastVolume)) return;

        toData = chosen is null ? globalData : chosen.curVariableSceneData;
        volumeChangeProgress_total = (chosen ?? lastVolume)!.transitionTime;
        volumeChangeProgress_now = 0;
        lastVolume = chosen;
        isChanging = true;
    }

    /// <summary>Each step goes from what is there now, so that it joins in with whatever else changes the light.</summary>
    private static void Blend()
    {
        volumeChangeProgress_now += Time.DeltaTime;
        float t = volumeChangeProgress_total > 0 ? volumeChangeProgress_now / volumeChangeProgress_total : 1;
        scene!.Show(VariableSceneData.Lerp(scene.Read(), toData, t));
        isChanging = t < 1;
    }
}
