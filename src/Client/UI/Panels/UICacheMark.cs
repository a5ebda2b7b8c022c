using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The state of a pooled interface element.</summary>
[Exposed]
public enum UIPoolState
{
    Spawned = 0,
    Despawned = 1,
}

/// <summary>Marks a pooled interface element, and logs an error when it is destroyed instead of returned to its pool.</summary>
[Exposed]
public class UICacheMark : Behaviour
{
    /// <summary>The path of the template.</summary>
    [Exposed][Runtime] public string path = "";

    /// <summary>Called once, when the element is returned to its pool.</summary>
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

    /// <summary>Notes whether the object is still active: then it is being destroyed, and not deactivated.</summary>
    protected override void OnDisable() => isActive = Enabled && GameObject.ActiveInHierarchy;

    protected override void OnAppQuit() => isActive = false;

    protected override void OnDestroy()
    {
        if (isActive) GameLog.LogError($"{Name}{LogTexts.IsDestroyed}");
    }
}
