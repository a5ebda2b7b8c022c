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

    /// <summary>Notes what players have now. Where nothing was given out, the last note still counts.</summary>
    public void Keep()
    {
        int current = Current;
        if (current == 0) return;
        editions[site.Addresses.Edition] = current;
        site.Write(file, JsonSerializer.SerializeToUtf8Bytes(editions));
    }
}
