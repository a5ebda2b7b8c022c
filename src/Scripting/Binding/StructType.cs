using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>A struct type without references. Its values are copied into Lua's memory, and so cause no garbage in C#.</summary>
internal abstract unsafe class StructType
{
    private static readonly List<StructType> all = [null!];

    protected StructType(Type type)
    {
        Type = type;
        lock (all)
        {
            Number = all.Count;
            all.Add(this);
        }
    }

    public Type Type { get; }

    /// <summary>Identifies the type in a <see cref="Handle"/>, where objects have 0.</summary>
    public int Number { get; }

    public static StructType Get(int number) => all[number];

    public abstract object Box(void* data);

    public abstract bool AreEqual(void* one, void* other);

    public abstract void Push(LuaState state, nint lua, void* data);
}

/// <inheritdoc/>
internal sealed unsafe class StructType<T> : StructType
{
    public static readonly StructType<T> Instance = new();

    private StructType() : base(typeof(T))
    {
    }

    /// <summary>Whether scripts may write the value as a list of numbers: true for vectors, rotations and colours.</summary>
    public static bool IsListOfFloats { get; } =
        typeof(T) == typeof(Vector2) || typeof(T) == typeof(Vector3) || typeof(T) == typeof(Vector4)
        || typeof(T) == typeof(Quaternion) || typeof(T) == typeof(Color);

    public override object Box(void* data) => Unsafe.Read<T>(data)!;

    public override bool AreEqual(void* one, void* other) => EqualityComparer<T>.Default.Equals(Unsafe.Read<T>(one), Unsafe.Read<T>(other));

    public override void Push(LuaState state, nint lua, void* data) => Push(state, lua, Unsafe.Read<T>(data));

    public void Push(LuaState state, nint lua, T value)
    {
        var handle = (Handle*)Lua.NewUserData(lua, Handle.HeaderSize + Unsafe.SizeOf<T>(), 0);
        handle->Kind = Number;
        Unsafe.Write(handle->Data, value);
        state.Types.PushMetatable(lua, this);
        Lua.SetMetatable(lua, -2);
    }
}
