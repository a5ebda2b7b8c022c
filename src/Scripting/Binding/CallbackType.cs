namespace Scripting.Binding;

/// <summary>The conversion from a Lua function to one delegate type. Set by generated code.</summary>
internal static class CallbackType<T>
{
    public static Func<LuaFunction, T>? Make { get; set; }
}
