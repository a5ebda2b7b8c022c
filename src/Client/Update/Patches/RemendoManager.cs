using System.Collections;
using System.Security.Cryptography;
using Engine.Assets;
using KX.Core;
using KX.Utility;
using Remendo.Core;
using Startup;

namespace KX.Manager;

/// <summary>Applies method patches (hot fixes) as the first step of the boot. They replace single methods of the game's code.</summary>
/// <remarks>
/// Patches are downloaded in the bundles of "Remendo". They are copied to a folder where the next start finds them before it can load any
/// bundle.
/// </remarks>
public static class RemendoManager
{
    private const string BuiltInFolder = "Remendo/";
    private const string List = "Patches.txt";
    private const string Ending = ".patch.bytes";

    static RemendoManager() => Facade.Over += static () => isDllUpdate = false;

    /// <summary>Whether downloaded bundles have method patches that <see cref="RemendoRestart"/> has not installed in this run.</summary>
    public static bool isDllUpdate { get; set; }

    private static string Folder => $"{Folders.Lasting}/{getResourceVersionType()}/remendo";

    /// <summary>Returns the name of the folder with the resources for the player's game server.</summary>
    public static string getResourceVersionType() => PrefsUtil.GetString("VersionType", ClientBuild.ResourceKind) is var type && SafePath.IsPlainName(type) ? type : ClientBuild.ResourceKind;

    /// <summary>Applies the installed patches. Skips those for another build, without a valid signature, or disabled after crashes.</summary>
    public static IEnumerator PreFix()
    {
        if (!RemendoSettingsCore.remendoEnabled) yield break;
        GameLog.Log($"PreFix sTxtPath={Folder}/{List}");
        foreach (string assembly in ListAssemblies())
        {
            try
            {
                if (ReadSignedPatch(assembly) is not { } patch) continue;
                if (!PatchManager.Fits(new MemoryStream(patch)))
                {
                    GameLog.Log($"The patch of {assembly} is for another build, so it is not applied.");
                    continue;
                }

                if (!CrashLoopGuard.TryBegin($"patch {assembly}", DigestOf(patch))) continue;
                GameLog.Log($"PreFix assembly={assembly}");
                PatchManager.Load(new MemoryStream(patch), checkNew: true);
            }
            catch (Exception exception)
            {
                GameLog.LogError($"The patch of {assembly} can't be applied: {exception.Message}");
            }
        }
    }

    /// <summary>Sets <see cref="isDllUpdate"/> if one of the folders has method patches.</summary>
    internal static void DetectPatches(IEnumerable<IBundleFolder> downloads) => isDllUpdate |= downloads.Any(static folder => folder.TryFind($"{BuiltInFolder}{List}.bundle".ToLowerInvariant(), out _));

    /// <summary>Installs the patches from the downloaded bundles. If the patches to apply have changed, asks the player to restart.</summary>
    public static IEnumerator RemendoRestart()
    {
        if (!RemendoSettingsCore.remendoEnabled) yield break;
        using var list = Facade.GetManager<ResourcesManager>().LoadAssetAsync(BuiltInFolder + List);
        yield return list;
        if (list.asset is not TextAsset names) yield break;

        string[] before = DigestsOfUsablePatches();
        SafeFile.Write($"{Folder}/{List}", names.Bytes);
        foreach (string assembly in ListAssemblies()) yield return RecordPatch($"{BuiltInFolder}{assembly}{Ending}", assembly);
        isDllUpdate = false;
        if (!DigestsOfUsablePatches().SequenceEqual(before)) AskForRestart(Texts.Notice, Texts.RestartForCode);
    }

    /// <summary>Shows a message, and restarts the game when the player confirms it.</summary>
    internal static void AskForRestart(string title, string content) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(title, content, Texts.Confirm, static _ => DeviceInfo.RestartApp()));

    private static IEnumerator RecordPatch(string path, string assembly)
    {
        using var patch = Facade.GetManager<ResourcesManager>().LoadAssetAsync(path);
        yield return patch;
        if (patch.asset is not TextAsset file) yield break;
        GameLog.Log($"LoadPatch:{path}");
        SafeFile.Write(FileOf(assembly), file.Bytes);
    }

    // ---- Installed patches -----------------------------------------------------------------------------------

    private static string FileOf(string assembly) => $"{Folder}/{assembly}{Ending}";

    /// <summary>Returns the names of the assemblies that the installed list of patches names.</summary>
    private static string[] ListAssemblies() => File.Exists($"{Folder}/{List}") ? [.. File.ReadAllText($"{Folder}/{List}").Split('\n').Where(SafePath.IsPlainName)] : [];

    /// <summary>Returns the digests of the installed patches that are signed by the publisher and made for this build.</summary>
    private static string[] DigestsOfUsablePatches() =>
        [.. ListAssemblies().Select(ReadSignedPatch).OfType<byte[]>().Where(static patch => PatchManager.Fits(new MemoryStream(patch))).Select(DigestOf)];

    /// <summary>Returns the patch of an assembly. Null when it is missing or not signed by the publisher: patches are code.</summary>
    private static byte[]? ReadSignedPatch(string assembly)
    {
        if (!File.Exists(FileOf(assembly))) return null;
        if (PublishedList.TryOpen(File.ReadAllBytes(FileOf(assembly)), out byte[] patch)) return patch;
        GameLog.LogError($"The patch of {assembly} is not applied: it has no valid signature of the publisher.");
        return null;
    }

    private static string DigestOf(byte[] patch) => Convert.ToHexString(SHA256.HashData(patch));
}
