using Engine.UI.Events;
using KX.Core;
using KX.Entites;

namespace Velmora.Panel;

/// <summary>Tapped, it asks for the next foe; held, it stays with the one there is.</summary>
[Exposed]
public class TargetSwitchButton : View, IPointerDownHandler, IPointerUpHandler
{
    private DelayedCall? hold;
    private int? pressedBy;
    private double startTime;

    /// <summary>Seconds from which on a press is no tap.</summary>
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
