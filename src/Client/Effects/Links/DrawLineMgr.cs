using Engine.Rendering;

namespace KX.Game;

/// <summary>Draws a straight line, such as a rope, from its object to <see cref="p1"/>.</summary>
public class DrawLineMgr : Behaviour
{
    public Transform? p1;

    private LineRenderer? line;

    protected override void OnFirstFrame() => line = GetComponent<LineRenderer>();

    protected override void OnLateFrame()
    {
        if (!line || !p1 || line.PointCount < 2) return;
        line.SetPoint(0, Transform.Position);
        line.SetPoint(1, p1.Position);
    }
}
