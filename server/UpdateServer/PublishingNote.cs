using System.Text.Json;
using System.Text.Json.Nodes;

namespace UpdateServer;

/// <summary>Remembers beside the publisher's key which edition players were given last, and at which addresses their packages ask.</summary>
/// <remarks>
/// A site that was lost or put back to an older state would count on from there, and players would take parts of two editions for one.
/// It looks like { "http://updates.example/STAB/1/edition.json": 12, "packages": { "the id of a history": ["http://updates.example/"] } }.
/// </remarks>
public sealed class PublishingNote
{
    private const string Packages = "packages";

    private readonly string file;
    private readonly Site site;
    private readonly JsonObject editions;

    /// <summary>People take addresses out.</summary>
    private static readonly JsonSerializerOptions readable = new() { WriteIndented = true };

    /// <param name="folder">Where the key is.</param>
    /// <param name="site">Where the game is published.</param>
    public PublishingNote(string folder, Site site)
    {
        (file, this.site) = (Path.Combine(folder, "published.json"), site);
        editions = File.Exists(file) ? Site.ReadSettings(file) : [];
    }

    private int Current => site.Find(site.Addresses.Edition)?.Version ?? 0;

    /// <summary>The newest edition that was given out from here, also if the site has moved since. Null when none was.</summary>
    private int? Last =>
        new[] { (int?)editions[site.Addresses.Edition], (int?)editions[(site.Addresses with { Root = $"{site.Settings["androidMainUrl"]}" }).Edition] }.Max();

    /// <summary>Throws an <see cref="ArgumentException"/> when players have more than the site, or when nobody here can tell.</summary>
    /// <param name="isNew">Whether a package is made, which may begin an empty site.</param>
    public void Check(bool isNew)
    {
        int current = Current;
        if (Last is not { } last)
        {
            if (current == 0) return;
            throw new ArgumentException($$"""
                Nothing was published. The folder has edition {{current}}, and on this machine nobody knows whether players have a newer one: {{file}} doesn't say.
                Take that file from the machine that published last; it belongs to the key. If it is lost, and players have nothing newer, write it:
                { "{{site.Addresses.Edition}}": {{current}} }
                """);
        }

        if (current < last && !(isNew && current == 0))
            throw new ArgumentException($"""
                Nothing was published. Players have edition {last} from {site.Addresses.Edition}, and the folder has {(current == 0 ? "none" : $"edition {current}")}.
                It is another folder, or an older state of it. If the newest is lost, players need a new package, with another buildVer in its version.json.
                """);
    }

    /// <summary>Throws an <see cref="IOException"/> when an earlier package doesn't reach the site any more. No update tells it another address, and without an answer it doesn't start.</summary>
    public async Task CheckPackages()
    {
        foreach (var (history, addresses) in editions[Packages] as JsonObject ?? [])
        {
            if (site.FindBuild(history) is not { } build) continue;
            foreach (string address in addresses!.AsArray().Select(static address => $"{address}"))
            {
                // The publisher has tried that package out before there was any for others.
                if (Site.IsOnlyHere(address) && !Site.IsOnlyHere(site.Addresses.Root)) continue;
                if (!await site.IsReachedAt(address))
                    throw new IOException($"""
                        Nothing was published. Players of the build {build} ask for updates at {address}, which doesn't lead to this folder any more, so they can't start the game.
                        Let that address answer again, if only with a redirect to the new one. When nobody has that package any more, take the address out of {file}.
                        """);
            }
        }
    }

    /// <summary>Notes where a package asks.</summary>
    public void AddPackage(string[] addresses)
    {
        var packages = editions[Packages] as JsonObject ?? [];
        var known = packages[site.History!] as JsonArray ?? [];
        foreach (string address in addresses.Except(known.Select(static one => $"{one}"))) known.Add(address);
        (editions[Packages], packages[site.History!]) = (packages, known);
        Save();
    }

    /// <summary>Notes what players have now. Where nothing was given out, the last note still counts.</summary>
    public void Keep()
    {
        int current = Current;
        if (current == 0) return;
        editions[site.Addresses.Edition] = current;
        Save();
    }

    private void Save() => site.Write(file, JsonSerializer.SerializeToUtf8Bytes(editions, readable));
}
