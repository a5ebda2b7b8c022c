using KX.Core;
using KX.Utility;
using Nimbrel.Torrin;
using QuivMobile;

namespace KX.Manager;

/// <summary>A stand-in for the publisher's patch core. It downloads from the folder "kit" of an update server.</summary>
/// <remarks>It is not in the folder of the other stand-ins, since it uses the download code of the updaters.</remarks>
internal sealed class LocalUpdateKit : IQuivLibrary
{
    public IVersionMgr CreateVersionManager() => new LocalVersionMgr();

    public ITorrinMgr CreateTorrinManager() => new LocalTorrinMgr();

    /// <summary>Only logs the path of the new program, which the player has to install. Returns 1, the code for a failure.</summary>
    public int installAPK(string path)
    {
        GameLog.Log($"The new program was downloaded to {path}. It has to be installed by hand.");
        return 1;
    }

    public string GetApkAbsPath() => Folders.Program;

    /// <summary>Converts an exception to an error of the patch core: a system error if the disk can't be written, else a network error.</summary>
    internal static QuivError Explain(Exception exception) => FileProblem.FindLasting(exception) is { } cause
        ? new QuivError(QuivModule.System, 0, cause.HResult)
        : new QuivError(QuivModule.Download, QuivFailure.Network, 0);
}
