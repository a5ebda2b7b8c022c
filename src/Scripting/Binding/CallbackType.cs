namespace Scripting.Binding;

/// <summary>The conversion from a Lua function to one delegate type. Set by generated code for delegate types of exposed members.</summary>
internal static class CallbackType<T>
{
    public static Func<LuaFunction, T>? Make { get; set; }
}
