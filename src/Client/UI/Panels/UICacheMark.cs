using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Whether a copy from an object pool is in use, or waits in the pool.</summary>
[Exposed]
public enum UIPoolState
{
    Spawned = 0,
    Despawned = 1,
}

/// <summary>Marks a copy from an object pool. Logs an error when the copy is destroyed while it is active, instead of returned to the pool.</summary>
[Exposed]
public class UICacheMark : Behaviour
{
    /// <summary>The path of the template from which the object was copied, in lower case.</summary>
    [Exposed][Runtime] public string path = "";

    /// <summary>Called once, when the object with this component is returned to its pool.</summary>
    [Exposed][Runtime] public Action? onDespawn;

    [Exposed][Runtime] public UIPoolState state;

    private bool isActive;

    [Exposed]
    public void ResetUI()
    {
        state = UIPoolState.Despawned;
        var callback = onDespawn;
        onDespawn = null;
        callback?.Invoke();
    }

    protected override void OnEnable() => isActive = true;

    /// <summary>Records whether the object is being destroyed: it is then still active, unlike when it is deactivated.</summary>
    protected override void OnDisable() => isActive = Enabled && GameObject.ActiveInHierarchy;

    protected override void OnAppQuit() => isActive = false;

    protected override void OnDestroy()
    {
        if (isActive) GameLog.LogError($"{Name}{LogTexts.IsDestroyed}");
    }
}
