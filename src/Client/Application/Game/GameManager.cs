using System.Collections;
using Engine.Graphics;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;
using Startup;

namespace KX.Manager;

/// <summary>Keeps what the whole game asks for: the device and its platform, the server's clock, the frame rate.</summary>
[Exposed]
public partial class GameManager : View
{
    private const double SecondsBetweenNetworkChecks = 3;

    // ---- Shared by all code ----------------------------------------------------------------------------------

    /// <summary>See <see cref="PlatformEnum"/>; -1 until the device was asked.</summary>
    [Exposed] public static int platFormID { get => ClientBuild.PlatformId; set => ClientBuild.PlatformId = value; }

    public static int platChannelID => ClientBuild.ChannelId;

    public static string uid = "";

    [Exposed] public static string openId { get => PlayerAccount.Current.OpenId; set => PlayerAccount.Current.OpenId = value; }

    /// <summary>The publisher's kits update the game, not its own updaters.</summary>
    [Exposed] public static bool usesurgelAndTorrin { get => ClientBuild.IsUpdatedByKits; set => ClientBuild.IsUpdatedByKits = value; }

    [Exposed] public static int isCodeEncrypt;

    // ---- What scripts read and set ---------------------------------------------------------------------------

    [Exposed] public int gameFps;

    /// <summary>Pixels of the screen that a camera takes.</summary>
    [Exposed] public int notchSize;

    /// <summary>The network as the device last told of a change; see <see cref="AddObserverNetWorkChangeCallBack"/>.</summary>
    [Exposed] public int lastStatus;

    /// <summary>Seconds from one fog to the next.</summary>
    [Exposed] public float fogLerpTime = 20;

    /// <summary>The part of the screen's pixels that the game draws, in percent.</summary>
    [Exposed] public int screenScale { get; private set; }

    /// <summary>The configuration of the client, which the scripts keep in "kx.configs".</summary>
    [Exposed] public LuaTable? gameConfig => GameSettings.OfClient;

    /// <summary>The player's settings, which the scripts keep in "kx.settings".</summary>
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

    /// <summary>The server's time in seconds, or before it was told, that since the start.</summary>
    [Exposed] public double GameTime() => ServerClock.Now;

    /// <summary>Bytes that the scripts hold.</summary>
    public static int GetLuaMemory() => AppFacade.luaManager.OrNull()?.LuaGC((int)CollectorAction.Count) << 10 ?? 0;

    /// <summary>Bytes left for downloads.</summary>
    public static long GetAvailMemory() => DeviceInfo.device.FreeStorage ?? 0;

    /// <summary>Gives the picture of this frame once it is complete. Whoever wants it runs the routine.</summary>
    public static IEnumerator CaptureScreen(Action<Texture2D>? onScreenCaptured) => ScreenCapture.Take(onScreenCaptured);

    // ---- The device, once at the start -----------------------------------------------------------------------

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

    public void ResetPlatformInfo() => ClientBuild.AskDevice();

    /// <summary>The part of the servers that the player's way of logging in leads to.</summary>
    public static int GetAreaId() => PlayerAccount.Current.Channel;

    // ---- Every frame -----------------------------------------------------------------------------------------

    protected override void OnFrame()
    {
        gameFps = (int)(1 / Time.UnscaledDeltaTime);
        UpdateServices();
        if (Time.RealTime >= nextTime) CheckNetwork();
    }

    /// <summary>Goes to another fog, which a script describes.</summary>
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
                // The server is about to tell its time anew. Until then the last one goes on.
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

    /// <summary>Throws the scripts away, so that the next start unpacks them afresh, and can begin that start at once.</summary>
    /// <remarks>Scripts that run can't be exchanged, so the whole program starts anew.</remarks>
    [Exposed]
    public void FixClient(bool isFix)
    {
        Edition.NoteLoss();
        Folders.Delete(Path.Combine(Folders.Lasting, "patch/lua"));
        Folders.Delete(Path.Combine(Folders.Lasting, "patch/lua64"));
        Folders.Delete(LuaConst.luaScriptDir);
        File.Delete(Path.Combine(Folders.Lasting, "lua_info.json"));
        if (isFix) DeviceInfo.RestartApp();
    }

    /// <summary>Reports a step to one of the two addresses for that.</summary>
    public void UpLoadPlayerInfo(int flag, int type) => StartupTelemetry.Send(type, flag == 1 ? StartupTelemetry.FirstAddress : StartupTelemetry.Address);

    // ---- The program goes to the back, comes again, and ends --------------------------------------------------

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
        AppFacade.luaManager.OrNull()?.Close();
        LuaResManager.LuaScriptDestroyed(this);
        TargetResourcesUpdater.Instance.OnDestroy();
    }

    /// <summary>The device tells that its network is another one. What is downloaded in play waits until the player comes back to it.</summary>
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
