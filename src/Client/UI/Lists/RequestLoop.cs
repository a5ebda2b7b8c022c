using KX.Core;

namespace KX.Utility;

/// <summary>Applies the requested changes of a list one after the other. Changes that callbacks request meanwhile come after the current one.</summary>
/// <param name="applyNext">Applies what is requested. Returns false if nothing is.</param>
internal sealed class RequestLoop(Component list, Func<bool> applyNext)
{
    /// <summary>The maximum number of changes in one call of <see cref="Run"/>. Stops a callback that requests another change each time.</summary>
    private const int MaxChangesPerCall = 64;

    public bool IsRunning { get; private set; }

    public void Run()
    {
        if (IsRunning) return;
        IsRunning = true;
        try
        {
            int changes = 0;
            while (changes < MaxChangesPerCall && applyNext()) changes++;
            if (changes == MaxChangesPerCall) GameLog.LogError($"{list.Name}: a callback requests another change each time.");
        }
        finally
        {
            IsRunning = false;
        }
    }
}
