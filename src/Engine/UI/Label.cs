using System.Runtime.CompilerServices;
using Engine.Graphics;
using Engine.UI.Fonts;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Shows text.</summary>
/// <remarks>
/// Mesh effects get four vertices per visible character (top left, top right, bottom right, bottom left), and none for spaces
/// and tags.
/// </remarks>
[Exposed]
public class Label : Graphic, ILayoutElement
{
    private readonly TextLayout layout = new();
    private readonly List<PlacedGlyph> placed = [];
    private ReadOnlyMemory<char> written;
    private char[] buffer = [];
    private string? text = "";
    private Font? font;

    /// <summary>The glyph of a character in the mesh, and the whole pixel at which it and its outline are drawn.</summary>
    private readonly record struct PlacedGlyph(GlyphKey Key, Vector2 Pixel);

    // ---- Text and style --------------------------------------------------------------------------------------

    [Exposed, Stored]
    public virtual string Text
    {
        get => text ??= new string(written.Span);
        set
        {
            value ??= "";
            if (value.AsSpan().SequenceEqual(written.Span)) return;
            text = value;
            Show(value.AsMemory());
        }
    }

    [Exposed, Stored]
    public Font Font
    {
        get => font.OrNull() ?? Font.Default;
        set => Rewrite(ref font, value);
    }

    /// <summary>In units of the interface; 0 for the font's own size.</summary>
    [Exposed, Stored] public int FontSize { get; set => Rewrite(ref field, value); } = 16;

    [Exposed, Stored] public FontStyle FontStyle { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public Alignment Alignment { get; set => Rewrite(ref field, value); }

    /// <summary>Whether the tags b, i, size, color and quad are parsed. Otherwise they are shown.</summary>
    [Exposed, Stored] public bool Rich { get; set => Rewrite(ref field, value); } = true;

    /// <summary>Word wrap: whether lines that are too long are broken.</summary>
    [Exposed, Stored] public bool Wrap { get; set => Rewrite(ref field, value); } = true;

    /// <summary>Whether lines beyond the height of the rectangle are left out, except for the first.</summary>
    [Exposed, Stored] public bool Truncate { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public float LineSpacing { get; set => Rewrite(ref field, value); } = 1;

    /// <summary>Additional space between letters, as a fraction of the font size.</summary>
    [Exposed, Stored] public float LetterSpacing { get; set => Rewrite(ref field, value); }

    /// <summary>The width of the outline around the letters, in units of the interface; 0 for none.</summary>
    [Exposed, Stored] public float OutlineWidth { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public Color OutlineColor { get; set => Rewrite(ref field, value); } = Color.Black;

    // ---- Size ------------------------------------------------------------------------------------------------

    /// <summary>The width of the text without wrapping.</summary>
    [Exposed]
    public virtual float PreferredWidth
    {
        get
        {
            layout.Read(ShownText, Settings);
            layout.GetHeight(0);
            return layout.Width;
        }
    }

    /// <summary>The height of the text at the current width of the rectangle.</summary>
    [Exposed]
    public virtual float PreferredHeight
    {
        get
        {
            layout.Read(ShownText, Settings);
            return layout.GetHeight(RectTransform.Rect.Width);
        }
    }

    public int LayoutPriority => 0;

    public override Texture? MainTexture => GlyphAtlas.Shared.Texture;

    internal override DrawKind DrawKind => DrawKind.Glyph;

    /// <summary>The text that is laid out. Derived classes override it to show something else than <see cref="Text"/>.</summary>
    protected virtual ReadOnlyMemory<char> ShownText => written;

    internal TextLayout Layout => layout;

    /// <summary>The layout of the current text. Each read breaks the lines and positions the glyphs anew.</summary>
    internal TextLayout UpdatedLayout
    {
        get
        {
            layout.Update(ShownText, Settings);
            return layout;
        }
    }

    private TextSettings Settings => new(Font, FontSize > 0 ? FontSize : Font.FontSize, (Color32)Color, RectTransform.Rect.Size)
    {
        Style = FontStyle,
        Rich = Rich,
        Alignment = Alignment,
        Wrap = Wrap,
        Truncate = Truncate,
        LineSpacing = LineSpacing,
        LetterSpacing = LetterSpacing,
    };

    public LayoutSizes GetLayoutSizes(int axis) => new(0, axis == 0 ? MathF.Ceiling(PreferredWidth) : PreferredHeight, -1);

    /// <summary>Sets the text from a buffer that the caller can reuse. Frequently changing text allocates no strings this way.</summary>
    public void Write(ReadOnlySpan<char> characters)
    {
        if (characters.SequenceEqual(written.Span)) return;
        if (buffer.Length < characters.Length) buffer = new char[Math.Max(16, characters.Length)];
        characters.CopyTo(buffer);
        text = null;
        layout.Invalidate();
        Show(buffer.AsMemory(0, characters.Length));
    }

    /// <summary>Sets an interpolated text without allocating a string.</summary>
    public void Write(ref DefaultInterpolatedStringHandler text)
    {
        Write(text.Text);
        text.Clear();
    }

    /// <summary>Finds the rectangles that a range of the text covers: one per line, in local space.</summary>
    /// <param name="to">The index after the last character of the range.</param>
    public void FindBoxes(int from, int to, List<Rect> into)
    {
        var text = UpdatedLayout;
        var rect = RectTransform.Rect;
        foreach (var line in text.Lines)
            if (text.TryFindSpan(line, from, to, out float left, out float right)) into.Add(new Rect(rect.X + left, rect.YMax - line.Top - line.Height, right - left, line.Height));
    }

    // ---- The mesh --------------------------------------------------------------------------------------------

    protected override void BuildMesh(UIMesh mesh)
    {
        placed.Clear();
        var text = UpdatedLayout;
        placed.EnsureCapacity(text.Cells.Length);
        AddText(mesh, text);
    }

    /// <summary>Adds an underline below a range of the text, with the thickness of the font's underscore.</summary>
    /// <param name="to">The index after the last character of the range.</param>
    protected void AddUnderline(UIMesh mesh, int from, int to, Color32 color)
    {
        float scale = Drawn.PixelScale;
        var face = Font.Find('_', FontStyle, out ushort glyph, out _);
        var image = GlyphAtlas.Shared.Get(new GlyphKey(face, glyph, Settings.Size * scale, Font.GetSyntheticStyle(face, FontStyle), 0, 0));
        // The middle of the glyph, stretched to the length of the text.
        var middle = new Rect(image.U + (image.UWidth / 2), image.V, 0, image.VHeight);
        var rect = RectTransform.Rect;
        foreach (var line in layout.Lines)
        {
            if (!layout.TryFindSpan(line, from, to, out float left, out float right)) continue;
            float pen = MathF.Round((rect.YMax - line.Top - line.Ascent) * scale);
            mesh.AddQuad(new Rect(rect.X + left, (pen + image.Top - image.Height) / scale, right - left, image.Height / scale), middle, color);
        }
    }

    /// <summary>Called for each visible inline image (quad tag), so that derived classes can place it.</summary>
    /// <param name="textIndex">The index of the tag in the text.</param>
    /// <param name="room">The rectangle for the image, in local space.</param>
    protected virtual void PlacePicture(int textIndex, Rect room)
    {
    }

    protected override void FinishMesh(UIMesh mesh)
    {
        if (placed.Count > 0 && mesh.VertexCount > 0 && OutlineWidth > 0 && OutlineColor.A > 0) AddOutline(mesh);
    }

    private void AddText(UIMesh mesh, TextLayout text)
    {
        var rect = RectTransform.Rect;
        var corner = new Vector2(rect.X, rect.YMax);
        float scale = Drawn.PixelScale;
        foreach (var line in text.Lines)
        {
            foreach (ref readonly var cell in text.Cells[line.First..line.End])
            {
                if (cell.Kind == CellKind.Glyph) AddGlyph(mesh, cell, (corner + cell.Position) * scale, scale);
                else if (cell.Kind == CellKind.Picture) PlacePicture(cell.Index, RoomOf(cell, corner + cell.Position));
            }
        }
    }

    private static Rect RoomOf(in TextCell picture, Vector2 pen) => new(pen.X, pen.Y - (picture.Size * TextLayout.PictureDescent), picture.Width, picture.Size);

    private void AddGlyph(UIMesh mesh, in TextCell cell, Vector2 pen, float scale)
    {
        var (key, pixel) = GlyphPlacer.Place(cell, pen, scale);
        placed.Add(new PlacedGlyph(key, pixel));
        GlyphPlacer.Add(mesh, key, pixel, scale, cell.Color);
    }

    private void AddOutline(UIMesh mesh)
    {
        // Mesh effects may have replaced the four vertices of a character by two triangles with three each.
        int stride = mesh.IndexCount == mesh.VertexCount ? 6 : 4;
        float scale = Drawn.PixelScale;
        short width = (short)Math.Clamp(OutlineWidth * scale * 16, 1, short.MaxValue);
        int firstIndex = mesh.IndexCount;
        for (int i = 0; i < placed.Count; i++)
        {
            float alpha = mesh.Vertices[i * stride].Color.A / 255f;
            GlyphPlacer.Add(mesh, placed[i].Key with { Outline = width }, placed[i].Pixel, scale, (Color32)(OutlineColor * new Color(1, 1, 1, alpha)));
        }

        mesh.MoveToBack(firstIndex);
    }

    private void Show(ReadOnlyMemory<char> characters)
    {
        written = characters;
        MarkMeshDirty();
        MarkLayoutDirty();
    }

    /// <summary>Sets a field and, if the value differs, marks mesh and layout to be updated.</summary>
    private void Rewrite<T>(ref T field, T value)
    {
        if (Change(ref field, value)) MarkLayoutDirty();
    }
}
