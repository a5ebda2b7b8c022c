using System.Globalization;
using System.Text.Json;

namespace KX.Manager;

// The part that parses two older formats of the server list, in which each server is an array of values.
public partial class ServerListUpdater
{
    /// <summary>The base port of the older server lists, whose port numbers are relative to it.</summary>
    private const int FirstPort = 8000;

    private const int GroupSize = 10;

    /// <summary>
    /// Adds the servers of a JSON list to <see cref="servDict"/>, in groups of ten: "1-10", "11-20". Each server is written as [name, address, state,
    /// port, id].
    /// </summary>
    public void InitServerInfo(string text)
    {
        using var list = JsonDocument.Parse(text);
        var servers = list.RootElement[1].EnumerateArray().Select(static row => new ServerList
        {
            name = row[0].ToString(),
            ip = row[1].ToString(),
            state = Number(row[2]),
            port = Number(row[3]) + FirstPort,
            sid = Number(row[4]),
        });
        int first = 1;
        foreach (var group in servers.Chunk(GroupSize))
        {
            servDict[$"{first}-{first + group.Length - 1}"] = [.. group];
            first += group.Length;
        }
    }

    /// <summary>Adds the server groups of a JSON list to <see cref="servDict"/>. Each server is written as [name, id, state, port, target].</summary>
    /// <remarks>
    /// In the internal network, the target is the address. Elsewhere, it is the id of the server that this one was merged into, and the host name is
    /// built from it.
    /// </remarks>
    public void InitPlatformServerInfo(string text)
    {
        using var list = JsonDocument.Parse(text);
        string domain = list.RootElement.GetProperty("domain").ToString();
        foreach (var group in list.RootElement.GetProperty("servers").EnumerateObject().Where(static group => group.Value.ValueKind == JsonValueKind.Array))
            servDict[group.Name] = [.. group.Value.EnumerateArray().Where(static row => row.GetArrayLength() > 0).Select(row => ReadRow(row, domain))];
    }

    private static ServerList ReadRow(JsonElement row, string domain)
    {
        var server = new ServerList { name = row[0].ToString(), sid = Number(row[1]), state = Number(row[2]), port = Number(row[3]) + FirstPort };
        if (Config.isInside) (server.tsid, server.ip) = (server.sid, row[4].ToString());
        else (server.tsid, server.ip) = (Number(row[4]), $"s{Number(row[4])}-{domain}");
        return server;
    }

    /// <summary>Reads an integer, which may be written as a string.</summary>
    private static int Number(JsonElement value) => int.Parse(value.ToString(), CultureInfo.InvariantCulture);
}
