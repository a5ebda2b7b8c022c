/*
 * Sends messages both ways between the generated C# classes and the Lua module pb, so that each
 * side checks the other's bytes. The constructor loads sample.pb and leaves pb and unsafe as
 * globals, which the scripts of the tests rely on. C# passes encoded bytes in through globals, and
 * Encoded brings a Lua table back as bytes. Errors in scripts land in the failures list, so tests
 * of valid input assert that it is empty and the others look for one message in it.
 */
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Scripting.Tests.Protocol;

namespace Scripting.Tests;

/// <summary>Lua's encoder and decoder against the generated C# code of the same .proto file.</summary>
public sealed unsafe class ProtocolTests : IDisposable
{
    private readonly LuaState lua = new();
    private readonly List<LuaException> failures = [];

    public ProtocolTests()
    {
        lua.Failed = failures.Add;
        lua.AddSearchPath(AppContext.BaseDirectory);
        // The file name has no path, so the directory of the test program must be among the search
        // paths before this runs.
        lua.DoString("pb = require 'pb' pb.loadfile('sample.pb') unsafe = require 'pb.unsafe'");
    }

    public void Dispose() => lua.Dispose();

    [Fact]
    public void Message_survives_decoding_and_encoding_in_a_script()
    {
        // Takes values at the edges of their types. Level is set to 0 in one bag entry and left
        // out in the other, because a script must be able to tell the two apart.
        var message = new Everything
        {
            Double = 1.5,
            Float = -2.25f,
            Int32 = -7,
            Uint64 = ulong.MaxValue,
            Sint32 = -3,
            Fixed32 = uint.MaxValue,
            Sfixed64 = long.MinValue,
            Bool = true,
            Bytes = ByteString.CopyFrom(0, 255),
            Packed = { 1, -2, 300 },
            Words = { "", "zwei" },
            Items = { new Item { Id = 1L << 60, Name = "剑", Grade = Grade.Rare } },
            Bag = { ["a"] = new Item { Level = 0 }, ["b"] = new Item() },
            Flags = { [0] = true, [5] = false },
            Use = new Item { Id = 9 },
        };

        // Of two members of a oneof, the later one counts.
        lua.Globals.Set("bytes", new Everything { Say = "hello" }.ToByteArray().Concat(message.ToByteArray()).ToArray());

        var results = lua.DoString("""
            m = pb.decode("sample.Everything", bytes)
            return m.int32, m.uint64, m.items[1].name, m.items[1].grade == pb.enum("sample.Grade").RARE, m.bag.a.level, m.bag.b.level,
              m.flags[5], m.action, m.use.id, #m.packed, m.say
            """);

        Assert.Empty(failures);
        // Lua's integers are signed, so the largest uint64 arrives as -1. Level is 0 for "a" but
        // nil for "b". The bytes hold say before use, so action is "use" and say is nil.
        Assert.Equal([-7L, -1L, "剑", true, 0L, null, false, "use", 9L, 3L, null], results);
        Assert.Equal(message, Everything.Parser.ParseFrom(Encoded("m")));
    }

    [Fact]
    public void Decoded_message_has_defaults_for_missing_fields_and_keeps_unknown_ones()
    {
        var results = lua.DoString("""
            local e = pb.decode("sample.Everything", "")
            return e.double, e.bytes, e.bool, #e.items, next(e.bag), e.use, pb.decode("sample.Item", "").grade
            """);
        // The double field yields 0.0, which would not equal 0L as an object, so doubles are
        // turned into long first. Lists and maps are empty tables, while a missing message is nil.
        Assert.Equal([0L, "", false, 0L, null, null, 0L], results!.Select(value => value is double number ? (long)number : value));

        lua.Globals.Set("bytes", new Everything { Int32 = 5, Say = "hello", Packed = { 4 } }.ToByteArray());
        // Changes one field through sample.Old and encodes again. Say and Packed have to come back
        // unchanged, even though the script never touches them.
        lua.DoString("old = pb.decode('sample.Old', bytes) old.int32 = 6");
        var renewed = Everything.Parser.ParseFrom(Encoded("old", "sample.Old"));
        Assert.Equal(new Everything { Int32 = 6, Say = "hello", Packed = { 4 } }, renewed);
    }

    /// <summary>
    /// The two truncated cases begin with the tag of field 2 and a length. The first announces 5
    /// bytes but has 2. The second announces 2^64 - 1, a length that would wrap around if it were
    /// added to a position before the check.
    /// </summary>
    [Theory]
    [InlineData("pb.encode('sample.Item', { nmae = 'x' })", "a sample.Item has no field 'nmae'")]
    [InlineData("pb.encode('sample.Everything', { int32 = 3000000000 })", "'int32' should be between")]
    [InlineData("pb.encode('sample.Everything', { items = { 5 } })", "a sample.Item is a table")]
    [InlineData("pb.encode('sample.Item', { grade = 'BEST' })", "'grade' should be a sample.Grade")]
    [InlineData("pb.decode('sample.Item', '\\18\\5ab')", "it is truncated")]
    [InlineData("pb.decode('sample.Item', '\\18\\255\\255\\255\\255\\255\\255\\255\\255\\255\\1')", "it is truncated")]
    [InlineData("pb.decode('sample.Nothing', '')", "no loaded protocol has a message 'sample.Nothing'")]
    public void Encoding_or_decoding_an_invalid_message_is_an_error(string script, string message)
    {
        lua.DoString(script);
        Assert.Contains(message, Assert.Single(failures).Message);
    }

    /// <summary>Scripts can load descriptors with floating-point map keys, which the protocol compiler refuses.</summary>
    [Fact]
    public void Decoded_map_with_a_NaN_key_is_an_error()
    {
        // A map is encoded as a repeated message with a key and a value, and MapEntry marks it as
        // such. A double key makes NaN possible, which Lua refuses as a table key.
        var entry = new DescriptorProto { Name = "BagEntry", Options = new MessageOptions { MapEntry = true } };
        entry.Field.Add(new FieldDescriptorProto { Name = "key", Number = 1, Type = FieldDescriptorProto.Types.Type.Double, Label = FieldDescriptorProto.Types.Label.Optional });
        entry.Field.Add(new FieldDescriptorProto { Name = "value", Number = 2, Type = FieldDescriptorProto.Types.Type.Int32, Label = FieldDescriptorProto.Types.Label.Optional });
        var odd = new DescriptorProto { Name = "Odd", NestedType = { entry } };
        odd.Field.Add(new FieldDescriptorProto { Name = "bag", Number = 1, Type = FieldDescriptorProto.Types.Type.Message, TypeName = ".Odd.BagEntry", Label = FieldDescriptorProto.Types.Label.Repeated });
        var files = new FileDescriptorSet { File = { new FileDescriptorProto { Name = "odd.proto", Syntax = "proto3", MessageType = { odd } } } };

        lua.Globals.Set("odd", files.ToByteArray());
        // The entry's length of 11 covers the key's tag, the 8 bytes of the double, and 2 bytes
        // for the value. The message is well-formed, so only the key can cause the error.
        lua.DoString("pb.load(odd) pb.decode('Odd', '\\x0a\\x0b\\x09' .. string.pack('<d', 0/0) .. '\\x10\\x01')");
        Assert.Contains("an invalid key", Assert.Single(failures).Message);
    }

    [Fact]
    public void Decoding_a_message_by_address_reads_only_memory_mapped_for_scripts()
    {
        lua.DoString("function read(address, size) return unsafe.decode('sample.Item', address, size).name end");
        var read = lua.GetFunction("read")!;
        byte[] bytes = new Item { Name = "Mia" }.ToByteArray();
        // The array has to stay in place while scripts use its address, also after the mapping has
        // ended.
        fixed (byte* start = bytes)
        {
            // The range is readable only until the mapping is disposed. One byte more at the end,
            // or one byte before the start, has to be refused; the same call that succeeds here
            // fails after the block.
            using (lua.MapMemory((nint)start, bytes.Length))
            {
                Assert.Equal("Mia", read.Call<string>((nint)start, bytes.Length));
                Assert.Null(read.Call<string>((nint)start, bytes.Length + 1));
                Assert.Null(read.Call<string>((nint)start - 1, 1));
            }

            Assert.Null(read.Call<string>((nint)start, bytes.Length));
            // With this size, the end of the range overflows.
            Assert.Null(read.Call<string>((nint)start, long.MaxValue - (nint)start + 1 + bytes.Length));
        }

        Assert.Equal(4, failures.Count(failure => failure.Message.Contains("not mapped")));
    }

    /// <summary>
    /// Encodes the value of a Lua variable and returns the bytes. The variable must be a global,
    /// because each DoString is a chunk of its own and can't see another's locals. Failures are
    /// checked first, since an error would leave an older value in encoded.
    /// </summary>
    private byte[] Encoded(string variable, string type = "sample.Everything")
    {
        lua.DoString($"encoded = pb.encode('{type}', {variable})");
        Assert.Empty(failures);
        return lua.Globals.Get<byte[]>("encoded")!;
    }
}
