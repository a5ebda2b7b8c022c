using System.Collections;
using System.Globalization;
using System.Text.Json;
using CustomPipeline;
using Engine.Assets;
using Engine.Rendering;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;
using Startup;
using Velmora.Manager;

namespace KX.SceneEntry;

/// <summary>The boot sequence from the first frame to the login scene: patches, launcher, updates, scripts, resources, hardware check.</summary>
public partial class InitSceneEntry : View
{
    /// <summary>The number of steps that the scripts report while they start. The report of the last one completes the start.</summary>
    private const int totalLoadingProgress = 5;

    static InitSceneEntry() => Facade.Over += static () => RenderLoop.Description = null;

    private UpdaterHandler updaterHandler = null!;
    private InitSceneUIManager initSceneUIManager = null!;
    private InitUIView initUI = null!;
    private UpdaterUIModel model = null!;
    private Routine? boot;
    private double startTime;
    private bool isLuaLoadFinish;

    public override string[] messages => ["SET_LOADING_PROGTESS"];

    // ---- Boot sequence ---------------------------------------------------------------------------------------

    protected override void OnFirstFrame()
    {
        GameConst.LANGUAGES = ReadTexts();
        updaterHandler = new UpdaterHandler();
        Continue(Boot());
    }

    private void Continue(IEnumerator steps) => boot = StartRoutine(steps);

    protected override void OnFrame()
    {
        if (ClientBuild.IsUpdatedByKits) Surgel.SurgelUpdate();
        if (boot is { Error: { } error })
        {
            // The boot can't continue, and without a message the player would wait for ever.
            boot = null;
            if (!FileProblem.IsLasting(error)) CrashLoopGuard.Fail(error.Message);
            ShowFailure(error is InvalidDataException ? Texts.DamagedFiles : FileProblem.Explain(error, Folders.Lasting), DeviceInfo.RestartApp);
        }
    }

    /// <summary>Shows the error that ended the boot, and offers to try again or quit. Without the launcher, quits after the message.</summary>
    private void ShowFailure(string problem, Action tryAgain)
    {
        if (initSceneUIManager)
        {
            MessageBox.Open(MessageBoxInfo.GetMessageInfo(
                Texts.CantStart, problem, Texts.Quit, static _ => Application.Quit("the player chose it, since the start failed"), Texts.TryAgain, _ => tryAgain()));
            return;
        }

        Application.ShowFailure(problem);
        Application.Quit("the start failed");
    }

    private IEnumerator Boot()
    {
        yield return RemendoManager.PreFix();
        GameLog.Log("remendo DebugLog", "InitSceneEntry Init called");
        if (PackagedFiles.TryFind("surgel.txt", out _)) ClientBuild.IsUpdatedByKits = true;

        startTime = Time.RealTime;
        OpenLauncher();
        if (ClientBuild.IsUpdatedByKits)
        {
            yield return StartKits();
            yield break;
        }

        initUI.ShowProgress();
        yield return PreResUpDateSuccessCor();
    }

    /// <summary>Runs the boot up to the login scene: updates, scripts, resources, hardware check and shaders.</summary>
    private IEnumerator PreResUpDateSuccessCor()
    {
        yield return ClientBuild.IsUpdatedByKits ? UpdateRoutine_SurgelTorrin() : UpdateRoutine();
        GameLog.Log("InitSceneEntry", $" Update InitTime: {Time.RealTime - startTime:0.00}");
        AppFacade.resManager.InitResourcesManager();
        AppFacade.renderManager.Init();
        var sounds = StartRoutine(RuntimeManager.LoadABBanks());

        GameLog.Log(LogTexts.CheckingMachine);
        bool isSupport = DeviceCheck.Passes();
        Report(17);
        if (!isSupport)
        {
            GameLog.Log("InitSceneEntry", LogTexts.MachineTooWeak);
            ShowQuitMessageBox(Texts.Notice, Texts.MachineTooWeak);
            yield break;
        }

        yield return SVCLoadRoutine();
        yield return sounds;

        GameLog.Log(LogTexts.SettingOrientation);
        SendOrientation();
        DeleteSharedImages();
        Report(18);
        GameLog.Log(LogTexts.ChangingScene);
        if (!AppFacade.instance.ChangeScene("login")) HandleScriptError("main.lua", "no script handles the message CHANGE_SCENE.");
        AppFacade.uiManager.InitUIPool();
        Report(19);
    }

    /// <summary>Reports to the publisher which step of the boot the player has reached.</summary>
    private static void Report(int code) => StartupTelemetry.Send(code);

    private void OpenLauncher()
    {
        initSceneUIManager = GameObject.AddComponent<InitSceneUIManager>();
        initUI = initSceneUIManager.OpenUI();
        model = new UpdaterUIModel { initSceneUIManager = initSceneUIManager };
        initUI.updaterModel = model;
    }

    // ---- Scripts ---------------------------------------------------------------------------------------------

    /// <summary>Starts the scripts, and waits until they report that they are complete.</summary>
    private IEnumerator StartScripts()
    {
        model.UpdateLoadingProgress(1, totalLoadingProgress, Texts.StartingScripts);
        yield return new WaitSeconds(0.1f);
        GameLog.Log(LogTexts.LoadingScripts);
        Edition.BeginTrial();
        LuaResManager.SignLuaScriptAsInited(this);
        Report(13);
        if (AppFacade.luaManager.StartProblem is { } problem) HandleScriptError("main.lua", problem);

        while (!isLuaLoadFinish) yield return null;
        GameLog.Log(LogTexts.ScriptsLoaded);
        PrefsUtil.SetString("buildVer", PVersion.localBuildVer ?? "");
    }

    public override void OnMessage(IMessage message)
    {
        if (message.body is LuaTable steps) StartRoutine(ShowScriptProgress(steps.Get("curProgress", 0)));
    }

    private IEnumerator ShowScriptProgress(int curProgress)
    {
        model.UpdateLoadingProgress(curProgress, totalLoadingProgress, Texts.StartingScripts);
        yield return new WaitSeconds(0.1f);
        if (curProgress >= totalLoadingProgress) isLuaLoadFinish = true;
    }

    // ---- Shaders ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Warms up the shader variants of the game, some per frame, to avoid stutter during play. Then replaces the launcher's default rendering by the
    /// game's render pipeline.
    /// </summary>
    private IEnumerator SVCLoadRoutine()
    {
        model.UpdateSVCProgress(0);
        yield return WaitEndOfFrame.Instance;

        GameLog.Log($"{LogTexts.LoadingShaders}{DateTime.Now:HH:mm:ss}");
        var lists = AppFacade.resManager.LoadSVC("shader/lib.bundle");
        for (int i = 0; i < lists.Length; i++)
        {
            // Emulators render instanced draws badly, if at all.
            bool isWanted = !DeviceInfo.IsSimulator() || !lists[i].Name.Contains("_Instancing");
            while (isWanted && lists[i].WarmUpSome()) yield return null;
            GameLog.Log($"{LogTexts.PreparingShader}{lists[i].Name}");
            yield return null;
            model.UpdateSVCProgress((i + 1) / (float)lists.Length);
        }

        // Switches from the default rendering of the launcher to the game's render pipeline.
        RenderLoop.Description = AssetStore.FindBundle("shader/lib.bundle").OrNull()?.Load<RVRenderPipelineAsset>("pipeline");
        GameLog.Log(LogTexts.ShadersReady);
        model.UpdateSVCProgress(1);
        yield return WaitEndOfFrame.Instance;
    }

    // ---- Helpers ---------------------------------------------------------------------------------------------

    private static Dictionary<string, string> ReadTexts()
    {
        const string path = "Data/updaterLanguage";
        if (AssetStore.LoadBuiltIn<TextAsset>(path) is not { } texts) return [];
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, string>>(texts.Text) ?? [];
        }
        catch (JsonException exception)
        {
            GameLog.LogError(path, exception.Message);
            return [];
        }
    }

    private void SendOrientation()
    {
        if (Screen.Orientation == ScreenOrientation.LandscapeLeft) facade.SendMessageCommand("ON_ORIENTATION_CHANGED", GameConst.ORIENTATION_LEFT);
        else if (Screen.Orientation == ScreenOrientation.LandscapeRight) facade.SendMessageCommand("ON_ORIENTATION_CHANGED", GameConst.ORIENTATION_RIGHT);
    }

    /// <summary>Deletes the screenshots of earlier runs, and the images that they saved for sharing.</summary>
    private static void DeleteSharedImages()
    {
        foreach (string name in (ReadOnlySpan<string>)["Common/ScreenShoot", "Common/BigImgShare"])
        {
            string folder = Path.Combine(Folders.Lasting, name);
            try
            {
                Folders.Delete(folder);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                GameLog.LogException(exception);
            }
        }
    }

    /// <summary>
    /// Ends the boot after a script error. If this edition has never worked, the game restarts with the previous one. Otherwise the files are
    /// probably damaged, and the player can have the scripts unpacked again.
    /// </summary>
    private void HandleScriptError(string file, string problem)
    {
        bool isNew = Edition.MarkFailed();
        GameLog.LogError($"The boot sequence has failed in {file}: {problem}");
        model.ReportError(UpdaterErrorType.ParseException, file, problem);
        if (isNew) DeviceInfo.RestartApp();
        else ShowFailure(string.Format(CultureInfo.InvariantCulture, Texts.DamagedScripts, $"{file}: {problem}"), static () => AppFacade.gameManager.FixClient(isFix: true));
    }
}
