/*
 * Checks the binary archive CSerialize and the text archive SerializeText: round trips, exact
 * output, tolerance of bad input, and when data reaches the disk. In-memory tests write to an
 * archive and pass its buffer with its used size to a second archive that reads. File tests work
 * in a temporary folder that belongs to one test and is deleted afterwards. SpriteRecord supplies
 * one Serialize method per archive kind, and each serves both reading and writing.
 */
using System.Text;
using Framework;

namespace Client.Tests.Foundation;

public sealed class ArchiveTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("archives").FullName;

    private string FilePath => Path.Combine(folder, "sprites.dat");

    public void Dispose() => TemporaryFolder.Delete(folder);

    [Fact]
    public void A_record_is_read_exactly_from_a_binary_archive_and_with_rounded_numbers_from_a_text_archive()
    {
        // The strings hold what the text format uses itself, such as line breaks, colons and
        // comment marks, and also leading blanks, so they come back intact only if the archive
        // escapes them.
        var record = new SpriteRecord
        {
            Name = "icon, \"1\"; C:\\a // b\r\nsecond line 图标",
            Outer = new Rect(1, 2, 3, 4),
            Rotated = true,
            Padding = 1.5f,
            Place = new Bounds(new Vector3(-1, 0, 1e-5f), new Vector3(1, 2, 12345678)),
            Turn = new Quaternion(0.1f, 0.2f, 0.3f, 0.9f),
            Levels = [1, -2, int.MaxValue],
            Tags = ["a,b", "c", "  \tset in ", " "],
            Scores = new() { ["x"] = 1, ["y"] = 2 },
        };

        using var binary = new CSerialize(SerializeType.write);
        record.Serialize(binary);
        var fromBinary = new SpriteRecord();
        // The used size goes along with the buffer, as the array may be longer than the data in
        // it.
        fromBinary.Serialize(new CSerialize(SerializeType.read, binary.GetBuffer(), binary.GetBufferSize()));
        Assert.Equivalent(record, fromBinary, strict: true);

        using var text = new SerializeText(SerializeType.write);
        record.Serialize(text);
        var fromText = new SpriteRecord();
        fromText.Serialize(new SerializeText(SerializeType.read, text.GetBuffer(), text.GetBufferSize()));
        // Text keeps about seven significant digits of a float: 12345678 comes back as 12345680,
        // while the binary archive returned it unchanged. The expected record is altered to match,
        // so this line must come after the binary comparison.
        record.Place = new Bounds(record.Place.Min, new Vector3(1, 2, 12345680));
        Assert.Equivalent(record, fromText, strict: true);
    }

    [Fact]
    public void Binary_archives_write_each_value_type_in_its_fixed_byte_layout()
    {
        AssertBytes("07000000", ar => ar.Write(7));
        AssertBytes("0000803F 00000040 00004040", ar => ar.Write(new Vector3(1, 2, 3)));
        // A rectangle is stored by its edges, not its size: position (1, 2) with size (3, 4)
        // becomes 1, 2, 1 + 3 = 4 and 2 + 4 = 6.
        AssertBytes("0000803F 00000040 00008040 0000C040", ar => ar.Write(new Rect(1, 2, 3, 4)));
        // The fourth component is written first, ahead of the other three.
        AssertBytes("04010203", ar => ar.Write(new Color32(1, 2, 3, 4)));
        // A string is a four-byte length followed by its bytes. Null is written as length 0 with
        // nothing behind it.
        AssertBytes("03000000 616263 00000000", ar =>
        {
            ar.Write("abc");
            ar.Write((string?)null);
        });
        // These strings have no length prefix. They fill a field of the given size, and the rest
        // is zero: "ab" in 3 bytes ends in one zero byte.
        AssertBytes("616200 61626300", ar =>
        {
            ar.WriteStringUTF8("ab", 3);
            ar.WriteStringUTF8("abc", 4);
        });
        AssertBytes("61000000 00000000", ar => ar.WriteStringUTF32("a", 2));
        // An array starts with its element count in four bytes, then has two bytes for each short,
        // so -1 becomes FFFF.
        AssertBytes("02000000 0500 FFFF", ar => ar.Write(new short[] { 5, -1 }));
    }

    [Fact]
    public void Truncated_or_damaged_data_reads_as_default_values_without_an_exception()
    {
        // The first four bytes are the length 0x7FFFFFFF, the largest int, with only three bytes
        // behind it. The array becomes null, and the next read falls back to the default passed to
        // it.
        var damaged = new CSerialize(SerializeType.read, [0xFF, 0xFF, 0xFF, 0x7F, 1, 2, 3], 7);
        string[]? texts = ["old"];
        damaged.Read(ref texts);
        Assert.Null(texts);
        Assert.Equal(5, damaged.ReadInt32(5));

        damaged.ResetStream(SerializeType.read, [0xFF, 0xFF, 0xFF, 0x7F, 1, 2, 3], 7);
        string text = "old";
        damaged.Read(ref text);
        Assert.Equal("", text);
        damaged.ReadStringUTF32(ref text, int.MaxValue);
        damaged.ReadStringUTF8(ref text, int.MaxValue);
        // The fallback 7 differs from the leftover bytes 1, 2 and 3, so getting it shows that
        // nothing is left to read.
        Assert.Equal(7, damaged.ReadByte(7));

        // The count promises two million numbers and no data follows. The list ends up empty
        // rather than null, unlike the string array above.
        damaged.ResetStream(SerializeType.read, BitConverter.GetBytes(2_000_000), 4);
        List<int>? numbers = [1];
        damaged.SerializeBaseArray(ref numbers);
        Assert.Empty(numbers!);
    }

    [Theory]
    [InlineData("v: TRUE\r\n", 1, 0)]
    [InlineData("v:yes\r\n", 0, 0)]
    [InlineData("v:1E-05\r\n", 0, 0.00001)]
    [InlineData("v:300\r\n", 1, 300)]
    [InlineData("v:1E999", 0, 0)]
    [InlineData("v://note\r\n5\r\n", 1, 5)]
    [InlineData("v:5 // note\r\n", 1, 5)]
    [InlineData("v:\r\n", 0, 0)]
    public void Text_archives_accept_manual_edits_and_read_invalid_values_as_zero(string line, int flag, double number)
    {
        // An entry ends at its line break. The case "v:1E999" has none, so it merges with the text
        // behind it into "v:1E999next:7", and next is not found and stays 0.
        byte[] bytes = Encoding.UTF8.GetBytes(line + "next:7\r\n");
        var text = new SerializeText(SerializeType.read, bytes, bytes.Length);
        bool readFlag = false;
        int next = 0;
        text.Read("v", ref readFlag);
        text.Read("next", ref next);
        Assert.Equal(flag == 1, readFlag);
        Assert.Equal(line.EndsWith('\n') ? 7 : 0, next);

        text = new SerializeText(SerializeType.read, bytes, bytes.Length);
        // Starting from -1 shows that an invalid value really sets the variable to 0 instead of
        // leaving it alone.
        double readNumber = -1;
        text.Read("v", ref readNumber);
        Assert.Equal(number, readNumber);
    }

    [Fact]
    public void Text_archives_write_all_digits_of_an_integer()
    {
        using var text = new SerializeText(SerializeType.write);
        text.Write("a", uint.MaxValue);
        // The magnitude of long.MinValue does not fit in a long, so code that negates the number
        // before printing its digits would fail here.
        text.Write("b", long.MinValue);
        Assert.Equal("a:4294967295\r\nb:-9223372036854775808\r\n", Encoding.UTF8.GetString(text.GetBuffer(), 0, text.GetBufferSize()));
    }

    [Fact]
    public void The_first_flush_of_an_archive_replaces_its_file_and_later_ones_append()
    {
        File.WriteAllText(FilePath, "old content");
        using (var archive = new SerializeText(SerializeType.write, FilePath))
        {
            archive.Write("a", 1);
            // Written data stays in memory until the flush, so the old file is still whole at this
            // point.
            Assert.Equal("old content", File.ReadAllText(FilePath));
            archive.Flush();
            archive.Write("b", 2.5f);
        }

        // Append mode keeps the existing content from the first flush on. Disposing the archive
        // writes what is pending, as it did for "b" above.
        using (var archive = new SerializeText(SerializeType.append, FilePath)) archive.Write("c", "three");
        Assert.Equal("a:1\r\nb:2.5\r\nc:three\r\n", File.ReadAllText(FilePath));
        Assert.Equal([FilePath], Directory.GetFiles(folder));
    }

    [Fact]
    public void Data_of_a_failed_flush_is_saved_when_the_game_ends()
    {
        // A directory with the archive's path makes the flush fail. Flush does not throw and keeps
        // the four bytes, and CloseAll writes them once the path is free.
        string taken = Directory.CreateDirectory(Path.Combine(folder, "taken")).FullName;
        var archive = new CSerialize(SerializeType.write, taken);
        archive.Write(1);
        archive.Flush();
        Assert.Equal(4, archive.GetBufferSize());

        Directory.Delete(taken);
        ArchiveFile.CloseAll();
        Assert.Equal([1, 0, 0, 0], File.ReadAllBytes(taken));
    }

    /// <summary>
    /// Runs the writes on a fresh in-memory archive and compares only the used part of its buffer.
    /// Spaces in hex just separate values, and the digits must be upper case because ToHexString
    /// produces those.
    /// </summary>
    private static void AssertBytes(string hex, Action<CSerialize> write)
    {
        var archive = CSerialize.WriteStream();
        write(archive);
        Assert.Equal(hex.Replace(" ", ""), Convert.ToHexString(archive.GetBuffer(), 0, archive.GetBufferSize()));
    }

    /// <summary>
    /// Its members are public because Assert.Equivalent compares public members only.
    /// </summary>
    private sealed class SpriteRecord
    {
        public string Name = "";
        public Rect Outer;
        public bool Rotated;
        public float Padding;
        public Bounds Place;
        public Quaternion Turn;
        public int[] Levels = [];
        public string[] Tags = [];
        public Dictionary<string, int>? Scores;

        /// <summary>
        /// The mode of the archive decides whether each call reads or writes the field. No names
        /// are stored, so the order of the calls is the format, and reading must follow the same
        /// order as writing.
        /// </summary>
        public void Serialize(CSerialize ar)
        {
            ar.ReadWriteValue(ref Name);
            ar.ReadWriteValue(ref Outer);
            ar.ReadWriteValue(ref Rotated);
            ar.ReadWriteValue(ref Padding);
            ar.ReadWriteValue(ref Place);
            ar.ReadWriteValue(ref Turn);
            ar.ReadWriteValue(ref Levels!);
            ar.ReadWriteValue(ref Tags!);
            ar.SerializeDictionary(ref Scores, static (CSerialize ar, ref string key, ref int value) =>
            {
                ar.ReadWriteValue(ref key);
                ar.ReadWriteValue(ref value);
            });
        }

        /// <summary>
        /// Here each value goes under a name. The dictionary callback gets the archive as a
        /// parameter because a static lambda cannot capture the outer one.
        /// </summary>
        public void Serialize(SerializeText ar)
        {
            ar.ReadWriteValue("name", ref Name);
            ar.ReadWriteValue("outer", ref Outer);
            ar.ReadWriteValue("rotated", ref Rotated);
            ar.ReadWriteValue("padding", ref Padding);
            ar.ReadWriteValue("place", ref Place);
            ar.ReadWriteValue("turn", ref Turn);
            ar.ReadWriteValue("levels", ref Levels);
            ar.ReadWriteValue("tags", ref Tags);
            ar.SerializeDictionary("scores", ref Scores, static (SerializeText ar, ref string key, ref int value) =>
            {
                ar.ReadWriteValue("key", ref key);
                ar.ReadWriteValue("value", ref value);
            });
        }
    }
}
