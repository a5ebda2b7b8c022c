using Framework;

namespace KX.Manager;

/// <summary>Loads a level that is split. It is done when all that lies near the player is there.</summary>
public class StreamLevelTask : SceneTask
{
    /// <summary>The part of the whole that the level itself makes up, without its sub-scenes.</summary>
    private const float LevelShare = 0.4f;

    public static new StreamLevelTask Create(string path, int mode) => new() { path = path, mode = mode };

    public override float progress =>
        isDone ? 1 : !base.isDone ? LevelShare * base.progress : LevelShare + ((1 - LevelShare) * Streamer.Progress);

    /// <summary>Until the level is there, the streamers that answer are still those of the last one.</summary>
    public override bool isDone => base.isDone && (isError || Streamer.IsAllDone);
}
