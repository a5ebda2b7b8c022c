using KX.Utility;
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>The modules that connect the publisher's kits to the game.</summary>
public sealed class VantkitModulManager
{
    private VantkitModulManager()
    {
    }

    /// <summary>The only instance. Its modules are null before <see cref="InitVantkit"/>.</summary>
    public static VantkitModulManager Instance { get; } = new();

    public VantkitLoginModlue mVantkitLogin { get; private set; } = null!;

    public VantkitFriendModlue mVantkitFriend { get; private set; } = null!;

    public VantkitGroupMoudle mVantkitGroup { get; private set; } = null!;

    public VantkitLBSModule mVantkitLBS { get; private set; } = null!;

    public VantkitFaultraModule mVantkitFaultra { get; private set; } = null!;

    public VantkitPushModule mVantkitPush { get; private set; } = null!;

    public VantkitReportModule mVantkitReport { get; private set; } = null!;

    public VantkitWebViewModule mVantkitWebView { get; private set; } = null!;

    public VantkitModuleDir mVantkitModuleDir { get; private set; } = null!;

    public VantkitNoticeModule mVantkitNotice { get; private set; } = null!;

    public NimbrelQueueService nimbrelQueueService { get; private set; } = null!;

    /// <summary>Whether the modules were created.</summary>
    public bool isFinish { get; private set; }

    /// <summary>Creates the modules, and initializes the account kit. Has to be called before the first login.</summary>
    /// <param name="isdebug">Whether the kit logs all messages, not only errors.</param>
    public void InitVantkit(bool isdebug)
    {
        GameLog.Log("VantkitModulManager - InitVantkit");
        Vantkit.isDebug = isdebug;
        VantkitLog.SetLevel(isdebug ? VantkitLog.Level.Log : VantkitLog.Level.Error);
        if (!isFinish) InitVantkitModule();
        Vantkit.Init();
        isFinish = true;
    }

    private void InitVantkitModule()
    {
        mVantkitLogin = new VantkitLoginModlue();
        mVantkitFriend = new VantkitFriendModlue();
        mVantkitGroup = new VantkitGroupMoudle();
        mVantkitLBS = new VantkitLBSModule();
        mVantkitFaultra = new VantkitFaultraModule();
        mVantkitPush = new VantkitPushModule();
        mVantkitReport = new VantkitReportModule();
        mVantkitWebView = new VantkitWebViewModule();
        mVantkitModuleDir = new VantkitModuleDir();
        mVantkitNotice = new VantkitNoticeModule();
        nimbrelQueueService = new NimbrelQueueService();
    }
}
