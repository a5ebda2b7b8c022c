/*
 * Requests the tree of game servers from a directory service and stores it in ServerDirectory.
 * Init comes first: it creates and configures the connection object and sends a query.
 * UpdateMethod repeats the query until QueryTreeEvent accepts an answer, sorts its nodes into
 * servers and categories, and notifies the scripts. The flag isGetDir links them: Init clears it,
 * an accepted answer sets it, and while it is set, polling stops and further answers are ignored.
 */
using System.Globalization;
using System.Net;
using KX.Const;
using KX.Manager;
using KX.Utility;
using Nimbrel;
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Fetches the list of game servers after every login.</summary>
public sealed class VantkitModuleDir : VantkitModuleBase
{
    private const double SecondsBetweenQueries = 1;

    private IRoutlan? routlan;
    private double nextQuery;

    /// <summary>Whether the list of game servers has arrived since the last login.</summary>
    private bool isGetDir;

    public void Init(VantkitLoginRet result)
    {
        // The object is created and subscribed to once and reused at later logins; subscribing at
        // every login would handle each answer several times.
        if (routlan is null)
        {
            routlan = RoutlanFactory.CreateInstance();
            routlan.QueryTreeEvent += QueryTreeEvent;
            routlan.QueryLeafEvent += QueryLeafEvent;
        }

        // Without this reset, a second login would neither poll nor accept an answer, and the list
        // of the previous login would stay.
        isGetDir = false;
        var settings = ClientSettings.Current;
        string url = WendrelGlobalConf.IsReleased ? settings.DirectoryHost : settings.DirectoryPreReleaseHost;
        routlan.Initialize(new RoutlanInitInfo
        {
            Url = url,
            OpenID = result.OpenId ?? "",
            EnableManualUpdate = WendrelGlobalConf.EnableManualUpdate,
            MaxIdleTime = WendrelGlobalConf.MaxIdleTime,
        });
        GameLog.Log($"VantkitModuleDir.Init OpenId:{result.OpenId}");
        GameLog.Log($"VantkitModuleDir.Init Url:{url}");
        QueryTree();
    }

    /// <summary>
    /// Until the list of game servers has arrived, updates the directory service, and requests the list every second. Call it every frame.
    /// </summary>
    public void UpdateMethod()
    {
        if (routlan is null || isGetDir) return;
        routlan.Update();
        // After a query at 10.0 seconds, the next one goes out in the first frame from 11.0 on in
        // which the service is connected.
        if (Time.RealTime >= nextQuery && routlan.IsConnected()) QueryTree();
    }

    /// <summary>
    /// Requires an earlier Init, which creates the connection object. Every call, also one from
    /// outside, postpones the next automatic query.
    /// </summary>
    public void QueryTree()
    {
        nextQuery = Time.RealTime + SecondsBetweenQueries;
        routlan!.QueryTree(WendrelGlobalConf.TreeId);
        GameLog.Log($"VantkitModuleDir --IsConnected:{IsConnected()}");
        GameLog.Log($"VantkitModuleDir --QueryTree:{WendrelGlobalConf.TreeId}");
    }

    public void QueryLeaf() => routlan!.QueryLeaf(WendrelGlobalConf.TreeId, WendrelGlobalConf.LeafId);

    public static bool IsConnected() => RoutlanFactory.CreateInstance().IsConnected();

    // ---- The result ------------------------------------------------------------------------------------------

    private void QueryTreeEvent(Result result, TreeInfo tree)
    {
        // A failed or empty answer leaves isGetDir false, so polling goes on and the old list
        // stays. Since queries repeat, several answers may arrive; those after the first accepted
        // one are dropped.
        if (!result.IsSuccess || tree.Nodes.Count == 0 || isGetDir) return;
        isGetDir = true;
        ServerDirectory.Clear();
        foreach (var node in tree.Nodes)
        {
            // A node that is not a leaf has to be a CategoryNode, or the cast throws.
            if (node.Node is LeafNode leaf) Add(leaf);
            else Add((CategoryNode)node.Node);
        }

        // Sent after the loop, so that receivers see the complete list.
        facade.SendMessageCommand("SDK_VANTKIT_Dir_SUCCESS");
    }

    private static void Add(LeafNode leaf)
    {
        var (ip, port) = AddressOf(leaf);
        // A category's list is created with its first server, so a category without servers has no
        // entry in Servers. Leaves may come before their category, as only the parent's id is
        // used.
        if (!ServerDirectory.Servers.TryGetValue(leaf.ParentId, out var servers)) ServerDirectory.Servers[leaf.ParentId] = servers = [];
        servers.Add(new VantkitServerleft
        {
            name = leaf.Name,
            ip = ip,
            port = port,
            sid = leaf.Id,
            state = (int)leaf.Flag,
            tag = (int)leaf.Tag,
            attr2 = leaf.CustomData?.Attr2 ?? 0,
            userData = leaf.CustomData?.UserData,
        });
        GameLog.Log($"VantkitModuleDir-Tree:Node: id:{leaf.Id}, pid:{leaf.ParentId}, name:{leaf.Name}, type:{leaf.Type}, tag:{leaf.Tag}, ip:{ip}");
    }

    private static void Add(CategoryNode category)
    {
        // If an id occurs twice, the later category replaces the earlier one.
        ServerDirectory.Categories[category.Id] = new VantkitServernode
        {
            id = category.Id,
            name = category.Name,
            tag = (int)category.Tag,
            channel = category.CustomData?.Attr2 ?? 0,
        };
        GameLog.Log($"VantkitModuleDir-Tree:Node: id:{category.Id}, pid:{category.ParentId}, name:{category.Name}, type:{category.Type}, tag:{category.Tag}");
    }

    /// <summary>
    /// Returns the host and port of a server. <see cref="ClientSettings.GameServer"/> replaces the address of every server. If the address has no
    /// port, the server's first custom attribute is the port.
    /// </summary>
    private static (string Ip, int Port) AddressOf(LeafNode leaf)
    {
        // An empty setting counts as not set, and the leaf's own address is used.
        string url = ClientSettings.Current.GameServer is { Length: > 0 } given ? given : leaf.Url;
        // Handles numeric addresses only. One without a port parses with port 0 and goes on to the
        // fallback below.
        if (IPEndPoint.TryParse(url, out var address) && address.Port > 0) return ($"{address.Address}", address.Port);

        int otherwise = leaf.CustomData?.Attr1 ?? 0;
        // Host names end up here: "game:8000" gives "game" and 8000, while "game" gives "game" and
        // the custom attribute, or 0 without custom data. In "game:70000" the port exceeds the
        // range of ushort, so the warning is logged and the text is returned whole.
        int colon = url.IndexOf(':');
        if (colon < 0) return (url, otherwise);
        // An IPv6 address without a port has several colons, too.
        if (colon == url.LastIndexOf(':') && ushort.TryParse(url.AsSpan(colon + 1), NumberStyles.None, CultureInfo.InvariantCulture, out ushort port))
            return (url[..colon], port);
        GameLog.LogWarning($"The server {leaf.Id} has no port in its address \"{url}\", so {otherwise} is used.");
        return (url, otherwise);
    }

    /// <summary>
    /// Only logs the leaf; ServerDirectory is filled from the tree query alone.
    /// </summary>
    private static void QueryLeafEvent(Result result, LeafNode node)
    {
        if (!result.IsSuccess) return;
        GameLog.Log($"VantkitModuleDir-Leaf:Node: id:{node.Id}, pid:{node.ParentId}, name:{node.Name}, type:{node.Type}, flag:{node.Flag}, url:{node.Url}, "
            + $"attr1:{node.CustomData?.Attr1}, attr1:{node.CustomData?.Attr2}, userdata:{node.CustomData?.UserData}");
    }
}
