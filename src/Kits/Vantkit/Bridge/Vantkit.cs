using System.Runtime.CompilerServices;
using Nimbrel.Local;

namespace Nimbrel.Vantkit;

/// <summary>The account kit: its start, and the one way into its library.</summary>
public static class Vantkit
{
    /// <summary>The name of the library.</summary>
    public const string VantkitAdapter = "VantkitAdapter";

    public static bool initialized { get; private set; }

    public static bool isDebug { get; set; } = true;

    /// <summary>What answers for the kit; the local stand-in until another is set, before the start.</summary>
    public static IVantkitAdapter Adapter { get; set; } = new LocalAccountKit();

    /// <summary>Starts the kit once in a run.</summary>
    public static void Init()
    {
        // Its object is gone when a game was closed and another begins in the same process.
        var center = VantkitMessageCenter.Instance;
        if (initialized) return;
        initialized = true;
        VantkitLog.SetLevel(isDebug ? VantkitLog.Level.Log : VantkitLog.Level.Error);
        Task.Run(JsonInfo.PrepareAll);
        center.Init();
        VantkitCrash.InitCrash();
        VantkitLog.Log("Vantkit initialed !");
    }

    /// <summary>Writes a line, then calls an operation of the library. A failure is logged and never reaches the caller.</summary>
    internal static void Call(string line, string export, object?[]? arguments = null, [CallerMemberName] string operation = "") =>
        Ask<object>(line, export, arguments, operation);

    /// <summary>The same for operations that answer at once; the default when they don't.</summary>
    internal static T? Ask<T>(string line, string export, object?[]? arguments = null, [CallerMemberName] string operation = "")
    {
        try
        {
            if (line.Length > 0) VantkitLog.Log(line);
            return Adapter.Call(export, arguments ?? []) is T answer ? answer : default;
        }
        catch (Exception exception)
        {
            VantkitLog.LogFailure(operation, exception);
            return default;
        }
    }

    /// <summary>Hands an answer of the library to whoever waits for it. It may be the library's own thread, which must not see a failure.</summary>
    internal static void Raise<T>(
        string json, OnVantkitRetEventHandler<T>? handlers, [CallerArgumentExpression(nameof(handlers))] string name = "", [CallerMemberName] string caller = "")
        where T : JsonSerializable, new()
    {
        VantkitLog.Log($"{caller} json= {json}");
        if (handlers is null)
        {
            VantkitLog.LogError($"No callback for {name} !");
            return;
        }

        try
        {
            handlers(JsonSerializable.Read<T>(json));
        }
        catch (Exception exception)
        {
            VantkitLog.LogError(exception.ToString());
        }
    }
}

/// <summary>Hears an answer of the kit.</summary>
public delegate void OnVantkitRetEventHandler<in T>(T ret);

/// <summary>Hears a question of the kit, and answers it at once.</summary>
public delegate string OnVantkitStringRetEventHandler<in T>(T ret);
