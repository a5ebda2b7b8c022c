using System.Text.Json;
using System.Text.Json.Nodes;

namespace UpdateServer;

/// <summary>Remembers beside the publisher's key which edition players were given last.</summary>
/// <remarks>A site that was lost or put back to an older state would count on from there, and players would take parts of two editions for one.</remarks>
public sealed class PublishingNote
{
    private readonly string file;
    private readonly Site site;
    private readonly JsonObject editions;

    /// <param name="folder">Where the key is.</param>
    /// <param name="site">Where the game is published.</param>
    public PublishingNote(string folder, Site site)
    {
        (file, this.site) = (Path.Combine(folder, "published.json"), site);
        editions = File.Exists(file) ? Site.ReadSettings(file) : [];
    }

    private int Current => site.Find(site.Addresses.Edition)?.Version ?? 0;

    /// <summary>Throws an <see cref="ArgumentException"/> when players have more than the site.</summary>
    /// <param name="isNew">Whether a package is made, which may begin an empty site.</param>
    public void Check(bool isNew)
    {
        int current = Current, last = (int?)editions[site.Addresses.Edition] ?? 0;
        if (current < last && !(isNew && current == 0))
            throw new ArgumentException($"""
                Nothing was published. Players have edition {last} from {site.Addresses.Edition}, and the folder has {(current == 0 ? "none" : $"edition {current}")}.
                It is another folder, or an older state of it. If the newest is lost, players need a new package, with another buildVer in its version.json.
                """);
    }

    public void Keep()
    {
        editions[site.Addresses.Edition] = Current;
        site.Write(file, JsonSerializer.SerializeToUtf8Bytes(editions));
    }
}
