using Engine.Media;
using Engine.UI;
using Engine.UI.Controls;
using Nimbrel.Vantkit;
using Velmora.Manager;

namespace KX.Manager;

// For whoever has to wait longer: a film, and a game on a page of the web.
public partial class InitUIView
{
    private UIButton rePlayButton = null!, webGame = null!;
    private VideoPlayer? videoPlayer;

    private void CreateVideo()
    {
        rePlayButton = Find<UIButton>("PanelGroup/VideoPanel/RePlayButton");
        rePlayButton.actionClick = PlayVideo;
        webGame = Find<UIButton>("WebGame");
        webGame.actionClick = WebGame;
        Find<UITab>("TabGroup/VideoTab").actionChange = ShowVideo;
        Transform.Find("TabGroup")!.GameObject.SetActive(jsonData.videoName.Length > 0);
    }

    private void ShowVideo(bool isShown)
    {
        Transform.Find("PanelGroup/ImagePanel")!.GameObject.SetActive(!isShown);
        Transform.Find("PanelGroup/VideoPanel")!.GameObject.SetActive(isShown);
        if (isShown) PlayVideo();
        else videoPlayer.OrNull()?.Pause();
    }

    /// <summary>The film is fetched when somebody wants to see it.</summary>
    private void PlayVideo()
    {
        rePlayButton.GameObject.SetActive(false);
        if (!videoPlayer)
        {
            var screen = Find<RawImage>("PanelGroup/VideoPanel/DisPlayImage");
            videoPlayer = screen.GameObject.AddComponent<VideoPlayer>();
            videoPlayer.Address = $"{PackagedFiles.Address}/videos/{jsonData.videoName}";
            videoPlayer.Prepared += () =>
            {
                screen.Texture = videoPlayer.Texture;
                Fit(screen);
            };
            videoPlayer.Ended += () => rePlayButton.GameObject.SetActive(true);
        }

        videoPlayer!.Play();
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
