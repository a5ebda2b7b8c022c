using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Fonts;

namespace KX.Utility;

/// <summary>A short text in the world that has its own mesh and needs no canvas, so that many of them are cheap.</summary>
/// <remarks>
/// One unit is a pixel of the font at its size. Changes take effect with <see cref="Fill"/>, which only <see cref="CSLabel"/> calls by itself.
/// </remarks>
[Exposed]
public partial class CSOutlineLabel : Behaviour
{
    // Buffers of the mesh that is being built. All labels share them, to avoid garbage.
    private static readonly List<Vector3> positions = [];
    private static readonly List<Vector2> uvs = [];
    private static readonly List<Color32> colors = [];
    private static readonly List<int> indices = [];

    private readonly List<CharacterInfo> glyphs = [];
    private readonly List<float> widths = [];
    private readonly List<int> ends = [];
    private string shown = "";
    private bool isMeasured;
    private (Font? Font, int Size, float SpaceX, int RowSpace) measuredWith;
    private bool isReady;
    private Mesh? mesh;
    private MeshRenderer? renderer;

    // ---- Properties ------------------------------------------------------------------------------------------

    /// <summary>The font; null for that of the interface.</summary>
    [Exposed] public Font? font;

    /// <summary>The horizontal alignment of each line: 0 centred, 1 left-aligned, 2 right-aligned.</summary>
    [Exposed] public int anchor;

    /// <summary>Additional space between lines, in pixels of the font.</summary>
    [Exposed] public int rowSpace;

    /// <summary>The font size; 0 for the default size of the font.</summary>
    [Exposed] public int mfontSize;

    /// <summary>Additional space between letters, in pixels of the font.</summary>
    [Exposed] public float mSpaceX;

    [Exposed] public bool mIsoutLine;
    [Exposed] public Vector2 mOutlineDelta;
    [Exposed] public Color mOutColor = Color.White;
    [Exposed] public Color mColor = Color.White;

    /// <summary>Without effect; stored for scripts.</summary>
    [Exposed] public Color mColorInText = Color.White;

    [Stored] private string mText = "";

    /// <summary>
    /// The text. A backslash followed by an n is a line break, too. If there is a tag like "&lt;color=#ff8000&gt;", only the text within it is shown,
    /// in its colour.
    /// </summary>
    [Exposed]
    public string text
    {
        get => mText;
        set
        {
            if (mText == value) return;
            mText = value;
            ParseText();
        }
    }

    [Exposed] public int fontSize { get => mfontSize; set => Change(ref mfontSize, value); }

    [Exposed] public float SpaceX { get => mSpaceX; set => Change(ref mSpaceX, value); }

    [Exposed] public bool IsoutLine { get => mIsoutLine; set => Change(ref mIsoutLine, value); }

    /// <summary>The horizontal and vertical offset of the four copies behind the text that form its outline, in pixels of the font.</summary>
    [Exposed] public Vector2 OutlineDelta { get => mOutlineDelta; set => Change(ref mOutlineDelta, value); }

    [Exposed] public Color OutColor { get => mOutColor; set => Change(ref mOutColor, value); }

    [Exposed] public Color color { get => mColor; set => Change(ref mColor, value); }

    /// <summary>A material that replaces that of the font at the next <see cref="Fill"/>. Its main texture is set to the glyphs.</summary>
    [Exposed, Stored] public Material? CustomMaterial { get; set; }

    // ---- Size ------------------------------------------------------------------------------------------------

    [Exposed] public int row => widths.Count;

    [Exposed] public IReadOnlyList<float> rowWidths => widths;

    /// <summary>The distance from one line to the next, in pixels of the font.</summary>
    [Exposed] public float rowHeight { get; private set; }

    /// <summary>The width of the widest line that the label has ever shown, in pixels of the font. Never decreases.</summary>
    [Exposed] public float preferredWidth { get; private set; }

    /// <summary>Whether the mesh must be rebuilt. Changing a field, such as <see cref="anchor"/>, doesn't set it.</summary>
    [Exposed] public bool IsApplyFill { get; set; }

    [Exposed] public Transform CaheTransform => Transform;

    [Exposed] public RectTransform? rectTransform => Transform as RectTransform;

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Sets the text, and rebuilds the mesh before the call returns.</summary>
    [Exposed]
    public void ForceText(string text)
    {
        this.text = text;
        Fill();
    }

    /// <summary>
    /// Returns the text within a tag like "&lt;color=#ff8000&gt;", and applies its colour to the label. Returns a text without such a tag unchanged.
    /// </summary>
    [Exposed]
    public string StripSymbols(string text)
    {
        if (ColorTag().Match(text) is not { Success: true } match) return text;
        if (Color.TryParse(match.Groups[1].ValueSpan, out var color)) mColor = color;
        return match.Groups[2].Value;
    }

    /// <summary>Rebuilds the mesh of the text.</summary>
    [Exposed]
    public void Fill()
    {
        if (!isReady) return;
        IsApplyFill = false;
        if (!renderer) renderer = GameObject.GetOrAddComponent<MeshRenderer>();
        renderer!.Enabled = shown.Length > 0;
        if (shown.Length == 0) return;
        if (!isMeasured || measuredWith != (font, mfontSize, mSpaceX, rowSpace)) Measure();
        Empty();
        for (int i = 0; i < widths.Count; i++) AddLine(i);

        if (!mesh) mesh = new Mesh { Name = "Text" };
        mesh!.Vertices = CollectionsMarshal.AsSpan(positions);
        mesh.Uvs = CollectionsMarshal.AsSpan(uvs);
        mesh.Colors = CollectionsMarshal.AsSpan(colors);
        mesh.SetTriangles(CollectionsMarshal.AsSpan(indices));
        renderer.Mesh = mesh;
        if (CustomMaterial) CustomMaterial.MainTexture = Font.Material.MainTexture;
        renderer.SharedMaterial = CustomMaterial.OrNull() ?? Font.Material;
    }

    /// <summary>Detaches a copied label from the mesh of the original, and requests a new one.</summary>
    [Exposed]
    public void ClearShareMesh()
    {
        (mesh, IsApplyFill) = (null, true);
        if (GetComponent<MeshRenderer>() is { } other) other.Mesh = null;
    }

    /// <summary>Frees the memory of the mesh buffers that all labels share.</summary>
    [Exposed]
    public static void Clear()
    {
        Empty();
        positions.Capacity = uvs.Capacity = colors.Capacity = indices.Capacity = 0;
    }

    // ---- Life cycle ------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        isReady = true;
        Font.TextureRebuilt += OnGlyphsMoved;
        ParseText();
    }

    protected override void OnDestroy()
    {
        Font.TextureRebuilt -= OnGlyphsMoved;
        if (mesh) Destroy(mesh);
    }

    private void OnGlyphsMoved(Font changed) => (isMeasured, IsApplyFill) = (false, true);

    private void ParseText()
    {
        shown = StripSymbols(mText).Replace("\\n", "\n");
        (isMeasured, IsApplyFill) = (false, true);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        IsApplyFill = true;
    }

    // ---- The mesh --------------------------------------------------------------------------------------------

    private static void Empty()
    {
        positions.Clear();
        uvs.Clear();
        colors.Clear();
        indices.Clear();
    }

    private void Measure()
    {
        // New glyphs may move all others in the texture; the next frame then measures again.
        isMeasured = true;
        measuredWith = (font, mfontSize, mSpaceX, rowSpace);
        glyphs.Clear();
        widths.Clear();
        ends.Clear();
        rowHeight = 0;
        var face = font.OrNull() ?? Font.Default;
        foreach (var line in shown.AsSpan().Split('\n'))
        {
            float width = 0;
            foreach (var rune in shown.AsSpan()[line].EnumerateRunes())
            {
                var glyph = face.GetCharacter(rune.Value, mfontSize);
                width += glyph.Advance + mSpaceX;
                rowHeight = MathF.Max(rowHeight, glyph.GlyphHeight);
                glyphs.Add(glyph);
            }

            widths.Add(MathF.Max(0, width - mSpaceX));
            ends.Add(glyphs.Count);
            preferredWidth = MathF.Max(preferredWidth, widths[^1]);
        }

        rowHeight += rowSpace;
    }

    /// <summary>Adds a line to the mesh. The text follows the copies that form its outline, so that it is drawn over them.</summary>
    private void AddLine(int line)
    {
        var start = new Vector2(anchor switch { 1 => 0, 2 => -widths[line], _ => -widths[line] / 2 }, -rowHeight * line);
        if (mIsoutLine)
        {
            foreach (var side in (ReadOnlySpan<Vector2>)[new(1, 1), new(1, -1), new(-1, 1), new(-1, -1)]) AddCopy(line, start + (side * mOutlineDelta), (Color32)mOutColor);
        }

        AddCopy(line, start, (Color32)mColor);
    }

    private void AddCopy(int line, Vector2 pen, Color32 color)
    {
        for (int i = line == 0 ? 0 : ends[line - 1]; i < ends[line]; i++)
        {
            var glyph = glyphs[i];
            int first = positions.Count;
            positions.AddRange([new(pen.X + glyph.MinX, pen.Y + glyph.MaxY, 0), new(pen.X + glyph.MinX, pen.Y + glyph.MinY, 0), new(pen.X + glyph.MaxX, pen.Y + glyph.MinY, 0), new(pen.X + glyph.MaxX, pen.Y + glyph.MaxY, 0)]);
            uvs.AddRange([glyph.UvTopLeft, glyph.UvBottomLeft, glyph.UvBottomRight, glyph.UvTopRight]);
            colors.AddRange([color, color, color, color]);
            indices.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            pen.X += glyph.Advance + mSpaceX;
        }
    }

    [GeneratedRegex(@"<color=(#[0-9a-fA-F]{6})>([\s\S]*)</color>")]
    private static partial Regex ColorTag();
}
