using Scripting.Native;

namespace Scripting.Binding;

/// <summary>Creates the errors for wrong arguments of a script's call.</summary>
internal static unsafe class ArgumentErrors
{
    public static LuaArgumentException WrongSelf<T>(Handle* self)
    {
        if (self == null) return new(0, "the object is missing: methods are called with a colon, as in 'thing:Act()'");
        return new(0, self->IsGone ? "the object is destroyed" : $"the object is no {typeof(T).Name}");
    }

    public static LuaArgumentException Mismatch(nint lua, int place, string expected) => new(place, $"should be {expected}, not {Describe(lua, place)}");

    public static LuaArgumentException NoOverload(nint lua, int firstPlace)
    {
        var given = new List<string>();
        for (int place = firstPlace; place <= Lua.Top(lua); place++) given.Add(Describe(lua, place));
        return new(0, $"no overload takes ({string.Join(", ", given)})");
    }

    /// <summary>Throws for a table element that can't be converted if strings are wanted, else does nothing. It is on top of the stack.</summary>
    /// <param name="table">The stack index of the table.</param>
    public static void RefuseInTable<T>(nint lua, int table)
    {
        if (typeof(T) == typeof(string) && Arguments.Any(lua, -1) is not null) throw new LuaArgumentException(table, $"should be a table of strings, not one with {Describe(lua, -1)} in it");
    }

    private static string Describe(nint lua, int place) => Arguments.Any(lua, place) switch
    {
        null => "nil",
        string text => $"\"{text}\"",
        double.NaN => "NaN",
        LuaTable table => table.Pairs().Exists(static field => field.Value is double.NaN) ? "a table with NaN in it" : "a table",
        LuaFunction => "a function",
        var other => $"{other} ({other.GetType().Name})",
    };
}
