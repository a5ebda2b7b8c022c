using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Media;
using Engine.UI;
using Engine.UI.Controls;
using Nimbrel.Vantkit;
using Velmora.Manager;

namespace KX.Manager;

// The video on the launcher screen, and the link to a web game.
public partial class InitUIView
{
    private const string Bank = "InitScene/Sounds/launcher";

    private UIButton rePlayButton = null!, webGame = null!;
    private UITab videoTab = null!;
    private RawImage disPlayImage = null!;
    private Texture? introduceImage;
    private VideoPlayer? videoPlayer;
    private Sound? audioPlayer;

    private void CreateVideo()
    {
        rePlayButton = Find<UIButton>("PanelGroup/VideoPanel/RePlayButton");
        rePlayButton.actionClick = PlayVideo;
        webGame = Find<UIButton>("WebGame");
        webGame.actionClick = WebGame;
        disPlayImage = Find<RawImage>("PanelGroup/VideoPanel/DisPlayImage");
        videoTab = Find<UITab>("TabGroup/VideoTab");
        videoTab.actionChange = ChooseVideo;
        Transform.Find("TabGroup")!.GameObject.SetActive(jsonData.videoName.Length > 0);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        audioPlayer?.Stop();
        audioPlayer?.Release();
    }

    private void ChooseVideo(bool isChosen)
    {
        if (isChosen)
        {
            PlayVideo();
            return;
        }

        videoPlayer.OrNull()?.Pause();
        audioPlayer?.Pause();
        ShowVideo(disPlayImage.Texture);
    }

    /// <summary>Shows the video or a still image. For null, or while the slideshow's tab is selected, shows the slideshow instead.</summary>
    private void ShowVideo(Texture? picture)
    {
        disPlayImage.Texture = picture;
        Fit(disPlayImage);
        bool isSeen = videoTab.isOn && picture;
        Transform.Find("PanelGroup/ImagePanel")!.GameObject.SetActive(!isSeen);
        Transform.Find("PanelGroup/VideoPanel")!.GameObject.SetActive(isSeen);
    }

    private void PlayVideo()
    {
        rePlayButton.GameObject.SetActive(false);
        videoPlayer = videoPlayer.OrNull() ?? OpenVideo();
        videoPlayer.Play();
        ShowVideo(videoPlayer.Texture.OrNull() ?? introduceImage);
        if (audioPlayer?.State == SoundState.Sustaining) audioPlayer.Resume();
        else if (videoPlayer.Texture) audioPlayer?.Start();
    }

    /// <summary>Creates the video player, and loads the sound of the video. Called when the video tab is selected for the first time.</summary>
    private VideoPlayer OpenVideo()
    {
        if (AssetStore.LoadBuiltIn<SoundBank>(Bank) is { } bank) Sounds.Add(bank);
        if (Sounds.Find(jsonData.audioName) is { } music) audioPlayer = Sounds.Create(music);
        if (jsonData.introduceImage.Length > 0) introduceImage = LoadPicture(jsonData.introduceImage);

        // Not on the video panel: while that is hidden, the video would never be prepared.
        var player = GameObject.AddComponent<VideoPlayer>();
        player.Address = $"{PackagedFiles.Address}/videos/{jsonData.videoName}";
        player.Prepared += () =>
        {
            ShowVideo(player.Texture);
            if (videoTab.isOn) audioPlayer?.Start();
        };
        player.Ended += () =>
        {
            rePlayButton.GameObject.SetActive(true);
            ShowVideo(introduceImage.OrNull() ?? player.Texture);
        };
        player.Failed += () =>
        {
            Find<UITab>("TabGroup/ImageTab").isOn = true;
            Transform.Find("TabGroup")!.GameObject.SetActive(false);
        };
        return player;
    }

    /// <summary>Shows the button for the web game once there is a download of known size. Without one, the start is too short for a game.</summary>
    private void OfferWebGame(UpdaterUIModel model)
    {
        bool isOffered = model.totalSize > 0 && UpdaterHandler.UpdaterConfig.Current.webGameUrl.Length > 0;
        if (isOffered != webGame.GameObject.ActiveSelf) webGame.GameObject.SetActive(isOffered);
    }

    private static void WebGame() => VantkitWebView.OpenUrl(
        $"{UpdaterHandler.UpdaterConfig.Current.webGameUrl}?v={UpdaterHandler.TimeStamp}", VantkitWebViewOrientation.Auto, isFullScreen: false, isUseURLEcode: false, "", isBrowser: true);
}
