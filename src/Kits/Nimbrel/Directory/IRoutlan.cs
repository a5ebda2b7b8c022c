namespace Nimbrel;

/// <summary>The directory of the game's servers. Queries answer with a code at once, and with an event once the answer is there.</summary>
public interface IRoutlan
{
    event Action<Result, TreeCollection>? QueryAllEvent;
    event Action<Result, TreeInfo>? QueryTreeEvent;
    event Action<Result, LeafNode>? QueryLeafEvent;

    bool Initialize(RoutlanInitInfo info);

    int QueryAll();

    int QueryTree(int treeId);

    int QueryLeaf(int treeId, int leafId);

    /// <summary>Lets the directory work; called in every frame until the answer is there.</summary>
    void Update();

    bool IsConnected();
}

/// <summary>Gives the one directory.</summary>
public static class RoutlanFactory
{
    public static IRoutlan CreateInstance() => Routlan.Instance;
}
