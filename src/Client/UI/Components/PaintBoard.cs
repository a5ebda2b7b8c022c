using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Layout;
using KX.Manager;

namespace KX.Utility;

/// <summary>A drawing board with a round brush. The drawing can be shown in one colour, and saved to a file.</summary>
/// <remarks>
/// The player draws on the child "PaintBoard". Only its centre, in the size of the child "Background", is shown on <see cref="showPic"/>
/// and saved.
/// </remarks>
[Exposed]
public sealed class PaintBoard : Behaviour, IPointerDownHandler, IPointerUpHandler, IPointerExitHandler, IDragHandler
{
    private static readonly Color32 clearColor = new(0, 0, 0, 0);

    private RectTransform board = null!;
    private RectTransform frame = null!;
    private Color32[] pixels = [];
    private Texture2D? paintTexture;
    private Texture2D? showTexture;
    private int? currentPointer;
    private Vector2 lastPos;
    private bool hasChanged;

    /// <summary>Whether nothing has been drawn or shown yet, so that the textures can still be replaced.</summary>
    private bool isUnused = true;

    /// <summary>The sizes for which the textures were created.</summary>
    private (Vector2 Board, Vector2 Frame) created;

    /// <summary>The image that shows the drawing after a call of <see cref="SetShowPic"/>.</summary>
    [Exposed] public Image? showPic;

    [Exposed] public Color32 paintColor = new(255, 255, 255);

    /// <summary>The single colour to which <see cref="SetShowPic"/> changes the whole drawing.</summary>
    [Exposed] public Color32 showColor = new(255, 255, 255);

    /// <summary>The radius of the brush, in pixels of the board.</summary>
    [Exposed] public int brushSize = 8;

    // Neither this nor actionDrag is ever raised; both are kept for scripts.
    [Exposed] public Action<Vector2>? actionPress { get; set; }

    [Exposed] public Action<Vector2, Vector2>? actionDrag { get; set; }

    /// <summary>Raised when a stroke ends: the pointer is released or leaves the board, or the board is disabled.</summary>
    [Exposed] public Action? actionRelease { get; set; }

    private (Vector2 Board, Vector2 Frame) Sizes => (board.Rect.Size, frame.Rect.Size);

    private int paintWidth => paintTexture!.Width;

    private int paintHeight => paintTexture!.Height;

    // ---- Painting --------------------------------------------------------------------------------------------

    [Exposed]
    public void ClearBoard()
    {
        Array.Fill(pixels, clearColor);
        hasChanged = true;
    }

    /// <summary>Draws a dot with the radius of the brush around a pixel of the board.</summary>
    [Exposed]
    public void DrawCircle(int x, int y)
    {
        SettleSize();
        for (int dy = -brushSize; dy < brushSize; dy++)
        {
            int row = y + dy;
            if (row < 0 || row >= paintHeight) continue;
            for (int dx = -brushSize; dx < brushSize; dx++)
            {
                int column = x + dx;
                if (column >= 0 && column < paintWidth && (dx * dx) + (dy * dy) < brushSize * brushSize) pixels[column + (row * paintWidth)] = paintColor;
            }
        }

        hasChanged = true;
    }

    [Exposed] public void DrawCircle(Vector2 pos) => DrawCircle((int)pos.X, (int)pos.Y);

    /// <summary>Draws a line between two pixels of the board, as a row of closely spaced dots.</summary>
    [Exposed]
    public void DrawLine(Vector2 start, Vector2 end)
    {
        var (x, y, endX, endY) = ((int)start.X, (int)start.Y, (int)end.X, (int)end.Y);
        var (dx, dy) = (Math.Abs(endX - x), Math.Abs(endY - y));
        var (stepX, stepY) = (x < endX ? 1 : -1, y < endY ? 1 : -1);
        for (int error = dx - dy, steps = 1; x != endX || y != endY; steps++)
        {
            if (steps > brushSize >> 2)
            {
                DrawCircle(x, y);
                steps = 0;
            }

            int doubled = error * 2;
            if (doubled > -dy) (error, x) = (error - dy, x + stepX);
            if (doubled < dx) (error, y) = (error + dx, y + stepY);
        }

        DrawCircle(endX, endY);
    }

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed]
    public void OnPointerDown(PointerEvent pointer)
    {
        if (currentPointer is not null) return;
        currentPointer = pointer.PointerId;
        if (TryFindPixel(pointer, out lastPos)) DrawCircle(lastPos);
    }

    [Exposed]
    public void OnDrag(PointerEvent pointer)
    {
        if (currentPointer != pointer.PointerId || !TryFindPixel(pointer, out var pos)) return;
        DrawLine(lastPos, pos);
        lastPos = pos;
    }

    [Exposed]
    public void OnPointerUp(PointerEvent pointer)
    {
        OnDrag(pointer);
        OnPointerExit(pointer);
    }

    [Exposed]
    public void OnPointerExit(PointerEvent pointer)
    {
        if (currentPointer == pointer.PointerId) EndStroke();
    }

    private void EndStroke()
    {
        currentPointer = null;
        actionRelease?.Invoke();
    }

    private bool TryFindPixel(PointerEvent pointer, out Vector2 pixel)
    {
        SettleSize();
        pixel = default;
        if (!board.TryFindPoint(pointer.Position, out var point) || !board.Rect.Contains(point)) return false;
        pixel = (point - board.Rect.Min) / board.Rect.Size * new Vector2(paintWidth, paintHeight);
        return true;
    }

    // ---- Display and saving ----------------------------------------------------------------------------------

    /// <summary>Changes the whole drawing to <see cref="showColor"/>, and shows its centre on <see cref="showPic"/>.</summary>
    [Exposed]
    public void SetShowPic()
    {
        SettleSize();
        for (int i = 0; i < pixels.Length; i++)
            if (pixels[i].A != 0) pixels[i] = showColor;
        hasChanged = true;
        CopyMiddle(showTexture!);
        if (showPic) showPic!.Sprite = Wrap(showTexture!);
    }

    /// <summary>
    /// Saves the centre of the board as "MakeWish/MakeWishPic.png" in the player's data folder. Returns null, or a message for the player when that
    /// fails, for example because the disk is full.
    /// </summary>
    [Exposed]
    public string? GetPaintPicToPNG()
    {
        var texture = new Texture2D(showTexture!.Width, showTexture.Height);
        CopyMiddle(texture);
        PictureFiles.Save(texture, Path.Combine(Folders.Lasting, "MakeWish", "MakeWishPic.png"), out string? problem);
        return problem;
    }

    protected override void OnAdded()
    {
        board = (RectTransform)Transform.Find("PaintBoard")!;
        frame = (RectTransform)Transform.Find("Background")!;
        CreateTextures();
    }

    /// <summary>
    /// Fits the textures to the board before its first use, after which they keep their size. Scripts may draw before the first layout, which is
    /// therefore updated here.
    /// </summary>
    private void SettleSize()
    {
        if (!isUnused) return;
        LayoutSystem.Run();
        if (created != Sizes) CreateTextures();
        isUnused = false;
    }

    /// <summary>Creates the textures in the size of the board and its background.</summary>
    private void CreateTextures()
    {
        Destroy(paintTexture);
        Destroy(showTexture);
        created = Sizes;
        var (whole, middle) = created;
        paintTexture = new Texture2D(Math.Max(1, (int)whole.X), Math.Max(1, (int)whole.Y));
        showTexture = new Texture2D(Math.Clamp((int)middle.X, 1, paintWidth), Math.Clamp((int)middle.Y, 1, paintHeight));
        pixels = new Color32[paintWidth * paintHeight];
        board.GetComponent<Image>()!.Sprite = Wrap(paintTexture);
        ClearBoard();
    }

    protected override void OnLateFrame()
    {
        // A layout sets the size of a new board. A drawing is stretched when the size changes.
        if (isUnused && created != Sizes) CreateTextures();
        if (hasChanged) paintTexture!.SetPixels(pixels);
        hasChanged = false;
    }

    /// <summary>Ends the current stroke, since a disabled board gets no event when the pointer is released.</summary>
    protected override void OnDisable()
    {
        if (currentPointer is not null) EndStroke();
    }

    protected override void OnDestroy()
    {
        actionPress = null;
        actionDrag = null;
        actionRelease = null;
        Destroy(paintTexture);
        Destroy(showTexture);
    }

    private void CopyMiddle(Texture2D into)
    {
        int left = (paintWidth - into.Width) / 2, bottom = (paintHeight - into.Height) / 2;
        for (int row = 0; row < into.Height; row++)
            into.SetData(0, row, into.Width, 1, MemoryMarshal.AsBytes(pixels.AsSpan(left + ((bottom + row) * paintWidth), into.Width)));
    }

    private static Sprite Wrap(Texture2D texture) => new(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f));
}
