namespace Engine.Assets;

/// <summary>A loading or unloading operation whose steps on the main thread are spread over several frames.</summary>
internal interface ILoading
{
    bool IsDone { get; }

    void Advance(LoadBudget budget);
}

/// <summary>Continues the background loading operations in each frame, within a time budget that they share.</summary>
internal static class LoadQueue
{
    private static readonly List<ILoading> running = [];

    static LoadQueue() => GameLoop.Add(FramePhase.Events, RunFrame);

    public static bool IsEmpty => running.Count == 0;

    public static void Add(ILoading loading) => running.Add(loading);

    private static void RunFrame()
    {
        if (running.Count == 0) return;
        var budget = LoadBudget.OfMilliseconds(AssetStore.LoadTimePerFrame);
        int count = running.Count;
        for (int i = 0; i < count && !budget.IsSpent; i++)
            if (!running[i].IsDone) running[i].Advance(budget);
        running.RemoveAll(static loading => loading.IsDone);
    }
}
