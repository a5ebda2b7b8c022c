namespace Nimbrel;

/// <summary>The directory of the game's servers. Queries return an <see cref="ErrorCode"/> at once, and raise an event with the answer.</summary>
public interface IRoutlan
{
    event Action<Result, TreeCollection>? QueryAllEvent;
    event Action<Result, TreeInfo>? QueryTreeEvent;
    event Action<Result, LeafNode>? QueryLeafEvent;

    bool Initialize(RoutlanInitInfo info);

    int QueryAll();

    int QueryTree(int treeId);

    int QueryLeaf(int treeId, int leafId);

    /// <summary>Processes the queries. Call it every frame until the answer has arrived.</summary>
    void Update();

    bool IsConnected();
}

/// <summary>Provides the shared directory of game servers.</summary>
public static class RoutlanFactory
{
    public static IRoutlan CreateInstance() => Routlan.Instance;
}
