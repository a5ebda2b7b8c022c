/*
 * Pins down the byte format of the serializer and the behaviour of the objects that are read from
 * it. The first test compares single values with exact bytes, and the others encode whole trees
 * and frames, decode them into other objects and compare the results. Input that is missing, cut
 * off or too long has to make Decode return false instead of throwing.
 */
using Nimbrel;
using Nimbrel.LockStep;

namespace Client.Tests.Services;

public sealed class RecordTests
{
    [Fact]
    public void Cloud_kit_values_are_serialized_as_big_endian_bytes_with_length_prefixes()
    {
        (object? Value, string Bytes)[] cases =
        [
            (true, "01"), ((byte)7, "07"), ((short)-2, "FFFE"), (1, "00000001"), (-1L, "FFFFFFFFFFFFFFFF"), ((ushort)5, "00000005"), (5u, "0000000000000005"),
            ("abc", "00000003616263"), ("", "00000000"), (new byte[] { 1, 2 }, "000000020102"), (TreeNodeTag.New, "00000004"),
            (new List<string> { "a" }, "000000010000000161"), (new[] { 1, 2 }, "000000020000000100000002"),
            (new Dictionary<int, bool> { [3] = true }, "000000010000000301"),
            (new UserInfo { ChannelID = 3, OpenID = "é" }, "0000000300000002C3A9"),
        ];
        // The values are passed as objects, so the writer picks the format by the runtime type.
        // Unsigned numbers take twice their own size: a ushort fills 4 bytes and a uint 8. The
        // prefix of a string counts its UTF-8 bytes, so "é" has the length 2.
        foreach (var (value, bytes) in cases)
        {
            var writer = new CorvaleBufferWriter();
            writer.Write(value);
            Assert.Equal(bytes, Convert.ToHexString(writer.GetBufferData()));
        }

        var shortList = new CorvaleBufferWriter();
        // The requested count of 3 exceeds the single element, so the prefix has to be the real
        // count of 1.
        shortList.Write(new[] { 7 }, 3);
        Assert.Equal("0000000100000007", Convert.ToHexString(shortList.GetBufferData()));

        var growing = new CorvaleBufferWriter();
        // The text needs 200 bytes, 4 for its length and 196 for its letters, so the capacity
        // includes room to spare.
        growing.Write(new string('x', 196));
        Assert.Equal(656, growing.Capacity);
        Assert.Throws<NotSupportedException>(() => growing.Write((object)1.5));
    }

    [Fact]
    public void A_server_tree_survives_serialization_and_a_damaged_one_is_refused()
    {
        var leaf = new LeafNode { Id = 11, ParentId = 1, Name = "Brook", Url = "::1", Flag = TreeNodeFlag.Crown, CustomData = new RoutlanCustomData { Attr1 = 7 } };
        leaf.RoleCollection.RoleInfos.Add(new RoutlanRoleInfo { RoleId = ulong.MaxValue, RoleName = "Ada" });
        var tree = new TreeInfo { Nodes = { new NodeWrapper(new CategoryNode { Id = 1, CustomData = null }), new NodeWrapper(leaf) } };
        Assert.True(tree.Encode(out byte[]? bytes));

        var read = new TreeInfo();
        Assert.True(read.Decode(bytes));
        Assert.True(read.Encode(out byte[]? again));
        // Comparing the bytes of a second encoding covers each encoded field without listing them,
        // including the category's CustomData of null.
        Assert.Equal(bytes, again);
        Assert.Equal("Ada", Assert.IsType<LeafNode>(read.Nodes[1].Node).RoleCollection.RoleInfos[0].RoleName);

        // Empty input is a valid tree, but null is not.
        Assert.True(new TreeInfo().Decode([]));
        Assert.False(new TreeInfo().Decode((byte[]?)null));
        Assert.False(new TreeInfo().Decode(bytes![..^3]));
        // Read as a big-endian count, the first four bytes are 2147483647, with a single byte left
        // to back it up.
        Assert.False(new TreeInfo().Decode([0x7F, 0xFF, 0xFF, 0xFF, 0]));
    }

    [Fact]
    public void Deserializing_a_lockstep_frame_reuses_the_objects_of_the_previous_one()
    {
        // ValidDataCount limits what is sent: the third entry is left out, so the reader ends up
        // with two.
        var sent = new FrameInfo { FrameId = 9, ValidDataCount = 2, DataCollection = { new RelayData { PlayerId = 1, dataLength = 3 }, new RelayData { PlayerId = 2, SequenceId = 5 }, new RelayData() } };
        (sent.DataCollection[0].data[2], sent.DataCollection[0].SequenceId) = (7, 4);
        Assert.True(sent.Encode(out byte[]? bytes));

        // The old length of 9 has to be overwritten, because the object that holds it is kept for
        // the first entry.
        var read = new FrameInfo { DataCollection = { new RelayData { dataLength = 9 } } };
        var kept = read.DataCollection[0];
        Assert.True(read.Decode(bytes));
        Assert.Equal((9, 2, 2), (read.FrameId, read.ValidDataCount, read.DataCollection.Count));
        Assert.Same(kept, read.DataCollection[0]);
        Assert.Equal((3, 7, 4, 5), (kept.dataLength, kept.data[2], kept.SequenceId, read.DataCollection[1].SequenceId));
    }

    [Fact]
    public void Decoding_a_lockstep_frame_with_too_much_data_fails()
    {
        var tooLong = new CorvaleBufferWriter();
        foreach (int number in (int[])[1, 1, 1, 1, 1, 1]) tooLong.Write(number);
        // The array is complete after its length prefix of 1025, so unlike the cut-off tree above,
        // it doesn't end early.
        tooLong.Write(new byte[1025]);
        Assert.False(new FrameInfo().Decode(tooLong.GetBufferData()));
    }
}
