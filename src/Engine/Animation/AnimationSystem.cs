namespace Engine.Animation;

/// <summary>The animation system: updates all active pose players once a frame.</summary>
internal sealed class AnimationSystem : IParallelWork
{
    private const int PlayersPerRange = 8;

    private static readonly List<PosePlayer> players = [];

    /// <summary>A snapshot of the players for this frame: animation events may disable some and enable others.</summary>
    private readonly List<PosePlayer> playing = [];

    /// <summary>The players of this frame that have many channels. They are updated in parallel.</summary>
    private readonly List<PosePlayer> large = [];

    static AnimationSystem() => GameLoop.Add(FramePhase.Animation, new AnimationSystem().Play);

    public static void Add(PosePlayer player) => players.Add(player);

    public static void Remove(PosePlayer player) => players.Remove(player);

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) Play(large[i]);
    }

    private static void Play(PosePlayer player) => ErrorIsolation.Run(player, static player => player.Play(Time.DeltaTime));

    private void Play()
    {
        playing.AddRange(players);
        foreach (var player in playing)
        {
            if (player.IsLarge) large.Add(player);
            else Play(player);
        }

        Transform.MoveOnAllCores(this, large.Count, PlayersPerRange);
        // Setters of animated members and event handlers can throw. The lists must still be cleared for the next frame.
        foreach (var player in playing)
            if (player.IsPosing) ErrorIsolation.Run(player, static player => player.Move());
        foreach (var player in playing)
            if (player.IsActiveAndEnabled) ErrorIsolation.Run(player, static player => player.RaiseEvents());
        playing.Clear();
        large.Clear();
    }
}
