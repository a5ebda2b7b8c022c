using System.Text.Json;
using System.Text.Json.Nodes;

namespace UpdateServer;

/// <summary>
/// A record next to the publisher's key: the last published edition of each history and address, and the addresses at which packages look for
/// updates.
/// </summary>
/// <remarks>
/// Prevents publishing to a site that was lost or restored to an older state: its next edition would get a number that players already have.
/// Example: { "http://updates.example/STAB/1/edition.json": 12, "editions": { "the id of a history": 12 }, "packages": { "the id of a history":
/// ["http://updates.example/"] } }.
/// </remarks>
public sealed class PublishedEditionRecord
{
    private const string Editions = "editions";
    private const string Packages = "packages";

    private readonly string file;
    private readonly Site site;
    private readonly JsonObject record;

    /// <summary>The format of the record: indented, since publishers edit the file to remove addresses.</summary>
    private static readonly JsonSerializerOptions readable = new() { WriteIndented = true };

    /// <summary>Reads the record of published editions next to the publisher's key, if there is one.</summary>
    /// <param name="folder">The folder of the publisher's key.</param>
    /// <param name="site">The site to publish to.</param>
    public PublishedEditionRecord(string folder, Site site)
    {
        (file, this.site) = (Path.Combine(folder, "published.json"), site);
        record = File.Exists(file) ? Site.ReadSettings(file) : [];
    }

    private int Current => site.Find(site.Addresses.Edition)?.Version ?? 0;

    /// <summary>The number of the site's last recorded edition, also if the site's address has changed since. Null if there is none.</summary>
    /// <remarks>
    /// The number recorded for the site's history takes precedence: that of its address may be higher, from a former site that was emptied since.
    /// The address is needed for an empty site, which has no history.
    /// </remarks>
    private int? Last =>
        site.History is { } history && record[Editions]?[history] is { } last ? (int)last
        : new[] { (int?)record[site.Addresses.Edition], (int?)record[(site.Addresses with { Root = $"{site.Settings["androidMainUrl"]}" }).Edition] }.Max();

    /// <summary>
    /// Throws an <see cref="ArgumentException"/> if players have a newer edition than the site, or if the site's edition has no record.
    /// </summary>
    /// <param name="isNew">Whether a new package is being made, which may start with an empty site.</param>
    public void Check(bool isNew)
    {
        int current = Current;
        if (Last is not { } last)
        {
            if (current == 0) return;
            throw new ArgumentException($$"""
                Nothing was published. The folder has edition {{current}}, and it is unknown whether players have a newer one: {{file}} has no record of it.
                Copy that file from the machine that published last; it belongs next to the key. If it is lost, and players have nothing newer, create it:
                { "{{site.Addresses.Edition}}": {{current}} }
                """);
        }

        if (current < last && !(isNew && current == 0))
            throw new ArgumentException($"""
                Nothing was published. Players have edition {last} from {site.Addresses.Edition}, and the folder has {(current == 0 ? "none" : $"edition {current}")}.
                {(current == 0
                    ? "It is another folder, or was emptied. To start over with an empty one, create a new package with ./package."
                    : "It is another folder, or an older state of it. If the newest is lost, players need a new package, with another buildVer in its version.json.")}
                """);
    }

    /// <summary>
    /// Throws an <see cref="IOException"/> if an existing package can't reach the site at its address for updates. The game wouldn't start, and no
    /// update could change the address.
    /// </summary>
    public async Task CheckPackages()
    {
        foreach (var (history, addresses) in record[Packages] as JsonObject ?? [])
        {
            if (site.FindBuild(history) is not { } build) continue;
            foreach (string address in addresses!.AsArray().Select(static address => $"{address}"))
            {
                // A package for testing on the publisher's own machine, from before the first public one.
                if (Site.IsOnlyHere(address) && !Site.IsOnlyHere(site.Addresses.Root)) continue;
                if (!await site.IsReachedAt(address))
                    throw new IOException($"""
                        Nothing was published. Players of the build {build} ask for updates at {address}, which doesn't lead to this folder any more, so they can't start the game.
                        Let that address answer again, if only with a redirect to the new one. When nobody has that package any more, take the address out of {file}.
                        """);
            }
        }
    }

    /// <summary>Records the addresses at which a new package looks for updates, besides those of earlier packages.</summary>
    public void AddPackage(string[] addresses)
    {
        var packages = record[Packages] as JsonObject ?? [];
        var known = packages[site.History!] as JsonArray ?? [];
        foreach (string address in addresses.Except(known.Select(static one => $"{one}"))) known.Add(address);
        (record[Packages], packages[site.History!]) = (packages, known);
        Save();
    }

    /// <summary>Records the number of the site's current edition. If the site has none, the last record remains.</summary>
    public void RecordEdition()
    {
        int current = Current;
        if (current == 0) return;
        record[site.Addresses.Edition] = current;
        if (site.History is { } history)
        {
            var histories = record[Editions] as JsonObject ?? [];
            (histories[history], record[Editions]) = (current, histories);
        }

        Save();
    }

    private void Save() => site.Write(file, JsonSerializer.SerializeToUtf8Bytes(record, readable));
}
