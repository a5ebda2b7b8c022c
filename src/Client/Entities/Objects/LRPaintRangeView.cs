using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>Draws a coloured round on the ground below an entity.</summary>
[Exposed]
public class LRPaintRangeView : View
{
    public virtual void Initialize(DisplayEntity entity)
    {
    }

    public virtual void DrawCircleSolid(Transform t, Vector3 center, float radius, Color color)
    {
    }
}
