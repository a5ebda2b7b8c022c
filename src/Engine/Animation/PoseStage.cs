namespace Engine.Animation;

/// <summary>Runs all pose players of the game, once a frame.</summary>
internal sealed class PoseStage : IParallelWork
{
    private const int PlayersPerRange = 8;

    private static readonly List<PosePlayer> players = [];

    /// <summary>Those of this frame: code that a clip calls may switch some off and bring in others.</summary>
    private readonly List<PosePlayer> playing = [];

    /// <summary>Those of them that are worth the time other cores take to wake up.</summary>
    private readonly List<PosePlayer> large = [];

    static PoseStage() => GameLoop.Add(FramePhase.Animation, new PoseStage().Play);

    public static void Enter(PosePlayer player) => players.Add(player);

    public static void Leave(PosePlayer player) => players.Remove(player);

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) Play(large[i]);
    }

    private static void Play(PosePlayer player) => Guarded.Run(player, static player => player.Play(Time.DeltaTime));

    private void Play()
    {
        playing.AddRange(players);
        foreach (var player in playing)
        {
            if (player.IsLarge) large.Add(player);
            else Play(player);
        }

        Transform.MoveOnAllCores(this, large.Count, PlayersPerRange);
        // Members that clips move and listeners are code of others, too: what fails there must not leave this frame's players behind for the next.
        foreach (var player in playing)
            if (player.IsPosing) Guarded.Run(player, static player => player.Move());
        foreach (var player in playing)
            if (player.IsActiveAndEnabled) Guarded.Run(player, static player => player.Tell());
        playing.Clear();
        large.Clear();
    }
}
