/*
 * Copies a packed game without the bundles that its plan leaves for later, then replaces two
 * copied files, version.json and res_files.json, to match the smaller content.
 */
using System.Text.Json;

namespace UpdateServer;

/// <summary>Makes the package for those who want to play soon: what can wait is left out, and comes during play.</summary>
public static class SmallPackage
{
    public static void Make(string game, string folder)
    {
        var plan = PackagePlan.Read(game);
        foreach (string file in Directory.EnumerateFiles(game, "*", SearchOption.AllDirectories))
        {
            string name = Path.GetRelativePath(game, file).Replace('\\', '/');
            if (name.StartsWith("bundles/") && !IsIn(name["bundles/".Length..])) continue;
            string target = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            if (name == ScriptShelf.Archive) ScriptShelf.Pack(game, target);
            else File.Copy(file, target, overwrite: true);
        }

        // Must follow the loop, whose copies of the full game's files would overwrite these two.
        var version = Site.ReadSettings(Path.Combine(game, "version.json"));
        version["isBase"] = false;
        File.WriteAllText(Path.Combine(folder, "version.json"), version.ToJsonString());
        var list = FileRecords.Read(Path.Combine(game, "res_files.json"));
        File.WriteAllBytes(Path.Combine(folder, "res_files.json"), new FileRecords(list.Where(file => IsIn(file.Key))).ToJson());

        // Decides both copying and listing, so that res_files.json keeps no record of a skipped
        // bundle.
        bool IsIn(string bundle) => plan.IsForPlayers(bundle) && plan.GroupOf(bundle) == 0;
    }
}
