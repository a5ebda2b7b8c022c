using Google.Protobuf;
using Google.Protobuf.Reflection;
using Scripting.Binding;
using Scripting.Native;

namespace Scripting.Protocol;

/// <summary>The Lua modules "pb" and "pb.unsafe": encode and decode protocol buffers as tables.</summary>
internal sealed unsafe class ProtocolModule
{
    private readonly LuaState state;
    private readonly MessageDecoder decoder;
    private readonly MessageEncoder encoder;
    private readonly Dictionary<string, ByteString> files = [];
    private readonly Dictionary<string, MessageType> types = [];
    private readonly Dictionary<string, EnumDescriptor> enumerations = [];

    /// <summary>Initializes the protocol buffer library on another thread, because its first use is slow.</summary>
    static ProtocolModule() => Task.Run(static () => FileDescriptor.BuildFromByteStrings([DescriptorReflection.Descriptor.SerializedData]));

    public ProtocolModule(LuaState state)
    {
        this.state = state;
        int unknown = WeakTable.Create(state.Handle, "k");
        decoder = new MessageDecoder(unknown);
        encoder = new MessageEncoder(unknown);
    }

    /// <summary>Loads a descriptor set from a binary string, as written by the protocol compiler.</summary>
    public static int Load(LuaCall call)
    {
        Of(call).Add(call.Bytes(1));
        return 0;
    }

    /// <summary>Loads a descriptor set from a file in the search paths of the scripts.</summary>
    public static int LoadFile(LuaCall call)
    {
        string path = call.Text(1) ?? "";
        Of(call).Add(LuaState.Of(call.Stack).ReadFile(path) ?? throw new LuaArgumentException(0, $"there is no file '{path}' in the scripts folder"));
        return 0;
    }

    public static int Encode(LuaCall call)
    {
        var module = Of(call);
        var type = module.Find(call.Text(1));
        return module.Guarded(call, type, "encoded", static (module, call, type) => Texts.Push(call.Stack, module.encoder.Encode(call.Stack, type, 2)));
    }

    public static int Decode(LuaCall call)
    {
        var module = Of(call);
        var type = module.Find(call.Text(1));
        return module.Guarded(call, type, "decoded", static (module, call, type) => module.decoder.Decode(call.Stack, type, call.Bytes(2)));
    }

    /// <summary>Decodes a message from an address, which must be in the native memory that is mapped for scripts at the moment.</summary>
    public static int DecodeMapped(LuaCall call)
    {
        var module = Of(call);
        var type = module.Find(call.Text(1));
        return module.Guarded(call, type, "decoded", static (module, call, type) =>
            module.decoder.Decode(call.Stack, type, module.state.Mapped.Slice(call.Get<nint>(2), call.Long(3))));
    }

    /// <summary>Returns a table of an enumeration, with the numbers by name and the names by number.</summary>
    public static int Enumeration(LuaCall call)
    {
        string name = call.Text(1) ?? "";
        if (!Of(call).enumerations.TryGetValue(name, out var enumeration)) throw new LuaArgumentException(0, $"no loaded protocol has an enumeration '{name}'");
        Lua.CreateTable(call.Stack, 0, enumeration.Values.Count * 2);
        foreach (var value in enumeration.Values)
        {
            Texts.Push(call.Stack, value.Name);
            Lua.PushInteger(call.Stack, value.Number);
            Lua.RawSet(call.Stack, -3);
            Texts.Push(call.Stack, value.Name);
            Lua.RawSetAt(call.Stack, -2, value.Number);
        }

        return 1;
    }

    private static ProtocolModule Of(LuaCall call) => LuaState.Of(call.Stack).Protocol;

    private MessageType Find(string? name) => types.TryGetValue(name ?? "", out var type)
        ? type
        : throw new LuaArgumentException(0, $"no loaded protocol has a message '{name}'");

    private int Guarded(LuaCall call, MessageType type, string what, Action<ProtocolModule, LuaCall, MessageType> action)
    {
        try
        {
            action(this, call, type);
            return 1;
        }
        catch (InvalidDataException problem)
        {
            throw new LuaArgumentException(0, $"this {type.Name} can't be {what}: {problem.Message}");
        }
    }

    /// <summary>Adds a descriptor set, which may depend on earlier ones.</summary>
    private void Add(ReadOnlySpan<byte> descriptors)
    {
        foreach (var file in FileDescriptorSet.Parser.ParseFrom(descriptors).File) files[file.Name] = file.ToByteString();
        foreach (var file in FileDescriptor.BuildFromByteStrings(files.Values))
        {
            foreach (var enumeration in file.EnumTypes) enumerations[enumeration.FullName] = enumeration;
            foreach (var message in file.MessageTypes) Add(message);
        }
    }

    private void Add(MessageDescriptor message)
    {
        Get(message);
        foreach (var enumeration in message.EnumTypes) enumerations[enumeration.FullName] = enumeration;
        foreach (var nested in message.NestedTypes) Add(nested);
    }

    private MessageType Get(MessageDescriptor message)
    {
        if (types.TryGetValue(message.FullName, out var known)) return known;
        var type = new MessageType(message);
        types.Add(message.FullName, type);
        type.Describe(state, message, Get);
        return type;
    }
}
