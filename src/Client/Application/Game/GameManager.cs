using System.Collections;
using Engine.Graphics;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;
using Startup;

namespace KX.Manager;

/// <summary>Global state and services for code and scripts: platform, server time, frame rate, network changes, application events.</summary>
[Exposed]
public partial class GameManager : View
{
    private const double SecondsBetweenNetworkChecks = 3;

    // ---- Static state ----------------------------------------------------------------------------------------

    /// <summary>The publisher's id for this kind of build, see <see cref="PlatformEnum"/>; -1 until it is read from the device.</summary>
    [Exposed] public static int platFormID { get => ClientBuild.PlatformId; set => ClientBuild.PlatformId = value; }

    public static int platChannelID => ClientBuild.ChannelId;

    public static string uid = "";

    [Exposed] public static string openId { get => PlayerAccount.Current.OpenId; set => PlayerAccount.Current.OpenId = value; }

    /// <summary>Whether the publisher's kits update the game, instead of its own updaters.</summary>
    [Exposed] public static bool usesurgelAndTorrin { get => ClientBuild.IsUpdatedByKits; set => ClientBuild.IsUpdatedByKits = value; }

    [Exposed] public static int isCodeEncrypt;

    // ---- State for scripts -----------------------------------------------------------------------------------

    [Exposed] public int gameFps;

    /// <summary>The height of the camera notch in the screen, in pixels.</summary>
    [Exposed] public int notchSize;

    /// <summary>The network status for scripts. Always 0, which means "no network": the client sets no other value.</summary>
    [Exposed] public int lastStatus;

    /// <summary>The duration of the fog transitions by <see cref="UpdateFogSetting"/>, in seconds.</summary>
    [Exposed] public float fogLerpTime = 20;

    /// <summary>A render resolution in percent of the screen's, read from the stored settings at the start. The renderer doesn't use it.</summary>
    [Exposed] public int screenScale { get; private set; }

    /// <summary>The client's configuration, the script table "kx.configs".</summary>
    [Exposed] public LuaTable? gameConfig => GameSettings.OfClient;

    /// <summary>The player's settings, the script table "kx.settings".</summary>
    [Exposed] public LuaTable? gameSetting => GameSettings.OfPlayer;

    [Exposed]
    public override string[] messages =>
    [
        "onGetServerTime", "resetServerTime", "NET_CONNECTED", "NET_DISCONNECTED", "CHANGE_SETTING_SHOW_COLLIDER",
        "logToZuvo", "logToUser", "enablePublish", "enableLogUpload", "OUTPUT_LOG_FILE",
    ];

    // ----------------------------------------------------------------------------------------------------------

    private int networkReachability;
    private double nextTime;
    private bool isDownloadPaused;

    /// <summary>Returns the server time in seconds; before the first synchronization, the seconds since the start.</summary>
    [Exposed] public double GameTime() => ServerClock.Now;

    /// <summary>Returns the memory that the scripts use, in bytes; 0 before they are started.</summary>
    public static int GetLuaMemory() => AppFacade.luaManager.OrNull()?.LuaGC((int)CollectorAction.Count) << 10 ?? 0;

    /// <summary>Returns the free disk space for downloads, in bytes; 0 when it is unknown.</summary>
    public static long GetAvailMemory() => DeviceInfo.device.FreeStorage ?? 0;

    /// <summary>Passes a screenshot to the callback, which owns it, at the end of the frame. The caller runs the routine.</summary>
    public static IEnumerator CaptureScreen(Action<Texture2D>? onScreenCaptured) => ScreenCapture.Take(onScreenCaptured);

    // ---- Initialization --------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        ResetPlatformInfo();
        isCodeEncrypt = PrefsUtil.GetInt("isCodeEncrypt", 0);
        notchSize = DeviceInfo.GetNotchSize();
        networkReachability = (int)Engine.Platform.Network.Reachability;
        StartupTelemetry.Send(1);
        FrameworkFacade.asyncManager.OrNull()?.StartRoutine(CommonCfg.Load());

        GameConst.originScreenWidth = Screen.Width;
        GameConst.originScreenHeight = Screen.Height;
        screenScale = PrefsUtil.GetInt("_SCREEN_SCALE", 100);
        Screen.NeverSleeps = true;
        OutputLogFile.recordLogFile = true;
        StartServices();
    }

    public void ResetPlatformInfo() => ClientBuild.InitializeFromDevice();

    /// <summary>Returns the id of the player's login channel, which is also that of the server area.</summary>
    public static int GetAreaId() => PlayerAccount.Current.Channel;

    // ---- Every frame -----------------------------------------------------------------------------------------

    protected override void OnFrame()
    {
        gameFps = (int)(1 / Time.UnscaledDeltaTime);
        UpdateServices();
        if (Time.RealTime >= nextTime) CheckNetwork();
    }

    /// <summary>Starts a transition to the fog settings in a table, over <see cref="fogLerpTime"/>. Without "fogON", the fog ends.</summary>
    [Exposed]
    public void UpdateFogSetting(LuaTable luaTable)
    {
        var fog = default(FogSetting);
        fog.FromRender();
        fog.FromLua(luaTable);
        WorldLook.SetScene(new LookChange { Fog = fog }, fogLerpTime);
    }

    private void CheckNetwork()
    {
        nextTime = Time.RealTime + SecondsBetweenNetworkChecks;
        int reachability = (int)Engine.Platform.Network.Reachability;
        if (reachability == networkReachability) return;
        networkReachability = reachability;
        facade.SendMessageCommand("REFRASH_INTERNET_STATE");
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        switch (message.name)
        {
            case "onGetServerTime":
                ServerClock.Now = ((LuaTable)message.body!).Get(1, 0.0);
                break;
            case "resetServerTime":
                // The server is about to send its time again. Until then the clock continues.
                GameLog.Log("Server Time Reset");
                break;
            case "CHANGE_SETTING_SHOW_COLLIDER":
                ColliderOverlay.Show(gameSetting?.Get("showCollider", false) ?? false);
                break;
            case "enableLogUpload":
                OutputLogFile.recordLogFile = (bool)message.body!;
                OutputLogFile.TempToCurrent();
                break;
            case "OUTPUT_LOG_FILE":
                bool isOutput = (bool)message.body!;
                GameLog.LogError($"isOutput---{isOutput}");
                OutputLogFile.recordLogFile = isOutput;
                GameLog.InitLog(isOutput, isOutput, "");
                break;
        }
    }

    // ---- The player ------------------------------------------------------------------------------------------

    [Exposed] public void RegisterPlayerInfo(string info) => GameLog.playerInfo = info;

    [Exposed]
    public void RegisterPlayerGBID(string id)
    {
        OutputLogFile.playerGBID = id;
        GameLog.Log($"Player [{id}] login.");
    }

    /// <summary>Deletes the installed scripts, so that the next start unpacks them again.</summary>
    /// <param name="isFix">Whether to restart the program at once, since running scripts can't be replaced.</param>
    [Exposed]
    public void FixClient(bool isFix)
    {
        Edition.RecordLoss();
        Folders.Delete(Path.Combine(Folders.Lasting, "patch/lua"));
        Folders.Delete(Path.Combine(Folders.Lasting, "patch/lua64"));
        Folders.Delete(LuaConst.luaScriptDir);
        File.Delete(Path.Combine(Folders.Lasting, "lua_info.json"));
        if (isFix) DeviceInfo.RestartApp();
    }

    /// <summary>Reports a step of the start to one of the two report addresses.</summary>
    /// <param name="flag">1 for <see cref="StartupTelemetry.AlternativeAddress"/>, otherwise <see cref="StartupTelemetry.Address"/>.</param>
    /// <param name="type">The code of the step.</param>
    public void UpLoadPlayerInfo(int flag, int type) => StartupTelemetry.Send(type, flag == 1 ? StartupTelemetry.AlternativeAddress : StartupTelemetry.Address);

    // ---- Application events: background, foreground, quit -----------------------------------------------------

    protected override void OnAppFocus(bool focused) => facade.SendMessageCommand("APPLICATION_FOCUS", focused);

    protected override void OnAppPause(bool paused)
    {
        if (paused) PauseDownload(LogTexts.DownloadPausedInBackground);
        else ResumeDownload();
        facade.SendMessageCommand("TOGGLE_BACKBROUND", paused);
        facade.SendMessageCommand("APPLICATION_PAUSE", paused);
    }

    protected override void OnAppQuit() => facade.SendMessageCommand("APPLICATION_QUIT");

    protected override void OnDestroy()
    {
        base.OnDestroy();
        TargetResourcesUpdater.Instance.OnDestroy();
    }

    /// <summary>
    /// Treats the network as lost until the next check, and pauses background downloads until the player returns to the game. To be called when
    /// the device changes to another network.
    /// </summary>
    public void AddObserverNetWorkChangeCallBack()
    {
        if (lastStatus == networkReachability) return;
        lastStatus = networkReachability = (int)Reachability.None;
        PauseDownload(LogTexts.DownloadPausedWithoutNetwork);
    }

    private void PauseDownload(string why)
    {
        var updater = TargetResourcesUpdater.Instance;
        if (updater.downloadStage == DownloadStage.NotStart) return;
        GameLog.Log(why);
        updater.StopSmallBundleDownload();
        isDownloadPaused = true;
    }

    private void ResumeDownload()
    {
        if (!isDownloadPaused) return;
        isDownloadPaused = false;
        TargetResourcesUpdater.Instance.StartSmallBundlesDownload();
    }
}
