/*
 * Checks the static helpers of PUtil for texts, files, package versions and child objects. Each
 * test gets its own folder with a random name below Folders.Lasting, which Dispose deletes along
 * with the scenes. The helpers also use static values such as Application.Version and
 * PUtil.apkVersion, which the version test sets itself.
 */
using KX.Utility;

namespace Client.Tests.Applications;

public sealed class PUtilTests : IDisposable
{
    private readonly string folder = Directory.CreateDirectory(Path.Combine(Folders.Lasting, $"putil{Guid.NewGuid():N}")).FullName;

    public void Dispose()
    {
        TemporaryFolder.Delete(folder);
        Scenes.DestroyAll();
    }

    /// <summary>
    /// The text must survive with a null key, an empty key and a real one, including characters
    /// beyond ASCII. With the real key, a different one must end in an exception instead of a
    /// garbled text.
    /// </summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("Grüße, 世界", "")]
    [InlineData("some text that repeats, repeats, repeats", "key")]
    public void An_encoded_text_can_be_decoded_only_with_the_same_key(string text, string? key)
    {
        string packed = PUtil.SimpleEncodeString(text, key);
        Assert.Equal(text, PUtil.SimpleDecodeString(packed, key));
        if (key == "key") Assert.Throws<InvalidDataException>(() => PUtil.SimpleDecodeString(packed, "other"));
    }

    [Fact]
    public void Text_functions_encode_urls_join_values_extract_file_names_and_create_numeric_ids()
    {
        // Even letters are encoded, as hexadecimal numbers without a leading zero: A is 41, the
        // space 20 and the line feed just a.
        Assert.Equal("%41%20%a", PUtil.UrlEncode("A \n"));
        Assert.Equal("1x", PUtil.StringBuilder(1, null, "x"));
        // Only the last extension is removed, so a dot within the name survives.
        Assert.Equal("map.r2", PUtil.GetFileName(@"level\town\map.r2.bytes"));
        Assert.True(long.TryParse(PUtil.Guid(), out _));
    }

    [Fact]
    public void Files_can_be_written_appended_read_and_listed()
    {
        string file = Path.Combine(folder, "Deep", "Er", "note.txt");
        Assert.Null(PUtil.LoadStringFromFile(file));
        // Creates the missing folders Deep and Er. SaveBytesToFile does not do so and throws, as
        // checked further down.
        PUtil.SaveStringToFile(file, "one");
        PUtil.AppendStringToFile(file, " two");
        Assert.Equal("one two", PUtil.LoadStringFromFile(file));
        // The text has seven ASCII characters, so a size of 7 also shows that no byte order mark
        // is written.
        Assert.Equal(7, PUtil.GetFileSize(file));

        PUtil.SaveBytesToFile(Path.Combine(folder, "top.bin"), [1]);
        List<string> files = [];
        PUtil.GetFilesRecursion(folder, ref files);
        // The files of a folder are listed before those of its subfolders.
        Assert.Equal([Path.Combine(folder, "top.bin"), file], files);

        Assert.ThrowsAny<IOException>(() => PUtil.SaveBytesToFile(Path.Combine(folder, "missing", "a.bin"), [1]));
        // The result tells whether the folder existed before the call. The first call returns
        // false but creates it, so the second returns true.
        Assert.False(PUtil.CheckDirectory(Path.Combine(folder, "missing"), autoCreat: true));
        Assert.True(PUtil.CheckDirectory(Path.Combine(folder, "missing"), autoCreat: true));
    }

    /// <summary>
    /// Versions are compared as numbers, part by part: 10 is above 4, although "10" sorts before
    /// "4" as text. A fourth part does not make a version newer, and an empty or malformed one
    /// never counts as newer.
    /// </summary>
    [Theory]
    [InlineData("4.0.1", true)]
    [InlineData("10.0.0", true)]
    [InlineData("4.0.0.9", false)]
    [InlineData("3.9.9", false)]
    [InlineData("", false)]
    [InlineData("4.x.1", false)]
    public void A_newer_package_version_is_detected(string offered, bool isNewer)
    {
        Application.Version = "4.0.0";
        PUtil.apkVersion = offered;
        Assert.Equal(isNewer, PUtil.HasNewApk());
        PUtil.apkVersion = "";
    }

    [Fact]
    public void Child_objects_can_be_created_found_hidden_and_destroyed()
    {
        var parent = new GameObject("parent").Transform;
        parent.Position = new Vector3(5, 0, 0);
        var template = new GameObject("item");
        template.Transform.Position = Vector3.One;

        var item = PUtil.AddChild(parent, template)!;
        // The new child sits at its parent's origin; the template's own position of (1, 1, 1) is
        // not added.
        Assert.Equal(new Vector3(5, 0, 0), item.Transform.Position);
        Assert.Same(item.Transform, PUtil.FindChildByName(parent, "item"));
        Assert.Same(item.Transform, PUtil.FindChildNoGC(parent, StringPool.ToID("item")));
        Assert.Null(PUtil.AddChild(null, template));

        // Hiding sets the scale to zero and leaves the object active, so its components keep
        // running.
        PUtil.SetVisible(item, false);
        Assert.True(item.ActiveInHierarchy);
        Assert.Equal(Vector3.Zero, item.Transform.LocalScale);

        PUtil.DestroyChildren(parent);
        GameLoop.RunFrame(0.01);
        // A destroyed object equals null through its operator, but the reference still exists.
        // That is why it can be passed on below, where -10000 marks a transform that is gone.
        Assert.True(item == null);
        PUtil.GetLocalPositionXYZ(item!.Transform, out float x, out _, out _);
        Assert.Equal(-10000, x);
    }
}
