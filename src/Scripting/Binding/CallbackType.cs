namespace Scripting.Binding;

/// <summary>How a function of Lua becomes a delegate of one type. Generated code sets it.</summary>
internal static class CallbackType<T>
{
    public static Func<LuaFunction, T>? Make { get; set; }
}
