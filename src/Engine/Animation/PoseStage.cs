namespace Engine.Animation;

/// <summary>Runs all pose players of the game, once a frame.</summary>
internal sealed class PoseStage : IParallelWork
{
    private const int PlayersPerRange = 8;

    private static readonly List<PosePlayer> players = [];

    /// <summary>Those of this frame: code that a clip calls may switch some off and bring in others.</summary>
    private readonly List<PosePlayer> playing = [];
    private readonly List<PosePlayer> posing = [];

    /// <summary>Those of them whose poses are worth the time that other cores take to wake up.</summary>
    private readonly List<PosePlayer> large = [];

    static PoseStage() => GameLoop.Add(FramePhase.Animation, new PoseStage().Play);

    public static void Enter(PosePlayer player) => players.Add(player);

    public static void Leave(PosePlayer player) => players.Remove(player);

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) large[i].Pose();
    }

    private void Play()
    {
        playing.AddRange(players);
        foreach (var player in playing)
        {
            if (!player.IsActiveAndEnabled) continue;
            Guarded.Run(player, static player => player.Advance(Time.DeltaTime));
            if (!player.IsPosing) continue;
            posing.Add(player);
            if (player.IsLarge) large.Add(player);
            else Guarded.Run(player, static player => player.Pose());
        }

        Transform.MoveOnAllCores(this, large.Count, PlayersPerRange);
        // Members that clips move and listeners are code of others, too: what fails there must not leave this frame's players behind for the next.
        foreach (var player in posing) Guarded.Run(player, static player => player.Move());
        foreach (var player in playing)
            if (player.IsActiveAndEnabled) Guarded.Run(player, static player => player.Tell());
        playing.Clear();
        posing.Clear();
        large.Clear();
    }
}
