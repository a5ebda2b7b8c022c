using Engine.Graphics;
using Engine.UI.Fonts;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Writes a text.</summary>
/// <remarks>
/// Its mesh has four corners for each visible character (top left, top right, bottom right, bottom left), none for spaces
/// and tags. Room left free by a quad tag appears as a character whose texture corners are exactly 0 and 1.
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

    /// <summary>A character of the mesh: where it came from in the text, and its glyph at a whole pixel.</summary>
    private readonly record struct PlacedGlyph(int TextIndex, GlyphKey Key, Vector2 Pixel);

    // ---- What is written and how -----------------------------------------------------------------------------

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

    /// <summary>In units of the interface; 0 takes the font's own size.</summary>
    [Exposed, Stored] public int FontSize { get; set => Rewrite(ref field, value); } = 16;

    [Exposed, Stored] public FontStyle FontStyle { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public Alignment Alignment { get; set => Rewrite(ref field, value); }

    /// <summary>Reads the tags b, i, size, color and quad instead of showing them.</summary>
    [Exposed, Stored] public bool Rich { get; set => Rewrite(ref field, value); } = true;

    /// <summary>Goes on in a new line where the rectangle ends.</summary>
    [Exposed, Stored] public bool Wrap { get; set => Rewrite(ref field, value); } = true;

    /// <summary>Leaves out the lines that don't fit into the rectangle's height.</summary>
    [Exposed, Stored] public bool Truncate { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public float LineSpacing { get; set => Rewrite(ref field, value); } = 1;

    /// <summary>Added between letters, in parts of the font size.</summary>
    [Exposed, Stored] public float LetterSpacing { get; set => Rewrite(ref field, value); }

    /// <summary>How far the outline reaches around the letters; 0 draws none.</summary>
    [Exposed, Stored] public float OutlineWidth { get; set => Rewrite(ref field, value); }

    [Exposed, Stored] public Color OutlineColor { get; set => Rewrite(ref field, value); } = Color.Black;

    // ---- Measures --------------------------------------------------------------------------------------------

    /// <summary>How wide the text is when nothing breaks its lines.</summary>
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

    /// <summary>How high the text is at the rectangle's present width.</summary>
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

    /// <summary>The text that is laid out, where that differs from the one that was given.</summary>
    protected virtual ReadOnlyMemory<char> ShownText => written;

    internal TextLayout Layout => layout;

    /// <summary>The layout as the next picture will show it.</summary>
    internal TextLayout LaidOut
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

    /// <summary>Sets the text to characters that the caller goes on using: what changes all the time leaves no strings behind.</summary>
    public void Write(ReadOnlySpan<char> characters)
    {
        if (characters.SequenceEqual(written.Span)) return;
        if (buffer.Length < characters.Length) buffer = new char[Math.Max(16, characters.Length)];
        characters.CopyTo(buffer);
        text = null;
        layout.Forget();
        Show(buffer.AsMemory(0, characters.Length));
    }

    /// <summary>Which four corners of the mesh, counted in fours, show a character of the text; -1 for spaces and tags.</summary>
    [Exposed]
    public int GetQuad(int textIndex)
    {
        for (int i = 0; i < placed.Count; i++)
            if (placed[i].TextIndex == textIndex) return i;
        return -1;
    }

    // ---- The mesh --------------------------------------------------------------------------------------------

    protected override void BuildMesh(UIMesh mesh)
    {
        placed.Clear();
        var text = LaidOut;
        placed.EnsureCapacity(text.Cells.Length);
        AddText(mesh, text);
    }

    /// <summary>Writes another text into a mesh as this label would write it: for what derives from it and decorates its own.</summary>
    protected void AddText(UIMesh mesh, string other)
    {
        int own = placed.Count;
        var second = new TextLayout();
        second.Update(other.AsMemory(), Settings);
        AddText(mesh, second);
        placed.RemoveRange(own, placed.Count - own);
    }

    protected override void FinishMesh(UIMesh mesh)
    {
        if (placed.Count == 0 || mesh.VertexCount == 0) return;
        // Effects may have turned the four corners of a character into two triangles with three each.
        int stride = mesh.IndexCount == mesh.VertexCount ? 6 : 4;
        HidePictures(mesh, stride);
        if (OutlineWidth > 0 && OutlineColor.A > 0) AddOutline(mesh, stride);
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
                else if (cell.Kind == CellKind.Picture) AddPicture(mesh, cell, corner + cell.Position);
            }
        }
    }

    private void AddGlyph(UIMesh mesh, in TextCell cell, Vector2 pen, float scale)
    {
        var (key, pixel) = GlyphPlacer.Place(cell, pen, scale);
        placed.Add(new PlacedGlyph(cell.Index, key, pixel));
        GlyphPlacer.Add(mesh, key, pixel, scale, cell.Color);
    }

    private void AddPicture(UIMesh mesh, in TextCell cell, Vector2 at)
    {
        placed.Add(new PlacedGlyph(cell.Index, default, default));
        mesh.AddQuad(new Rect(at.X, at.Y, cell.Width, cell.Size), new Rect(0, 0, 1, 1), cell.Color);
    }

    private void HidePictures(UIMesh mesh, int stride)
    {
        for (int i = 0; i < placed.Count; i++)
            if (placed[i].Key == default) mesh.Vertices.Slice(i * stride, stride).Fill(mesh.Vertices[i * stride]);
    }

    private void AddOutline(UIMesh mesh, int stride)
    {
        float scale = Drawn.PixelScale;
        short width = (short)Math.Clamp(OutlineWidth * scale * 16, 1, short.MaxValue);
        int firstIndex = mesh.IndexCount;
        for (int i = 0; i < placed.Count; i++)
        {
            if (placed[i].Key == default) continue;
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

    /// <summary>Changes what the text looks like, and with it how much room it needs.</summary>
    private void Rewrite<T>(ref T field, T value)
    {
        if (Change(ref field, value)) MarkLayoutDirty();
    }
}
