using KX.Core;
using KX.Utility;
using Nimbrel.Torrin;
using QuivMobile;

namespace KX.Manager;

/// <summary>Stands in for the publisher's patch core: it brings what an update server has in its folder "kit".</summary>
/// <remarks>It lies here and not beside the other stand-ins, since it downloads as all updaters do.</remarks>
internal sealed class LocalUpdateKit : IQuivLibrary
{
    public IVersionMgr CreateVersionManager() => new LocalVersionMgr();

    public ITorrinMgr CreateTorrinManager() => new LocalTorrinMgr();

    /// <summary>Nobody here may install a program, so the player has to.</summary>
    public int installAPK(string path)
    {
        GameLog.Log($"The new program lies in {path}.");
        return 1;
    }

    public string GetApkAbsPath() => Folders.Program;

    /// <summary>Says what went wrong as the patch core would.</summary>
    internal static QuivError Explain(Exception exception) => FileProblem.IsLasting(exception)
        ? new QuivError(QuivModule.System, 0, exception.HResult)
        : new QuivError(QuivModule.Download, QuivFailure.Network, 0);
}
