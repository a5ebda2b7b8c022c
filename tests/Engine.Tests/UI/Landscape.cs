/*
 * Paints a static backdrop from vertex colours alone. BuildMesh adds the sky first and then five
 * ridges from far to near, so each ridge covers the foot of the one behind it. All shapes scale
 * with the rectangle, and every vertex goes through At, which gives it the same texture
 * coordinate.
 */
using Engine.UI;

namespace Engine.Tests.UI;

/// <summary>Hills at dusk from a few hundred triangles, as a background for translucent panels.</summary>
public sealed class Landscape : Graphic
{
    private static readonly Color skyTop = new(0.2f, 0.25f, 0.42f), skyLow = new(0.98f, 0.72f, 0.48f);
    private static readonly Color far = new(0.62f, 0.5f, 0.53f), near = new(0.13f, 0.17f, 0.17f);

    protected override void BuildMesh(UIMesh mesh)
    {
        var rect = RectTransform.Rect;
        AddSky(mesh, rect);
        for (int ridge = 0; ridge < 5; ridge++) AddRidge(mesh, rect, ridge);
    }

    private static void AddSky(UIMesh mesh, Rect rect)
    {
        float horizon = rect.Y + (rect.Height * 0.35f);
        mesh.AddQuad(At(rect.X, rect.YMax, skyTop), At(rect.XMax, rect.YMax, skyTop), At(rect.XMax, horizon, skyLow), At(rect.X, horizon, skyLow));
    }

    private static void AddRidge(UIMesh mesh, Rect rect, int ridge)
    {
        // A fixed seed per ridge, 3 to 7, gives the same hills at every rebuild of the mesh.
        var random = new Random(ridge + 3);
        // Crests lie at 62, 49, 36, 23 and 10 % of the height, and peaks stray by at most 8 %. The
        // farthest ridge thus stays above 54 % and hides the sky's lower edge at 35 %.
        float depth = ridge / 4f, crest = rect.Y + (rect.Height * (0.62f - (0.13f * ridge)));
        var color = Color.Lerp(far, near, MathF.Sqrt(depth));
        float step = rect.Height * (0.09f + (0.03f * ridge)), x = rect.X - step;
        var last = new Vector2(x, crest);
        while (x < rect.XMax + step)
        {
            x += step * (0.6f + (random.NextSingle() * 0.8f));
            var next = new Vector2(x, crest + ((random.NextSingle() - 0.5f) * rect.Height * 0.16f));
            var foot = new Vector2((last.X + next.X) / 2, rect.Y);
            var lit = Color.Lerp(color, skyLow, next.Y > last.Y ? 0.14f : 0.02f);
            AddTriangle(mesh, last, next, foot, lit);
            // The two outer triangles reach a full step sideways at the bottom. The next foot is
            // at most 0.7 steps from the shared peak, so no gap opens between neighbours.
            AddTriangle(mesh, last, foot, new Vector2(last.X - step, rect.Y), color);
            AddTriangle(mesh, next, new Vector2(next.X + step, rect.Y), foot, Color.Lerp(color, Color.Black, 0.08f));
            last = next;
        }
    }

    private static void AddTriangle(UIMesh mesh, Vector2 a, Vector2 b, Vector2 c, Color color)
    {
        int first = mesh.AddVertex(At(a.X, a.Y, color));
        mesh.AddVertex(At(b.X, b.Y, color));
        mesh.AddVertex(At(c.X, c.Y, color));
        mesh.AddTriangle(first, first + 1, first + 2);
    }

    private static UIVertex At(float x, float y, Color color) => new(new Vector3(x, y, 0), new Vector2(0.5f), (Color32)color);
}
