using KX.Core;

namespace KX.Manager;

/// <summary>Owns the interface: its canvases and its panels.</summary>
[Exposed]
public class UIManager : View
{
    /// <summary>Takes a panel away for good.</summary>
    [Exposed] public void DestroyUIView(UIView view) => EngineObject.Destroy(view.GameObject);
}
