using CustomPipeline;
using Engine.Graphics;

namespace KX;

/// <summary>Finds the volume that the player is in, and applies its lighting.</summary>
internal static class SceneVolumes
{
    private static readonly PropertyId playerPositionId = KeywordStrings.MainPlayerPosition;

    /// <summary>The enabled volumes. Where two overlap, the one that was enabled first applies.</summary>
    private static readonly List<VolumeSceneData> volumeSceneDatas = [];

    /// <summary>The volume whose lighting applies; null outside of all volumes.</summary>
    [BareReference] private static VolumeSceneData? lastVolume;
    private static IDisposable? lightingOverride;
    private static int updatedFrame;

    public static void Add(VolumeSceneData volume) => volumeSceneDatas.Add(volume);

    /// <summary>Removes a volume, and ends its lighting if it was the last one: no update follows.</summary>
    public static void Remove(VolumeSceneData volume)
    {
        volumeSceneDatas.Remove(volume);
        if (volumeSceneDatas.Count == 0) Enter(null);
    }

    /// <summary>Applies the volume at the player's position. Every volume calls this, but only the first call of each frame has an effect.</summary>
    public static void Update()
    {
        if (updatedFrame == Time.FrameCount) return;
        updatedFrame = Time.FrameCount;

        var position = ShaderGlobals.GetVector(playerPositionId).AsVector3();
        VolumeSceneData? chosen = null;
        for (int i = 0; i < volumeSceneDatas.Count && chosen is null; i++)
            if (volumeSceneDatas[i].Contains(position)) chosen = volumeSceneDatas[i];
        Enter(chosen);
    }

    private static void Enter([BareReference] VolumeSceneData? volume)
    {
        if (ReferenceEquals(volume, lastVolume)) return;
        lastVolume = volume;
        var previous = lightingOverride;
        lightingOverride = volume is null ? null : WorldLook.Override(volume.curVariableSceneData, volume.transitionTime);
        previous?.Dispose();
    }
}
