using Engine.Assets;
using Engine.Audio;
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
    private VideoPlayer? videoPlayer;
    private Sound? audioPlayer;

    private void CreateVideo()
    {
        rePlayButton = Find<UIButton>("PanelGroup/VideoPanel/RePlayButton");
        rePlayButton.actionClick = PlayVideo;
        webGame = Find<UIButton>("WebGame");
        webGame.actionClick = WebGame;
        Find<UITab>("TabGroup/VideoTab").actionChange = ShowVideo;
        Transform.Find("TabGroup")!.GameObject.SetActive(jsonData.videoName.Length > 0);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        audioPlayer?.Stop();
        audioPlayer?.Release();
    }

    private void ShowVideo(bool isShown)
    {
        Transform.Find("PanelGroup/ImagePanel")!.GameObject.SetActive(!isShown);
        Transform.Find("PanelGroup/VideoPanel")!.GameObject.SetActive(isShown);
        if (isShown)
        {
            PlayVideo();
            return;
        }

        videoPlayer.OrNull()?.Pause();
        audioPlayer?.Pause();
    }

    private void PlayVideo()
    {
        rePlayButton.GameObject.SetActive(false);
        videoPlayer = videoPlayer.OrNull() ?? OpenVideo();
        videoPlayer.Play();
        if (audioPlayer?.State == SoundState.Sustaining) audioPlayer.Resume();
        else if (videoPlayer.Texture) audioPlayer?.Start();
    }

    /// <summary>Film and sound are fetched when somebody wants to see them.</summary>
    private VideoPlayer OpenVideo()
    {
        if (AssetStore.LoadBuiltIn<SoundBank>(Bank) is { } bank) Sounds.Add(bank);
        if (Sounds.Find(jsonData.audioName) is { } music) audioPlayer = Sounds.Create(music);

        var screen = Find<RawImage>("PanelGroup/VideoPanel/DisPlayImage");
        var player = screen.GameObject.AddComponent<VideoPlayer>();
        player.Address = $"{PackagedFiles.Address}/videos/{jsonData.videoName}";
        player.Ended += () => rePlayButton.GameObject.SetActive(true);
        player.Prepared += () =>
        {
            screen.Texture = player.Texture;
            Fit(screen);
            audioPlayer?.Start();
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
