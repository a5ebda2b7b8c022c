using Engine.UI.Events;
using KX.Core;
using KX.Entites;

namespace Velmora.Panel;

/// <summary>A button that selects the next enemy when it is tapped, and locks the current target when it is held.</summary>
[Exposed]
public class TargetSwitchButton : View, IPointerDownHandler, IPointerUpHandler
{
    private DelayedCall? hold;
    private int? pressedBy;
    private double startTime;

    /// <summary>The press duration in seconds from which the button counts as held.</summary>
    public float clickTime = 0.5f;

    public void OnPointerDown(PointerEvent pointer)
    {
        if (pressedBy is not null) return;
        (pressedBy, startTime) = (pointer.PointerId, Time.GameTime);
        hold?.Cancel();
        hold = After(clickTime, static () => EntityMainPlayer.p.OrNull()?.CallServerFunc("lockTarget", 0));
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (pressedBy != pointer.PointerId) return;
        pressedBy = null;
        hold?.Cancel();
        if (Time.GameTime - startTime < clickTime) EntityMainPlayer.p.OrNull()?.CallLua("nextEnemy");
    }

    protected override void OnDisable()
    {
        pressedBy = null;
        hold?.Cancel();
    }
}
