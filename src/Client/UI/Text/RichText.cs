using System.Globalization;
using Engine.Graphics;
using Engine.UI;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>Called before a label requests its first sprite of an atlas.</summary>
/// <param name="atlas">Null for images without an atlas.</param>
public delegate void CustomAddAtlas(string? atlas);

/// <summary>Called for each requested atlas when the label is destroyed.</summary>
/// <param name="atlas">Null for images without an atlas.</param>
public delegate void CustomClearAtlas(string? atlas);

/// <summary>Returns a sprite of an atlas, or null if there is none of this name.</summary>
/// <param name="atlas">Null for images without an atlas.</param>
public delegate Sprite? CustomGetSprite(string spriteName, string? atlas);

/// <summary>A text label with inline images, links and underlines.</summary>
/// <remarks>
/// <c>&lt;#atlas/name^size^width&gt;</c> shows an image; everything but the name is optional. The size is the height, and the width is relative
/// to it. If the name is a number, <c>:4</c> after it shows an animation of four frames, beginning with that number.
/// <c>&lt;a=target&gt;…&lt;/a&gt;</c> is a link, <c>&lt;uline color=red&gt;…&lt;/uline&gt;</c> underlines.
/// </remarks>
[Exposed]
public class RichText : Label, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler
{
    /// <summary>The duration of an animation frame, in seconds.</summary>
    private const float FrameDuration = 0.1f;

    /// <summary>The maximum number of frames of an inline animation. Further ones are ignored.</summary>
    private const int MaxFrames = 64;

    /// <summary>Maximum number of updates of the images in a row, in case a callback changes the text each time.</summary>
    private const int MaxTextChanges = 8;

    private static readonly List<Rect> boxes = [];

    private readonly Markup markup = new();
    private readonly List<string?> atlases = [];

    /// <summary>The inline images in their order. Unused ones have scale 0. Stored, so that a copy of the label reuses them.</summary>
    [Stored] private List<Image> images = [];

    /// <summary>The atlas of the sprite that each image shows, since names are unique only within an atlas.</summary>
    [Stored] private List<string?> shownAtlases = [];

    /// <summary>The animation frames of each image; none for a static one.</summary>
    private readonly List<Sprite[]> animations = [];

    private float time;
    private int frame;
    private bool isUpdatingImages;

    /// <summary>The number of inline images that fit into the laid out text. Further ones are in truncated lines.</summary>
    private int placedImages;

    [Exposed] public CustomAddAtlas? customAddAtlas { get; set; }

    [Exposed] public CustomClearAtlas? customClearAtlas { get; set; }

    [Exposed] public CustomGetSprite? customGetSprite { get; set; }

    /// <summary>Raised when the text is clicked, with the target of the link, or with an empty text if no link was hit.</summary>
    [Exposed] public Action<string>? onHrefClick { get; set; }

    [Exposed] public float preferredWidth => PreferredWidth;

    [Exposed] public float preferredHeight => PreferredHeight;

    protected override ReadOnlyMemory<char> ShownText => markup.Read(Text, FontSize).AsMemory();

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed]
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (RectTransform.TryFindPoint(pointer.Position, out var point)) onHrefClick?.Invoke(FindLink(point));
    }

    /// <summary>Does nothing, but has to exist: otherwise, a parent such as a scroll list would get the press, and the text no click.</summary>
    [Exposed]
    public virtual void OnPointerDown(PointerEvent pointer)
    {
    }

    [Exposed]
    public virtual void OnPointerUp(PointerEvent pointer)
    {
    }

    private string FindLink(Vector2 point)
    {
        foreach (var link in markup.Links)
        {
            boxes.Clear();
            FindBoxes(link.From, link.To, boxes);
            foreach (var box in boxes)
                if (box.Contains(point)) return link.Name;
        }

        return "";
    }

    // ---- The mesh --------------------------------------------------------------------------------------------

    [Exposed] public void SetVerticesDirty() => MarkMeshDirty();

    public override void MarkMeshDirty()
    {
        base.MarkMeshDirty();
        if (IsActiveAndEnabled && !isUpdatingImages) UpdateImages();
    }

    protected override void BuildMesh(UIMesh mesh)
    {
        placedImages = 0;
        base.BuildMesh(mesh);
        for (int i = 0; i < images.Count; i++)
            if (images[i]) images[i].RectTransform.LocalScale = i < placedImages && markup.Pictures[i].Name.Length > 0 ? Vector3.One : Vector3.Zero;
        foreach (var (color, from, to) in markup.Underlines) AddUnderline(mesh, from, to, color ?? (Color32)Color);
    }

    // ---- Images ----------------------------------------------------------------------------------------------

    protected override void PlacePicture(int textIndex, Rect room)
    {
        for (int i = 0; i < markup.Pictures.Count && i < images.Count; i++)
        {
            if (markup.Pictures[i].TextIndex != textIndex || !images[i]) continue;
            images[i].RectTransform.SizeDelta = room.Size;
            images[i].RectTransform.LocalPosition = new Vector3(room.Center, 0);
            placedImages = i + 1;
        }
    }

    protected override void OnFrame()
    {
        if (animations.Count == 0) return;
        time += Time.DeltaTime;
        if (time < FrameDuration) return;
        time = 0;
        frame++;
        for (int i = 0; i < animations.Count; i++)
            if (animations[i].Length > 0 && images[i]) images[i].Sprite = GetCurrentFrame(animations[i]);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        foreach (string? atlas in atlases) customClearAtlas?.Invoke(atlas);
        atlases.Clear();
        (customAddAtlas, customClearAtlas, customGetSprite) = (null, null, null);
    }

    /// <summary>Shows the images of the current text, also if the callbacks for atlases and sprites change it.</summary>
    private void UpdateImages()
    {
        isUpdatingImages = true;
        try
        {
            string? text = null;
            for (int i = 0; text != Text && i < MaxTextChanges; i++) ShowImages(text = Text);
        }
        finally
        {
            isUpdatingImages = false;
        }
    }

    private void ShowImages(string text)
    {
        markup.Read(text, FontSize);
        var pictures = markup.Pictures;
        animations.Clear();
        if (pictures.Count == 0 && images.Count == 0) return;
        for (int i = images.Count - 1; i >= 0; i--)
        {
            if (images[i]) continue;
            images.RemoveAt(i);
            shownAtlases.RemoveAt(i);
        }

        while (images.Count < pictures.Count)
        {
            images.Add(AddImage());
            shownAtlases.Add(null);
        }

        for (int i = 0; i < images.Count && i < pictures.Count; i++) Show(i, pictures[i]);
    }

    private void Show(int at, in PictureInfo picture)
    {
        var image = images[at];
        animations.Add(picture.Frames > 1 ? GetFrames(picture) : []);
        if (picture.Frames > 1) image.Sprite = GetCurrentFrame(animations[^1]);
        else if (image.Sprite.OrNull()?.Name != picture.Name || shownAtlases[at] != picture.Atlas) image.Sprite = GetSprite(picture.Name, picture.Atlas);
        shownAtlases[at] = picture.Atlas;
    }

    /// <summary>
    /// Returns the current frame of an animation. All images of the label share one frame counter, which continues when the text is rebuilt.
    /// </summary>
    private Sprite? GetCurrentFrame(Sprite[] frames) => frames.Length > 0 ? frames[frame % frames.Length] : null;

    private Sprite[] GetFrames(in PictureInfo picture)
    {
        if (!int.TryParse(picture.Name, NumberStyles.None, CultureInfo.InvariantCulture, out int first)) return [];
        string? atlas = picture.Atlas;
        return [.. Enumerable.Range(first, Math.Min(picture.Frames, MaxFrames)).Select(number => GetSprite($"{number}", atlas)).OfType<Sprite>()];
    }

    private Sprite? GetSprite(string name, string? atlas)
    {
        if (!atlases.Contains(atlas))
        {
            atlases.Add(atlas);
            customAddAtlas?.Invoke(atlas);
        }

        return customGetSprite?.Invoke(name, atlas);
    }

    private Image AddImage()
    {
        var child = new GameObject("Picture", typeof(RectTransform), typeof(Image)) { Layer = GameObject.Layer };
        child.Transform.SetParent(Transform, keepWorldPlacement: false);
        var image = child.GetComponent<Image>()!;
        image.RaycastTarget = false;
        return image;
    }
}
