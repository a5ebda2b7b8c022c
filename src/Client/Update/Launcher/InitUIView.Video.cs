using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Media;
using Engine.UI;
using Engine.UI.Controls;
using Nimbrel.Vantkit;
using Velmora.Manager;

namespace KX.Manager;

// For whoever has to wait longer: a film, and a game on a page of the web.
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

    /// <summary>The film takes the place of the pictures only while it is chosen and there is something of it to see.</summary>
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

    /// <summary>Film and sound are fetched when somebody wants to see them.</summary>
    private VideoPlayer OpenVideo()
    {
        if (AssetStore.LoadBuiltIn<SoundBank>(Bank) is { } bank) Sounds.Add(bank);
        if (Sounds.Find(jsonData.audioName) is { } music) audioPlayer = Sounds.Create(music);
        if (jsonData.introduceImage.Length > 0) introduceImage = LoadPicture(jsonData.introduceImage);

        // On a panel that is hidden it would never prepare.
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

    /// <summary>Only who has something to download has the time for it.</summary>
    private void OfferWebGame(UpdaterUIModel model)
    {
        bool isOffered = model.totalSize > 0 && UpdaterHandler.UpdaterConfig.Current.webGameUrl.Length > 0;
        if (isOffered != webGame.GameObject.ActiveSelf) webGame.GameObject.SetActive(isOffered);
    }

    private static void WebGame() => VantkitWebView.OpenUrl(
        $"{UpdaterHandler.UpdaterConfig.Current.webGameUrl}?v={UpdaterHandler.TimeStamp}", VantkitWebViewOrientation.Auto, isFullScreen: false, isUseURLEcode: false, "", isBrowser: true);
}
