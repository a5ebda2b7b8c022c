using System.Text.Json;
using Engine.Assets;
using Engine.Graphics;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Tweens;
using KX.Utility;

namespace KX.Manager;

// The slideshow during the start. The images are placed side by side on a strip, which is moved.
public partial class InitUIView : IDragHandler, IEndDragHandler
{
    private const string Template = "InitScene/Prefabs/DisplayedPic";
    private const string Configuration = "Data/displayedPicture";

    private readonly List<RawImage> imageList = [];
    private PictureShow jsonData = new();
    private RectTransform view = null!;
    private PositionTween imageContent = null!;
    private Label tipDescTxt = null!;
    private Vector2 laidOutFor;
    private int imageSub;
    private int direction = 1;
    private float intervalTime;
    private float dragDis;

    private void CreatePictures()
    {
        view = (RectTransform)Transform.Find("PanelGroup/ImagePanel/ImageScroll/View")!;
        imageContent = Find<PositionTween>("PanelGroup/ImagePanel/ImageScroll/View/ImageContent");
        tipDescTxt = Find<Label>("PanelGroup/ImagePanel/TipDesc/TipDescTxt");
        Find<UIButton>("PanelGroup/ImagePanel/DirectionBtn/LeftBtn").actionClick = LeftBtnClick;
        Find<UIButton>("PanelGroup/ImagePanel/DirectionBtn/RightBtn").actionClick = RightBtnClick;

        jsonData = ReadConfiguration();
        if (AssetStore.LoadBuiltIn<GameObject>(Template) is not { } template) return;
        for (int i = 0; i < jsonData.images.Count; i++) imageList.Add(imageContent.Transform.AddChild(template).GetComponent<RawImage>()!);
        if (imageList.Count > 0) Load(0);
    }

    public void LeftBtnClick() => Step(-1);

    public void RightBtnClick() => Step(1);

    void IDragHandler.OnDrag(PointerEvent pointer) => dragDis += pointer.Delta.X;

    void IEndDragHandler.OnEndDrag(PointerEvent pointer)
    {
        if (MathF.Abs(dragDis) >= jsonData.dragDis) Step(dragDis > 0 ? -1 : 1);
        dragDis = 0;
    }

    /// <summary>Shows the next image when the time of the current one is over. After the last image, the slideshow runs backwards.</summary>
    private void MoveImageContent()
    {
        if (imageList.Count == 0) return;
        if (laidOutFor != view.Rect.Size) LayOut();
        intervalTime += Time.UnscaledDeltaTime;
        if (intervalTime < jsonData.time || imageList.Count == 1) return;
        if (imageSub + direction < 0 || imageSub + direction >= imageList.Count) direction = -direction;
        Step(direction);
    }

    private void Step(int by)
    {
        intervalTime = 0;
        int next = Math.Clamp(imageSub + by, 0, Math.Max(0, imageList.Count - 1));
        if (next == imageSub) return;
        imageSub = next;
        Load(next);
        imageContent.from = new Vector3(((RectTransform)imageContent.Transform).AnchoredPosition, 0);
        imageContent.to = PlaceOf(next);
        imageContent.duration = jsonData.moveDuration;
        imageContent.Play();
    }

    /// <summary>Shows an image with its text. Its texture is loaded only now, since most starts end before the second image.</summary>
    private void Load(int index)
    {
        var (picture, shown) = (jsonData.images[index], imageList[index]);
        tipDescTxt.Text = picture.desc;
        if (!shown.Texture) shown.Texture = LoadPicture(picture.image);
        Fit(shown);
    }

    private static Texture2D? LoadPicture(string name) => AssetStore.LoadBuiltIn<Texture2D>($"InitScene/Sprites/{name}");

    private Vector3 PlaceOf(int index) => new(-view.Rect.Width * index, 0, 0);

    private void LayOut()
    {
        laidOutFor = view.Rect.Size;
        for (int i = 0; i < imageList.Count; i++)
        {
            var place = (RectTransform)imageList[i].Transform;
            place.AnchoredPosition = new Vector2(laidOutFor.X * i, 0);
            place.SizeDelta = laidOutFor;
            Fit(imageList[i]);
        }

        Fit(disPlayImage);
        imageContent.PauseTween();
        ((RectTransform)imageContent.Transform).AnchoredPosition = new Vector2(PlaceOf(imageSub).X, 0);
    }

    /// <summary>Crops an image to the aspect ratio of the view, around its centre.</summary>
    private void Fit(RawImage shown)
    {
        var screen = view.Rect.Size;
        if (shown.Texture.OrNull() is not { } texture || screen.Y <= 0) return;
        float wide = screen.X / screen.Y * texture.Height / texture.Width;
        var part = wide > 1 ? new Vector2(1, 1 / wide) : new Vector2(wide, 1);
        shown.UvRect = new Rect((1 - part.X) / 2, (1 - part.Y) / 2, part.X, part.Y);
    }

    private static PictureShow ReadConfiguration()
    {
        try
        {
            if (AssetStore.LoadBuiltIn<TextAsset>(Configuration) is { } text) return UpdateJson.Read<PictureShow>(text.Text);
        }
        catch (JsonException exception)
        {
            GameLog.LogError(Configuration, exception.Message);
        }

        return new PictureShow();
    }

    /// <summary>The configuration of the slideshow and the video: the images, the seconds for each, and the seconds of a transition.</summary>
    private sealed class PictureShow
    {
        public List<Picture> images = [];
        public float time = 3;
        public float moveDuration = 0.6f;

        /// <summary>Pixels that the player has to drag to change the image.</summary>
        public float dragDis = 10;

        /// <summary>The file name of the video in the game's folder "videos"; empty for none.</summary>
        public string videoName = "";

        /// <summary>The name of the launcher's image that is shown before and after the video; empty for none.</summary>
        public string introduceImage = "";

        /// <summary>The path of the sound event that is played with the video; empty for none.</summary>
        public string audioName = "";
    }

    private sealed class Picture
    {
        public string image = "";
        public string desc = "";
    }
}
