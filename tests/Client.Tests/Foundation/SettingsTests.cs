/*
 * Checks that values survive being stored as settings or written as JSON: the tests write through
 * PrefsUtil or ParseUtil, then read back or compare the text. Stored settings outlive a test
 * object, so Dispose deletes them.
 */
using KX.Utility;

namespace Client.Tests.Foundation;

public sealed class SettingsTests : IDisposable
{
    public void Dispose() => StoredSettings.DeleteAll();

    [Fact]
    public void Settings_store_booleans_as_numbers_and_restore_objects()
    {
        Assert.True(PrefsUtil.GetBool("flag", true));
        PrefsUtil.SetBool("flag", true);
        Assert.Equal(1, PrefsUtil.GetInt("flag", 0));
        // A stored 2 reads as false although the default is true, so the default is used for a
        // missing key and not for an odd value.
        PrefsUtil.SetInt("flag", 2);
        Assert.False(PrefsUtil.GetBool("flag", true));

        Assert.Null(PrefsUtil.GetObject("window", typeof(WindowPlace)));
        PrefsUtil.SetObject("window", new WindowPlace { Title = "<Grüße>", X = 1.5f }, typeof(WindowPlace));
        var read = (WindowPlace)PrefsUtil.GetObject("window", typeof(WindowPlace))!;
        Assert.Equal(("<Grüße>", 1.5f), (read.Title, read.X));
    }

    [Fact]
    public void JSON_contains_public_fields_and_unescaped_Unicode_characters()
    {
        Assert.Equal("""{"Title":"图标","X":0}""", ParseUtil.ToJson(new WindowPlace { Title = "图标" }));
    }

    [Fact]
    public void JSON_can_be_indented() => Assert.Contains("\n", ParseUtil.ToJson(new WindowPlace(), isPrettyPrint: true));

    public sealed class WindowPlace
    {
        public string Title = "";
        public float X;
    }
}
