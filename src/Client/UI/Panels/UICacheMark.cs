using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Whether a pooled part of the interface is in use.</summary>
[Exposed]
public enum UIPoolState
{
    Spawned = 0,
    Despawned = 1,
}

/// <summary>Marks a part of the interface that goes back to a pool, and complains when somebody destroys it instead.</summary>
[Exposed]
public class UICacheMark : Behaviour
{
    /// <summary>Where its template lies.</summary>
    [Exposed][Runtime] public string path = "";

    /// <summary>Runs once, when the part is given back.</summary>
    [Exposed][Runtime] public Action? onDespawn;

    [Exposed][Runtime] public UIPoolState state;

    private bool isActive;

    [Exposed]
    public void ResetUI()
    {
        state = UIPoolState.Despawned;
        var told = onDespawn;
        onDespawn = null;
        told?.Invoke();
    }

    protected override void OnEnable() => isActive = true;

    /// <summary>Destruction disables too, but leaves the object as it was.</summary>
    protected override void OnDisable() => isActive = Enabled && GameObject.ActiveInHierarchy;

    protected override void OnAppQuit() => isActive = false;

    protected override void OnDestroy()
    {
        if (isActive) GameLog.LogError($"{Name}{LogTexts.IsDestroyed}");
    }
}
