/*
 * Passes directory queries to Nimbrel.Library and routes the answers to events. A query returns
 * only the library's int; the trees or the server arrive in a callback, which hands the error and
 * the encoded record to Raise with the matching event. Subscribe before querying, or an answer may
 * find no handler.
 */
namespace Nimbrel;

/// <summary>The cloud kit's directory of game servers. Queries are answered by the events.</summary>
public sealed class Routlan : CorvaleObject, IRoutlan
{
    private static Routlan? instance;

    private Routlan()
    {
        Reflectible = true;
        init();
    }

    public static Routlan Instance => instance ??= new Routlan();

    public event Action<Result, TreeCollection>? QueryAllEvent;
    public event Action<Result, TreeInfo>? QueryTreeEvent;
    public event Action<Result, LeafNode>? QueryLeafEvent;

    /// <summary>
    /// If encoding fails, the &amp;&amp; stops before the library call and the result is false, so
    /// bytes is only used after a successful Encode.
    /// </summary>
    public bool Initialize(RoutlanInitInfo info) => info.Encode(out byte[]? bytes) && Nimbrel.Library.nimbrel_routlan_initialize(bytes!);

    public int QueryAll() => Nimbrel.Library.nimbrel_routlan_queryall();

    public int QueryTree(int treeId) => Nimbrel.Library.nimbrel_routlan_querytree(treeId);

    public int QueryLeaf(int treeId, int leafId) => Nimbrel.Library.nimbrel_routlan_queryleaf(treeId, leafId);

    public void Update() => Nimbrel.Library.nimbrel_routlan_update();

    public bool IsConnected() => Nimbrel.Library.nimbrel_routlan_isconnected();

    // ---- Callbacks, which the kit calls by name --------------------------------------------------------------

    private void OnQueryAllProc(int error, byte[] record) => Raise(QueryAllEvent, error, record);

    /// <summary>
    /// Renaming this still compiles, but cuts QueryTreeEvent off from the kit.
    /// </summary>
    private void OnQueryTreeProc(int error, byte[] record) => Raise(QueryTreeEvent, error, record);

    private void OnQueryLeafProc(int error, byte[] record) => Raise(QueryLeafEvent, error, record);
}
