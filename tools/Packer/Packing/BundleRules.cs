using System.Text.Json;
using System.Text.RegularExpressions;

namespace Packer.Packing;

/// <summary>Where a file's content goes.</summary>
internal enum Destination
{
    Bundle,

    /// <summary>A plain zip file of the files as they are.</summary>
    Archive,

    /// <summary>The file itself.</summary>
    Copy,
    Ignored,
}

/// <summary>Where one file goes, and under which name.</summary>
/// <param name="Target">The name of the bundle, archive or copy.</param>
/// <param name="AssetName">The name of its main asset, or its path within the archive.</param>
internal readonly record struct Placement(Destination Destination, string Target, string AssetName);

/// <summary>Says which file goes into which bundle. Its own file lists patterns with their targets; the first that fits counts.</summary>
internal sealed class BundleRules
{
    public const string FileName = "bundles.json";
    private const string BundleExtension = ".bundle";

    /// <summary>Files that say something about others, and hold nothing themselves.</summary>
    private static readonly string[] settingFiles = [FileName, LayerNames.FileName, PictureSettings.FileName];

    private static readonly Placement ignored = new(Destination.Ignored, "", "");

    private readonly List<(Regex Pattern, int FixedLength, string Target)> rules = [];

    private BundleRules()
    {
    }

    public static BundleRules Read(GameFolder folder, Mistakes mistakes)
    {
        var read = new BundleRules();
        if (folder.Find(FileName) is not { } file) return read;
        try
        {
            using var json = JsonDocument.Parse(folder.Read(file), HandwrittenJson.Form);
            foreach (var rule in json.RootElement.EnumerateObject())
                read.rules.Add((PatternOf(rule.Name), FixedLengthOf(rule.Name), rule.Value.GetString() ?? ""));
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            mistakes.Add(FileName, "", Mistakes.Explain(exception));
        }

        return read;
    }

    public Placement PlaceOf(string path)
    {
        var placement = settingFiles.Contains(Path.GetFileName(path)) ? ignored : FollowRules(path);
        if (placement.Destination == Destination.Bundle && SourceKinds.Find(path) is { Kinds: [] }) placement = ignored;
        return placement.AssetName.Length > 0 ? placement : placement with { AssetName = Path.GetFileNameWithoutExtension(path) };
    }

    private Placement FollowRules(string path)
    {
        foreach (var (pattern, fixedLength, target) in rules)
            if (pattern.Match(path) is { Success: true } match) return Apply(target, match, path[fixedLength..]);
        return new Placement(Destination.Bundle, path.ToLowerInvariant() + BundleExtension, "");
    }

    /// <param name="rest">The path without the fixed folders of the pattern.</param>
    private static Placement Apply(string target, Match match, string rest)
    {
        for (int i = 1; i < match.Groups.Count; i++) target = target.Replace($"{{{i}}}", match.Groups[i].Value);
        return target switch
        {
            "ignore" => ignored,
            "copy" => new Placement(Destination.Copy, rest, ""),
            "built-in" => new Placement(Destination.Bundle, AssetStore.BuiltInName, Path.ChangeExtension(rest, null)),
            _ when target.EndsWith(".zip", StringComparison.Ordinal) => new Placement(Destination.Archive, target, rest),
            _ when target.EndsWith("/**", StringComparison.Ordinal) => new Placement(Destination.Bundle, target[..^3].ToLowerInvariant() + BundleExtension, Path.ChangeExtension(rest, null)),
            _ => new Placement(Destination.Bundle, target.ToLowerInvariant() + BundleExtension, ""),
        };
    }

    /// <summary>* stands for one name or a part of it, ** for any number of folders. What each * stood for can be named in the target.</summary>
    private static Regex PatternOf(string pattern) => new(
        "^" + Regex.Escape(pattern).Replace(@"\*\*/", "(?:.*/)?").Replace(@"\*\*", ".*").Replace(@"\*", "([^/]*)") + "$",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>The length of the folders in front of the first *.</summary>
    private static int FixedLengthOf(string pattern)
    {
        int star = pattern.IndexOf('*');
        return pattern.LastIndexOf('/', star < 0 ? pattern.Length - 1 : star) + 1;
    }
}
