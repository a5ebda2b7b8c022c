using KX.Core;

namespace KX;

/// <summary>Knows the ground heights of the current map.</summary>
public class MapCfgMgr : View
{
    /// <summary>Called when the map is ready to be entered.</summary>
    public Action? enterGameAction;

    public void Init() => enterGameAction?.Invoke();
}
