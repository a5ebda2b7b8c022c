/*
 * Simulates cloud services with answers from data files instead of a server. Directory queries and
 * joining the login queue return at once; the work runs on the task queue, and Answer puts the
 * result into the shared answer queue. The game must then call one of the update methods, which
 * hand all queued answers to its callback on the calling thread. It also has to register its
 * objects by class name beforehand, so that Answer finds the receiver's id. Network state and
 * remote settings are returned directly.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json.Nodes;

namespace Nimbrel.Local;

/// <summary>The local stand-in for the cloud kit, with server directory, login queue and remote settings from files in the
/// packaged folder "kits".</summary>
public sealed partial class LocalCloudKit : INimbrelLibrary
{
    private readonly TaskQueue tasks = new();
    private readonly ConcurrentQueue<(ulong Id, string Method, object[] Arguments)> answers = new();
    /// <summary>
    /// The receiver's id by class name. A class registered again takes over the answers from its
    /// former object.
    /// </summary>
    private readonly ConcurrentDictionary<string, ulong> objects = new();
    private Action<ulong, string, object[]>? callback;
    private Action<int, string>? logger;
    private LogPriority logLevel;
    private Action<int>? networkChanged;
    private int lastNetwork;
    private volatile bool isDirectoryConnected;
    private CancellationTokenSource? waiting;

    // ---- Core ------------------------------------------------------------------------------------------------

    public int nimbrel_init(byte[] info)
    {
        if (logLevel <= LogPriority.Info) logger?.Invoke((int)LogPriority.Info, "The local stand-in for the cloud kit is initialized.");
        return (int)(new InitializeInfo().Decode(info) ? ErrorCode.Success : ErrorCode.InvalidArgument);
    }

    public void nimbrel_setLogLevel(int level) => logLevel = (LogPriority)level;

    public void nimbrel_setCorvaleLogger(Action<int, string> logger) => this.logger = logger;

    public bool nimbrel_switchplugin(string name) => name == NimbrelCommon.PluginName;

    public void nimbrel_setUserInfo(byte[] info)
    {
    }

    public void nimbrel_quit() => nimbrel_queue_exit();

    public void addPlatformObject(ulong id, string className) => objects[className] = id;

    public void removePlatformObject(ulong id)
    {
        // Compares ids, not names: if a class was registered with 5 and then with 7, removing 5
        // leaves the entry for 7. A ConcurrentDictionary allows removal while it is enumerated.
        foreach (var (name, known) in objects)
            if (known == id) objects.TryRemove(name, out _);
        gateways.Remove(id);
    }

    public void setCorvaleSendCallback(Action<ulong, string, object[]> callback) => this.callback = callback;

    // ---- Answers: created on any thread, delivered when the game updates the kit -----------------------------

    private void Answer(string className, string method, ErrorCode code, CorvaleBufferBase? record)
    {
        // Without a record, or if encoding fails, the game gets an empty array. The receiver's id
        // is looked up now, not at delivery, and is 0 for an unregistered class.
        byte[] bytes = record is not null && record.Encode(out byte[]? encoded) ? encoded! : [];
        answers.Enqueue((objects.GetValueOrDefault(className), method, [(int)code, bytes]));
    }

    /// <summary>
    /// Runs until the queue is empty, so answers added by a callback are delivered in the same
    /// call. While no callback is set, answers are taken out and dropped.
    /// </summary>
    private void Deliver()
    {
        while (answers.TryDequeue(out var answer)) callback?.Invoke(answer.Id, answer.Method, answer.Arguments);
    }

    public void tolbase_target_host_enable_ui_update()
    {
    }

    public void tolbase_target_host_update()
    {
        Deliver();
        int network = tolbase_network_GetNetworkState();
        if (network == lastNetwork) return;
        // Stored before the callback runs, so that an update called from within it does not report
        // the same change again.
        lastNetwork = network;
        networkChanged?.Invoke(network);
    }

    public void nimbrel_routlan_update() => Deliver();

    public void nimbrel_queue_update() => Deliver();

    // ---- Directory -------------------------------------------------------------------------------------------

    public bool nimbrel_routlan_initialize(byte[] info)
    {
        tasks.Run(() => isDirectoryConnected = true);
        return new RoutlanInitInfo().Decode(info);
    }

    public bool nimbrel_routlan_isconnected() => isDirectoryConnected;

    /// <summary>
    /// Each property of the file is one tree, with its id as the name. A missing file gives an
    /// empty collection and Success, while the other two queries then answer LeafNotFound.
    /// </summary>
    public int nimbrel_routlan_queryall() => Query("OnQueryAllProc", static trees =>
    {
        var all = new TreeCollection();
        foreach (var (_, nodes) in trees) all.Trees.Add(TreeOf(nodes));
        return all;
    });

    public int nimbrel_routlan_querytree(int treeId) => Query("OnQueryTreeProc", trees => trees[$"{treeId}"] is { } nodes ? TreeOf(nodes) : null);

    /// <summary>
    /// Searches servers only: a category with the same id is no match.
    /// </summary>
    public int nimbrel_routlan_queryleaf(int treeId, int leafId) => Query("OnQueryLeafProc", trees =>
        trees[$"{treeId}"] is { } nodes ? TreeOf(nodes).Nodes.Select(static node => node.Node).OfType<LeafNode>().FirstOrDefault(leaf => leaf.Id == leafId) : null);

    /// <summary>
    /// Returns Success before the file is read, so only the code in the later answer tells whether
    /// something was found.
    /// </summary>
    private int Query(string method, Func<JsonObject, CorvaleBufferBase?> find)
    {
        tasks.Run(() =>
        {
            var found = find(KitFiles.Read("directory.json"));
            Answer(nameof(Routlan), method, found is null ? ErrorCode.LeafNotFound : ErrorCode.Success, found);
        });
        return (int)ErrorCode.Success;
    }

    /// <summary>Converts a flat JSON array of nodes to a directory tree. A node with an address is a server, any other a category.</summary>
    private static TreeInfo TreeOf(JsonNode? nodes)
    {
        var tree = new TreeInfo();
        foreach (var node in nodes!.AsArray()) tree.Nodes.Add(new NodeWrapper(NodeOf(node!)));
        return tree;
    }

    private static TreeNodeBase NodeOf(JsonNode json)
    {
        // A missing or null "url" makes a category, but an empty one still makes a server.
        TreeNodeBase node = (string?)json["url"] is { } url ? new LeafNode { Url = url, Flag = Choice<TreeNodeFlag>(json["flag"]) } : new CategoryNode();
        node.Id = (int)json["id"]!;
        node.ParentId = (int?)json["parent"] ?? 0;
        node.Name = (string?)json["name"] ?? "";
        node.Tag = Choice<TreeNodeTag>(json["tag"]);
        node.CustomData = new RoutlanCustomData
        {
            Attr1 = (int?)json["attr1"] ?? 0,
            Attr2 = (int?)json["attr2"] ?? 0,
            UserData = (string?)json["userdata"] ?? "",
        };
        return node;
    }

    /// <summary>
    /// A missing name gives the enum's zero value. A given one must be a JSON string that
    /// Enum.Parse accepts, in matching case, or the conversion throws.
    /// </summary>
    private static T Choice<T>(JsonNode? name) where T : struct, Enum => name is null ? default : Enum.Parse<T>((string)name!);

    // ---- Queue -----------------------------------------------------------------------------------------------

    public bool nimbrel_queue_initialize(byte[] info) => new QueueInitInfo().Decode(info);

    public bool nimbrel_queue_is_service_enabled() => true;

    public bool nimbrel_queue_join(string zoneId, string queueFlag)
    {
        nimbrel_queue_exit();
        waiting = new CancellationTokenSource();
        // Copied now, since the field may be null or belong to a later join by the time the task
        // runs.
        var leave = waiting.Token;
        tasks.Run(() =>
        {
            var queue = KitFiles.Read("queue.json");
            // Not awaited, so that the task ends at the first real delay instead of lasting as
            // long as the wait. A missing length counts as 0, which admits the player at once.
            _ = Wait((int?)queue["length"] ?? 0, (double?)queue["seconds_each"] ?? 0, leave);
        });
        return true;
    }

    public bool nimbrel_queue_exit()
    {
        if (waiting is null) return false;
        waiting.Cancel();
        waiting = null;
        Answer(nameof(QueueService), "OnQueueStatusProc", ErrorCode.Success, new QueueStatusInfo { Type = QueueStatusType.ExitQueue });
        return true;
    }

    /// <summary>Simulates the login queue: reports the player's position as it moves up, then admits the player.</summary>
    /// <param name="length">The player's first position.</param>
    /// <param name="seconds">The time at each position.</param>
    private async Task Wait(int length, double seconds, CancellationToken leave)
    {
        var joined = DateTime.Now;
        // With length 3 and 2.5 seconds, the game gets positions 3, 2 and 1 with estimates of 8, 5
        // and 3 seconds (7.5, 5 and 2.5 rounded up), and admission after about 7.5 seconds.
        for (int place = length; place > 0; place--)
        {
            var status = new QueueStatusInfo { Type = QueueStatusType.JoinQueue, CurPosition = place, TotalCount = length, EstimatedTime = (int)Math.Ceiling(place * seconds) };
            Answer(nameof(QueueService), "OnQueueStatusProc", ErrorCode.Success, status);
            // Cancelling ends the delay early without an exception, so the token has to be checked
            // afterwards, or a player who left would move up and be admitted.
            await Task.Delay(TimeSpan.FromSeconds(seconds), leave).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            if (leave.IsCancellationRequested) return;
        }

        Answer(nameof(QueueService), "OnQueueFinishedProc", ErrorCode.Success, new QueueFinishedInfo
        {
            Token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16)),
            JoinTime = SecondsOf(joined),
            PassTime = SecondsOf(DateTime.Now),
        });
    }

    /// <summary>
    /// DateTime.Now has the local kind, so DateTimeOffset applies the local offset and the seconds
    /// count in UTC.
    /// </summary>
    private static string SecondsOf(DateTime time) => $"{new DateTimeOffset(time).ToUnixTimeSeconds()}";

    // ---- Network and remote settings -------------------------------------------------------------------------

    public int tolbase_network_GetNetworkState() => (int)(Network.Reachability switch
    {
        Reachability.None => NetworkState.NotReachable,
        Reachability.Mobile => NetworkState.ReachableViaWWAN,
        _ => NetworkState.ReachableViaOthers,
    });

    public byte[] tolbase_network_GetDetailNetworkInfo()
    {
        new DetailNetworkInfo { DetailState = (DetailNetworkState)tolbase_network_GetNetworkState() }.Encode(out byte[]? bytes);
        return bytes!;
    }

    public void tolbase_network_SetNetworkChangedCallback(Action<int> callback)
    {
        networkChanged = callback;
        // Starts from the current state, so that the next update reports only a change since now.
        lastNetwork = tolbase_network_GetNetworkState();
    }

    /// <summary>
    /// The default replaces a missing key or a null only. A value that is present must be of a
    /// fitting JSON type: "5" in quotes throws here.
    /// </summary>
    public int tolbase_remoteconfig_GetInt(string key, int defaultValue) => (int?)Setting(key) ?? defaultValue;

    public long tolbase_remoteconfig_GetLong(string key, long defaultValue) => (long?)Setting(key) ?? defaultValue;

    public bool tolbase_remoteconfig_GetBool(string key, bool defaultValue) => (bool?)Setting(key) ?? defaultValue;

    public double tolbase_remoteconfig_GetDouble(string key, double defaultValue) => (double?)Setting(key) ?? defaultValue;

    public string? tolbase_remoteconfig_GetString(string key) => (string?)Setting(key);

    private static JsonNode? Setting(string key) => KitFiles.Read("remote_settings.json")[key];
}
