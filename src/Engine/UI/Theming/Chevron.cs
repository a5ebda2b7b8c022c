/*
 * Draws an arrow as two strokes that meet at a tip. While enabled, it listens to the nearest
 * control found at or above its object, whose state changes mark the mesh dirty; the next build
 * then reads IsMarked to choose the direction.
 */
using Engine.UI.Controls;

namespace Engine.UI.Theming;

/// <summary>The arrow of a dropdown: points down, and up while its control is open.</summary>
internal sealed class Chevron : Graphic
{
    private const float Thickness = 1.6f;

    private Selectable? control;

    internal override DrawKind DrawKind => DrawKind.Box;

    protected override void BuildMesh(UIMesh mesh)
    {
        var rect = RectTransform.Rect;
        float turn = control.OrNull()?.IsMarked == true ? -1 : 1;
        // At a height of 10, the tip is 1.6 below the centre and the arms end 2 above it; a turn
        // of -1 mirrors both.
        var tip = rect.Center + new Vector2(0, -rect.Height * 0.16f * turn);
        var rise = new Vector2(0, rect.Height * 0.36f * turn);
        AddStroke(mesh, tip, tip + rise - new Vector2(rect.Width * 0.36f, 0));
        AddStroke(mesh, tip, tip + rise + new Vector2(rect.Width * 0.36f, 0));
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        control = GetComponentInParent<Selectable>();
        if (control) control!.StateChanged += MarkMeshDirty;
        Color = Theme.Current.Ivory.WithAlpha(0.7f);
    }

    protected internal override void OnDisable()
    {
        // Uses the control remembered by OnEnable, so the handler is removed from the same object
        // that it was added to.
        if (control) control!.StateChanged -= MarkMeshDirty;
        base.OnDisable();
    }

    /// <summary>Adds a slanted line with round ends.</summary>
    private void AddStroke(UIMesh mesh, Vector2 from, Vector2 to)
    {
        var along = Vector2.Normalize(to - from);
        var across = new Vector2(-along.Y, along.X);
        var center = (from + to) / 2;
        // Half the thickness is added at each end, so the round ends are centred on the given
        // points.
        var half = new Vector2((Vector2.Distance(from, to) + Thickness) / 2, Thickness / 2);
        var shape = new Vector4(half, half.Y, 0);
        // Leaves a margin of one unit around the stroke on all sides.
        var reach = half + Vector2.One;
        mesh.AddQuad(Corner(-reach.X, reach.Y), Corner(reach.X, reach.Y), Corner(reach.X, -reach.Y), Corner(-reach.X, -reach.Y));

        UIVertex Corner(float x, float y) =>
            new(new Vector3(center + (along * x) + (across * y), 0), new Vector2(x, y), (Color32)Color) { Shape = shape };
    }
}
