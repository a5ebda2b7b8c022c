using CustomPipeline;
using Engine.Graphics;

namespace KX;

/// <summary>Finds the box that the player stands in, and has the world look as it wants.</summary>
internal static class SceneVolumes
{
    private static readonly PropertyId playerPositionId = KeywordStrings.MainPlayerPosition;

    /// <summary>Those at work. Where two overlap, the older one counts.</summary>
    private static readonly List<VolumeSceneData> volumeSceneDatas = [];

    /// <summary>Where the player was last; a box that is gone since counts as left.</summary>
    [BareReference] private static VolumeSceneData? lastVolume;
    private static IDisposable? cover;
    private static int updatedFrame;

    public static void Add(VolumeSceneData volume) => volumeSceneDatas.Add(volume);

    /// <summary>Without any box nobody would notice that the last one is gone.</summary>
    public static void Remove(VolumeSceneData volume)
    {
        volumeSceneDatas.Remove(volume);
        if (volumeSceneDatas.Count == 0) Enter(null);
    }

    /// <summary>Called by every box, and done for the first one of each frame.</summary>
    public static void Update()
    {
        if (updatedFrame == Time.FrameCount) return;
        updatedFrame = Time.FrameCount;

        var place = ShaderGlobals.GetVector(playerPositionId).AsVector3();
        VolumeSceneData? chosen = null;
        for (int i = 0; i < volumeSceneDatas.Count && chosen is null; i++)
            if (volumeSceneDatas[i].Contains(place)) chosen = volumeSceneDatas[i];
        Enter(chosen);
    }

    private static void Enter([BareReference] VolumeSceneData? volume)
    {
        if (ReferenceEquals(volume, lastVolume)) return;
        lastVolume = volume;
        var former = cover;
        cover = volume is null ? null : WorldLook.Override(volume.curVariableSceneData, volume.transitionTime);
        former?.Dispose();
    }
}
