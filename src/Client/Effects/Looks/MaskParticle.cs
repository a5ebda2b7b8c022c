using Engine.Graphics;
using Engine.UI;

namespace KX.Game;

/// <summary>Clips particles in the interface at the edges of its own rectangle, such as the visible area of a list.</summary>
public class MaskParticle : Behaviour
{
    private static readonly PropertyId left = "_MinX", bottom = "_MinY", right = "_MaxX", top = "_MaxY";

    /// <summary>The particles' materials, which receive the clipping rectangle. Those after an empty entry are ignored.</summary>
    public Material?[] materialList = [];

    private readonly Vector3[] corners = new Vector3[4];
    private Vector3? lastPos;

    protected override void OnFixedStep()
    {
        if (lastPos is { } last && Mathx.AreEqual(Transform.Position, last)) return;
        lastPos = Transform.Position;
        SetMask();
    }

    private void SetMask()
    {
        if (Transform is not RectTransform area) return;
        area.GetWorldCorners(corners);
        foreach (var material in materialList)
        {
            if (!material) return;
            material.SetFloat(left, corners[0].X);
            material.SetFloat(bottom, corners[0].Y);
            material.SetFloat(right, corners[2].X);
            material.SetFloat(top, corners[2].Y);
        }
    }
}
