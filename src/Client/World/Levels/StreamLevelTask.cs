using Framework;

namespace KX.Manager;

/// <summary>Loads a streamed level. Complete when all parts near the player are loaded.</summary>
public class StreamLevelTask : SceneTask
{
    /// <summary>The fraction of the total progress that the level itself makes up, without its sub-scenes.</summary>
    private const float LevelShare = 0.4f;

    public static new StreamLevelTask Create(string path, int mode) => new() { path = path, mode = mode };

    public override float progress =>
        isDone ? 1 : !base.isDone ? LevelShare * base.progress : LevelShare + ((1 - LevelShare) * Streamer.Progress);

    /// <summary>Whether the level and its sub-scenes are loaded. Until the level itself is, the streamers still belong to the previous one.</summary>
    public override bool isDone => base.isDone && (isError || Streamer.IsAllDone);
}
