/*
 * Checks the path rules that keep file access within permitted folders: SafePath for single names
 * and relative paths, ScriptPath for what scripts may read or write, and PackagedFiles for
 * addresses of packaged files. Every test instance has its own temporary folder. Folders and
 * ScriptPath are static, so tests that point them there save the old values and restore them in a
 * finally block.
 */
namespace Engine.Tests.Platform;

public sealed class PathTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Theory]
    [InlineData("a.txt", "a.txt")]
    [InlineData("Scripts//ui\\main.lua", "Scripts/ui/main.lua")]
    [InlineData("..a/b..", "..a/b..")]
    [InlineData("../a.txt", null)]
    [InlineData("a/../../b", null)]
    [InlineData("a\\..\\..\\b", null)]
    [InlineData("/etc/passwd", null)]
    [InlineData("C:/a", null)]
    [InlineData("./", null)]
    [InlineData("", null)]
    public void Untrusted_paths_can_not_leave_their_folder(string path, string? expected)
    {
        bool isInside = SafePath.TryCombine(folder.Path, path, out string? combined);
        // A refused path must also leave combined null. Backslashes count as separators and
        // doubled separators collapse, while names such as "..a" that merely contain dots are
        // allowed.
        Assert.Equal((expected is not null, expected is null ? null : Path.Combine(folder.Path, expected)), (isInside, combined));
    }

    [Theory]
    [InlineData("STAB", true)]
    [InlineData("剑.patch", true)]
    [InlineData("..", false)]
    [InlineData("a/b", false)]
    [InlineData("a\\b", false)]
    [InlineData("", false)]
    public void A_plain_file_name_contains_no_separators_and_does_not_consist_of_dots(string name, bool isPlain) => Assert.Equal(isPlain, SafePath.IsPlainName(name));

    /// <summary>Paths as scripts use them. "~" stands for the player's data folder, "@" for the folder of the packaged files.</summary>
    [Theory]
    [InlineData("~/saves/one.txt", "rw")]
    [InlineData("saves/new/two.txt", "rw")]
    [InlineData("~/saves/../saves/one.txt", "rw")]
    [InlineData("file://~/saves/one.txt", "rw")]
    [InlineData("~/Common/bundles/map", "r")]
    [InlineData("@/levels/map.json", "r")]
    [InlineData("packaged:///levels/MAP.json", "r")]
    [InlineData("@/client_settings.json", "")]
    [InlineData("packaged:///client_settings.json", "")]
    [InlineData("~/settings.json", "")]
    [InlineData("~/client/Client.dll", "")]
    [InlineData("~/CLIENT.ready/Client.dll", "")]
    [InlineData("~/saves/../client/Client.dll", "")]
    [InlineData("~/saves/out/passwd", "")]
    [InlineData("~", "")]
    [InlineData("/etc/passwd", "")]
    [InlineData("file:///etc/passwd", "")]
    [InlineData("~/../../../../../../etc/passwd", "")]
    [InlineData("~x/one.txt", "")]
    public void Scripts_can_only_access_permitted_files(string path, string rights)
    {
        // Kept for the finally block, as the test replaces all four.
        var (lasting, packaged, closed, unwritten) = (Folders.Lasting, Folders.Packaged, ScriptPath.Closed, ScriptPath.Fixed);
        folder.Write("own/saves/one.txt", "");
        folder.Write("game/levels/map.json", "");
        folder.Write("game/client_settings.json", "");
        // "~/saves/out/passwd" lies inside the data folder by its text, but the link leads to
        // /etc, so the check has to follow links.
        Directory.CreateSymbolicLink(Path.Combine(folder.Path, "own/saves/out"), "/etc");
        (Folders.Lasting, Folders.Packaged) = (Path.Combine(folder.Path, "own"), Path.Combine(folder.Path, "game"));
        (ScriptPath.Closed, ScriptPath.Fixed) = (["client"], ["bundles"]);
        try
        {
            // "~x/one.txt" turns into a sibling folder, ".../ownx/one.txt". It starts with the
            // text of the data folder's path but is outside, so comparing prefixes without a
            // separator would wrongly permit it.
            path = path.Replace("~", Folders.Lasting).Replace("@", Folders.Packaged);
            bool canWrite = Record.Exception(() => ScriptPath.ToWrite(path)) is null;
            // TryRead refuses with false, ToWrite with an exception. Most of the paths name no
            // existing file, so the result shows the permission and not whether the file is there.
            // "bundles" in Fixed makes a path read-only; "client" in Closed bars it entirely, also
            // as "CLIENT.ready".
            Assert.Equal(rights, (ScriptPath.TryRead(path, out _) ? "r" : "") + (canWrite ? "w" : ""));
        }
        finally
        {
            (Folders.Lasting, Folders.Packaged, ScriptPath.Closed, ScriptPath.Fixed) = (lasting, packaged, closed, unwritten);
        }
    }

    [Fact]
    public void Packaged_files_are_found_regardless_of_letter_case_and_query_string_but_none_outside_their_folder()
    {
        string before = Folders.Packaged;
        Folders.Packaged = folder.Path;
        try
        {
            string file = folder.Write("Update_Android/VerCfg.json", "{}");
            Assert.True(PackagedFiles.TryFind($"{PackagedFiles.Address}/update_android/vercfg.json?v=12", out string? found));
            // The result has the spelling on disk, not that of the request.
            Assert.Equal(file, found);
            Assert.False(PackagedFiles.TryFind($"{PackagedFiles.Address}/update_android/none.json", out _));
            // "%2e%2e" decodes to "..", and the path then re-enters the folder by its name. The
            // target exists, so a plain existence check would find it.
            Assert.False(PackagedFiles.TryFind($"{PackagedFiles.Address}/%2e%2e/{Path.GetFileName(folder.Path)}/Update_Android/VerCfg.json", out _));
            Assert.Equal(["Update_Android/VerCfg.json"], PackagedFiles.List());
        }
        finally
        {
            Folders.Packaged = before;
        }
    }
}
