using System.Runtime.CompilerServices;
using Nimbrel.Local;

namespace Nimbrel.Vantkit;

/// <summary>Initializes the account kit, and calls the operations of its library.</summary>
public static class Vantkit
{
    /// <summary>The name of the account kit's library.</summary>
    public const string VantkitAdapter = "VantkitAdapter";

    public static bool initialized { get; private set; }

    public static bool isDebug { get; set; } = true;

    /// <summary>The implementation of the account kit: the local stand-in, unless another is set before the start.</summary>
    public static IVantkitAdapter Adapter { get; set; } = new LocalAccountKit();

    /// <summary>Initializes the account kit, once per process.</summary>
    public static void Init()
    {
        // Needed on every call: the object is destroyed when a game is closed and another begins in the same process.
        var center = VantkitMessageCenter.Instance;
        if (initialized) return;
        initialized = true;
        VantkitLog.SetLevel(isDebug ? VantkitLog.Level.Log : VantkitLog.Level.Error);
        Task.Run(JsonInfo.PrepareAll);
        center.Init();
        VantkitCrash.InitCrash();
        VantkitLog.Log("Vantkit initialed !");
    }

    /// <summary>Logs a line, then calls an operation of the library. Exceptions are logged, and never reach the caller.</summary>
    /// <param name="export">The name of the operation in the library.</param>
    /// <param name="operation">The calling method, for the log.</param>
    internal static void Call(string line, string export, object?[]? arguments = null, [CallerMemberName] string operation = "") =>
        Ask<object>(line, export, arguments, operation);

    /// <summary>
    /// Logs a line, then calls an operation of the library and returns its immediate answer. Returns the default value if there is none,
    /// it has another type, or the call throws.
    /// </summary>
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

    /// <summary>Raises an event with an answer of the library. Exceptions are only logged, since the thread may be the library's own.</summary>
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

/// <summary>Handles an answer of the account kit.</summary>
public delegate void OnVantkitRetEventHandler<in T>(T ret);

/// <summary>Handles a question of the account kit, and returns the answer.</summary>
public delegate string OnVantkitStringRetEventHandler<in T>(T ret);
