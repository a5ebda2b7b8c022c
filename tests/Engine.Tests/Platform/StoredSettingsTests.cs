/*
 * Checks that settings survive a reload, a failed save and a damaged file. StoredSettings is
 * static and keeps its file in Folders.Lasting, which each test points to its own folder. Reload
 * writes pending changes and forgets the values in memory; the next access reads the file again.
 * Tests therefore call it to force a round trip through the disk.
 */
namespace Engine.Tests.Platform;

public sealed class StoredSettingsTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly string before = Folders.Lasting;

    public StoredSettingsTests()
    {
        // Must precede the change of folder, or changes still pending from earlier would be
        // written to this test's folder.
        StoredSettings.Reload();
        Folders.Lasting = folder.Path;
    }

    public void Dispose()
    {
        // Pending changes go to the temporary folder, before the real one is set again.
        StoredSettings.Reload();
        Folders.Lasting = before;
        folder.Dispose();
    }

    [Fact]
    public void Settings_keep_value_and_type_across_a_reload()
    {
        StoredSettings.Set("distance", 12.3456789f);
        StoredSettings.Set("nothing", float.NaN);
        StoredSettings.Set("name", "剑 \"blade\"");
        StoredSettings.Set("mode", "old");
        // A new value replaces the old one even if its type differs, so GetText below falls back
        // to its default.
        StoredSettings.Set("mode", 3);
        StoredSettings.Set("gone", 1);
        StoredSettings.Delete("gone");
        StoredSettings.Set("cleared", "text");
        // Setting null has the effect of Delete.
        StoredSettings.Set("cleared", null);
        StoredSettings.Reload();

        Assert.Equal(12.3456789f, StoredSettings.GetFloat("distance"));
        Assert.True(float.IsNaN(StoredSettings.GetFloat("nothing")));
        Assert.Equal("剑 \"blade\"", StoredSettings.GetText("name"));
        Assert.Equal((3, "none"), (StoredSettings.GetInt("mode"), StoredSettings.GetText("mode", "none")));
        Assert.Equal((false, 7), (StoredSettings.Has("gone"), StoredSettings.GetInt("gone", 7)));
        Assert.Equal((false, "none"), (StoredSettings.Has("cleared"), StoredSettings.GetText("cleared", "none")));

        StoredSettings.DeleteAll();
        StoredSettings.Reload();
        Assert.False(StoredSettings.Has("name"));
    }

    [Fact]
    public void Only_the_user_can_access_the_settings_file()
    {
        StoredSettings.Set("mode", 3);
        StoredSettings.Reload();
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(folder.Path, "settings.json")));
    }

    [Fact]
    public void Saving_changed_settings_is_retried_after_an_error()
    {
        string file = Path.Combine(folder.Path, "settings.json");
        // A folder in place of the file makes saving fail. The sleep leaves time for a first
        // attempt; once the folder is gone, the file must appear without another Set.
        Directory.CreateDirectory(file);
        StoredSettings.Set("mode", 3);
        Thread.Sleep(1500);
        Directory.Delete(file);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file), 30_000));
    }

    [Theory]
    [InlineData("{ \"Ints\": { \"mode\": ")]
    [InlineData("{ \"Ints\": null }")]
    [InlineData("")]
    public void A_damaged_settings_file_is_kept_under_another_name_and_replaced(string content)
    {
        folder.Write("settings.json", content);
        // The first read meets the damaged file and returns the default instead of throwing. The
        // content must still be found under the other name after the new save.
        Assert.Equal(5, StoredSettings.GetInt("mode", 5));
        StoredSettings.Set("mode", 6);
        StoredSettings.Reload();
        Assert.Equal(6, StoredSettings.GetInt("mode"));
        Assert.Equal(content, File.ReadAllText(Path.Combine(folder.Path, "settings.json.damaged")));
    }
}
