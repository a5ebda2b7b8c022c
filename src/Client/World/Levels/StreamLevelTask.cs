using Framework;

namespace KX.Manager;

/// <summary>Loads a streamed level, with its sub-scenes near the player.</summary>
public class StreamLevelTask : SceneTask
{
    /// <summary>The level's own fraction of the total progress. Its sub-scenes make up the rest.</summary>
    private const float LevelShare = 0.4f;

    public static new StreamLevelTask Create(string path, int mode) => new() { path = path, mode = mode };

    public override float progress =>
        isDone ? 1 : !base.isDone ? LevelShare * base.progress : LevelShare + ((1 - LevelShare) * Streamer.Progress);

    /// <summary>
    /// Whether the level has failed, or it and its sub-scenes near the player have finished loading.
    /// </summary>
    /// <remarks>Checks the level first: while it is still loading, the streamers are those of the previous level.</remarks>
    public override bool isDone => base.isDone && (isError || !Streamer.Exists || Streamer.IsAllDone);
}
