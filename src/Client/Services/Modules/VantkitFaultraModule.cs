/*
 * Starts crash reporting as soon as the module is constructed, and answers the reporter's
 * questions through an event handler that is attached and detached by the overridden observer
 * methods.
 */
using Nimbrel.Vantkit;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace VantkitVelmora;

/// <summary>Starts the crash reporters, and answers their requests for extra data with fixed texts.</summary>
public sealed class VantkitFaultraModule : VantkitModuleBase
{
    public VantkitFaultraModule() => VantkitCrash.InitCrash();

    protected override void RegisterLoginObserver() => VantkitCrash.CrashBaseRetEvent += OnCrashBaseRetEvent;

    protected override void UnregisterLoginObserver() => VantkitCrash.CrashBaseRetEvent -= OnCrashBaseRetEvent;

    public void SetCrashCallback() => VantkitCrash.SetCrashCallback();

    /// <summary>
    /// The returned text is the answer itself: a question for extra data gets the constant's own
    /// name, and an unknown one an empty string.
    /// </summary>
    private static string OnCrashBaseRetEvent(VantkitBaseRet question) => question.MethodNameId switch
    {
        VANTKIT_CRASH_CALLBACK_EXTRA_DATA => nameof(VANTKIT_CRASH_CALLBACK_EXTRA_DATA),
        VANTKIT_CRASH_CALLBACK_EXTRA_MESSAGE => nameof(VANTKIT_CRASH_CALLBACK_EXTRA_MESSAGE),
        _ => "",
    };
}
