using System.Text.Json;
using System.Text.RegularExpressions;

namespace Packer.Packing;

/// <summary>The form in which a source file is shipped.</summary>
internal enum Destination
{
    Bundle,

    /// <summary>Packed into a zip archive; unchanged, except that protocols and JSON tables are compiled for scripts.</summary>
    Archive,

    /// <summary>Copied unchanged, as a single file.</summary>
    Copy,
    Ignored,
}

/// <summary>Where the content of a source file is packed, and under which name.</summary>
/// <param name="Target">The name of the bundle, archive or copied file.</param>
/// <param name="AssetName">The name of its main asset, or its path within the archive.</param>
internal readonly record struct Placement(Destination Destination, string Target, string AssetName);

/// <summary>
/// Patterns that assign source files to bundles, archives or copies. The first match applies. A file without a match gets a bundle of its own.
/// </summary>
internal sealed class BundleRules
{
    public const string FileName = "bundles.json";
    private const string BundleExtension = ".bundle";

    /// <summary>The packer's own settings files, which are never packed.</summary>
    private static readonly string[] settingFiles = [FileName, LayerNames.FileName, PictureSettings.FileName];

    private static readonly Placement ignored = new(Destination.Ignored, "", "");

    private readonly List<(Regex Pattern, int FixedLength, string Target)> rules = [];

    private BundleRules()
    {
    }

    public static BundleRules Read(GameFolder folder, ContentErrors errors)
    {
        var read = new BundleRules();
        if (folder.Find(FileName) is not { } file) return read;
        try
        {
            using var json = JsonDocument.Parse(folder.Read(file), RelaxedJson.Form);
            foreach (var rule in json.RootElement.EnumerateObject())
                read.rules.Add((PatternOf(rule.Name), FixedLengthOf(rule.Name), rule.Value.GetString() ?? ""));
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            errors.Add(FileName, "", ContentErrors.Explain(exception));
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

    /// <summary>Returns the placement for the target of a matching rule, such as "ignore", "lua.zip" or "gui/{1}".</summary>
    /// <param name="rest">The path of the source file without the folders in front of the pattern's first *.</param>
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

    /// <summary>Compiles a pattern: * matches a name or a part of it, ** any number of folders. {1} in the rule's target is the match of the first *.</summary>
    private static Regex PatternOf(string pattern) => new(
        "^" + Regex.Escape(pattern).Replace(@"\*\*/", "(?:.*/)?").Replace(@"\*\*", ".*").Replace(@"\*", "([^/]*)") + "$",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>Returns the length of the path prefix that packed files lose: the pattern's folders in front of the first *.</summary>
    private static int FixedLengthOf(string pattern)
    {
        int star = pattern.IndexOf('*');
        return pattern.LastIndexOf('/', star < 0 ? pattern.Length - 1 : star) + 1;
    }
}
