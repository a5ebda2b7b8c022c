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

    /// <summary>
    /// Returns the error for the argument whose missing object made a call fail; the same exception if there is none. Many methods accept nil
    /// although they don't declare it, so it can't be refused before the call.
    /// </summary>
    /// <param name="needed">The arguments that are declared as not null, as a bit mask of their indices.</param>
    public static Exception Explain(nint lua, Exception exception, uint needed)
    {
        if (exception is not (NullReferenceException or ArgumentNullException)) return exception;
        for (int place = 1; place < 32; place++)
            if ((needed & 1u << place) != 0 && Arguments.Any(lua, place) is null) return new LuaArgumentException(place, $"is {Describe(lua, place)}: {Describe(exception)}");
        return exception;
    }

    public static string Describe(Exception exception) => $"{exception.GetType().Name}: {exception.Message}\n{exception.StackTrace}";

    private static string Describe(nint lua, int place) => Arguments.Any(lua, place) switch
    {
        null => Handle.At(lua, place) == null ? "nil" : "a destroyed object",
        string text => $"\"{text}\"",
        double.NaN => "NaN",
        LuaTable table => table.Pairs().Exists(static field => field.Value is double.NaN) ? "a table with NaN in it" : "a table",
        LuaFunction => "a function",
        var other => $"{other} ({other.GetType().Name})",
    };
}
