using Engine.Graphics;
using Engine.UI;
using Engine.UI.Fonts;

namespace Engine.Gui;

/// <summary>Builds the mesh of a window from boxes and texts. Positions count from the top left, as in the layout.</summary>
internal sealed class GuiPainter
{
    private readonly CanvasMesh mesh = new();
    private readonly CanvasMaterials look;
    private readonly UIMesh scratch = new();
    private readonly Stack<Vector4> clips = new();
    private float scale = 1;
    private Vector2 origin;

    public GuiPainter() => look = new CanvasMaterials(mesh);

    /// <summary>The clipping rectangle in pixels: left, bottom, right, top.</summary>
    private Vector4 Clip => clips.Peek();

    public void Begin(in Matrix4x4 matrix)
    {
        scale = matrix.M11;
        origin = new Vector2(matrix.M41, GraphicsDevice.ScreenHeight - matrix.M42);
        mesh.Begin();
        clips.Clear();
        clips.Push(new Vector4(0, 0, GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight));
    }

    public void End()
    {
        look.Refresh();
        ScreenPainter.Draw(look, Matrix4x4.Identity);
    }

    public void PushClip(Rect area)
    {
        var pixels = ToPixels(area);
        var outer = Clip;
        clips.Push(new Vector4(
            MathF.Max(outer.X, pixels.X), MathF.Max(outer.Y, pixels.Y), MathF.Min(outer.Z, pixels.XMax), MathF.Min(outer.W, pixels.YMax)));
    }

    public void PopClip() => clips.Pop();

    /// <summary>Whether a pixel, counted from the bottom left of the screen, lies within the clipping rectangle.</summary>
    public bool Shows(Vector2 pixel) => pixel.X >= Clip.X && pixel.Y >= Clip.Y && pixel.X < Clip.Z && pixel.Y < Clip.W;

    public bool IsVisible(Rect area)
    {
        var pixels = ToPixels(area);
        return pixels.X < Clip.Z && pixels.XMax > Clip.X && pixels.Y < Clip.W && pixels.YMax > Clip.Y;
    }

    /// <summary>Draws a box with a border and rounded corners. Returns an id with which <see cref="MoveBox"/> can change it later.</summary>
    public int Box(Rect rect, Color fill, Color line, float radius)
    {
        BuildBox(rect, fill, line, radius);
        return mesh.Append(scratch, DrawKind.Box, null, Clip);
    }

    public void MoveBox(int mark, Rect rect, Color fill, Color line, float radius)
    {
        BuildBox(rect, fill, line, radius);
        mesh.Replace(mark, scratch, DrawKind.Box, -1, Clip);
    }

    /// <summary>Draws a text that is already laid out.</summary>
    /// <param name="corner">Its upper left corner in layout coordinates, with y downwards.</param>
    public void Text(TextLayout layout, Vector2 corner, Color tint)
    {
        scratch.Clear();
        var pixel = new Vector2(MathF.Round(origin.X + (corner.X * scale)), MathF.Round(origin.Y - (corner.Y * scale)));
        foreach (var line in layout.Lines)
        {
            if (pixel.Y - ((line.Top + line.Height) * scale) > Clip.W || pixel.Y - (line.Top * scale) < Clip.Y) continue;
            foreach (ref readonly var cell in layout.Cells[line.First..line.End])
            {
                if (cell.Kind != CellKind.Glyph) continue;
                var (key, at) = GlyphPlacer.Place(cell, pixel + (cell.Position * scale), scale);
                GlyphPlacer.Add(scratch, key, at, 1, tint == Color.White ? cell.Color : (Color32)((Color)cell.Color * tint));
            }
        }

        mesh.Append(scratch, DrawKind.Glyph, GlyphAtlas.Shared.Texture, Clip);
    }

    private void BuildBox(Rect rect, Color fill, Color line, float radius)
    {
        scratch.Clear();
        var pixels = ToPixels(rect);
        BoxMesh.AddFill(scratch, pixels, radius * scale, (Color32)fill, (Color32)fill);
        BoxMesh.AddLine(scratch, pixels, radius * scale, 1, (Color32)line);
    }

    /// <summary>Converts a layout rectangle to pixels from the bottom left, rounded to whole ones, so that thin lines are sharp.</summary>
    private Rect ToPixels(Rect rect) => Rect.FromMinMax(
        new Vector2(MathF.Round(origin.X + (rect.X * scale)), MathF.Round(origin.Y - (rect.YMax * scale))),
        new Vector2(MathF.Round(origin.X + (rect.XMax * scale)), MathF.Round(origin.Y - (rect.Y * scale))));
}
