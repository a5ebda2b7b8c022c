/*
 * Makes patches for the running client and checks which ones it accepts. Change edits a copy of
 * the client's assembly, Make compares it with the released one and returns the patch, Sign
 * appends a signature, and Start puts the result where the client looks for patches and runs its
 * patching to the end. An applied patch changes the code of the whole test process, so Dispose
 * takes it back, along with the packaged folder and the log listener.
 */
using System.Security.Cryptography;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Mono.Cecil;
using Mono.Cecil.Cil;
using Patcher;
using Remendo.Core;
using Startup;

namespace Client.Tests.Update;

/// <summary>Creates method patches for the client, and applies them while it runs.</summary>
public sealed class PatchTests : IDisposable
{
    private static readonly string released = typeof(RemendoManager).Assembly.Location;

    /// <summary>
    /// Initializers run from top to bottom, so this is read before the temporary game is created.
    /// </summary>
    private readonly string packagedBefore = Folders.Packaged;
    private readonly TemporaryGame game = new();
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
    private readonly List<string> errors = [];
    private readonly string notice = Texts.Notice;

    public PatchTests()
    {
        // The public key and the patches are written to one folder, which thereby also counts as
        // the packaged one.
        Folders.Packaged = Folders.Lasting;
        game.Write("publisher.pem", key.ExportSubjectPublicKeyInfoPem());
        // Loads the settings, which are the default ones here: there is no asset with others.
        Assert.True(RemendoSettingsCore.remendoEnabled);
        Log.Written += Remember;
    }

    public void Dispose()
    {
        Log.Written -= Remember;
        // Must happen while the temporary folders still exist, and before another test reads the
        // text.
        TakeBack();
        key.Dispose();
        game.Dispose();
        Folders.Packaged = packagedBefore;
    }

    [Fact]
    public void A_method_patch_is_applied_only_if_it_is_signed_and_for_this_build()
    {
        byte[] patch = Make(Change(static module =>
            module.GetType("KX.Core.Texts").Methods.Single(static method => method.Name == "get_Notice").Body.Instructions.Single(static one => one.Operand is "提示").Operand = "A patched word"));
        using var stranger = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        // Finds the name of the id map in the patch. Its 7 bytes "IDMAP0_" stay, and the 8 after
        // them become zeros, so the patch names another build but keeps its length.
        int build = patch.AsSpan().IndexOf("IDMAP0_"u8);
        byte[] foreign = [.. patch[..(build + 7)], .. "00000000"u8, .. patch[(build + 15)..]];
        // No signature, the signature of another key, and a signature whose last byte is replaced:
        // each must log one error and leave the text as it was.
        foreach (byte[] bad in (byte[][])[patch, Sign(patch, stranger), [.. Sign(patch, key)[..^1], 0]])
        {
            Start(bad);
            Assert.Equal(notice, Texts.Notice);
            Assert.Single(errors);
        }

        // Usually newer code has replaced the patched one, which is not an error.
        foreach (byte[] useless in (byte[][])[Sign(foreign, key), Sign(patch[..^20], key), Sign([.. patch[..8], 255, 255, 255, 255, 255], key)])
        {
            // These three have valid signatures, so they get past that check and are dropped
            // later: for another build, cut off by 20 bytes, or unreadable after the first 8.
            Start(useless);
            Assert.Equal(notice, Texts.Notice);
            Assert.Empty(errors);
        }

        // Comes last, because the text differs from then on and the comparisons above need the
        // unpatched one.
        Start(Sign(patch, key));
        Assert.Equal("A patched word", Texts.Notice);
        Assert.Empty(errors);
    }

    /// <summary>Patches all methods prepared for patches (woven). Fails if one contains something that patches don't support yet.</summary>
    [Fact]
    public void Every_woven_method_of_the_client_can_be_patched()
    {
        string changed = Change(static module =>
        {
            // Woven methods are recognized by their first instruction, which uses a field of a
            // type in the namespace Remendo. The added Nop changes nothing they do, but makes each
            // differ from the release and so enter the patch.
            foreach (var method in module.GetTypes().SelectMany(static type => type.Methods))
                if (method is { HasBody: true, Body.Instructions: [{ Operand: FieldReference { DeclaringType.Namespace: "Remendo" } }, ..] steps })
                    steps.Insert(2, Instruction.Create(OpCodes.Nop));
        });
        PatchManager.Load(new MemoryStream(Make(changed)), checkNew: true);
        Assert.Equal(notice, Texts.Notice);
    }

    [Fact]
    public void The_patch_tool_refuses_a_change_that_calls_a_method_missing_in_the_released_game()
    {
        string changed = Change(static module =>
        {
            // The type exists in the game's references, but the method doesn't. Cecil writes such
            // a reference without looking for its target.
            var gone = new MethodReference("Gone", module.TypeSystem.Void, module.GetTypeReferences().First(static type => type.FullName == "Engine.Platform.Log"));
            module.GetType("KX.Core.Texts").Methods.Single(static method => method.Name == "get_Notice").Body.Instructions.Insert(2, Instruction.Create(OpCodes.Call, gone));
        });
        Assert.Contains("Gone", Assert.Single(PatchMaker.Make(released, changed, new MemoryStream()).Refused));
    }

    private static void TakeBack()
    {
        var file = new MemoryStream();
        // A patch without methods replaces the loaded one. It has to name the id map of the
        // running assembly to be accepted for this code.
        new Patch { IdMap = typeof(RemendoManager).Assembly.GetTypes().Single(static type => type.Name.StartsWith("IDMAP0")).AssemblyQualifiedName! }.Write(file);
        // Writing leaves the position at the end, where loading would find nothing.
        file.Position = 0;
        PatchManager.Load(file, checkNew: true);
    }

    private void Start(byte[] patch)
    {
        // Each start is judged only by its own errors.
        errors.Clear();
        game.Write("STAB/remendo/Patches.txt", "Client\n");
        File.WriteAllBytes(Path.Combine(Folders.Lasting, "STAB/remendo/Client.patch.bytes"), patch);
        // PreFix does its work in steps, and runs only as far as it is advanced; the empty loop
        // takes it to the end.
        for (var steps = RemendoManager.PreFix(); steps.MoveNext();)
        {
        }

        CrashLoopGuard.Pass();
    }

    private static string Change(Action<ModuleDefinition> change)
    {
        string file = Path.Combine(Folders.Lasting, "Client.dll");
        // Reads the file, not the loaded assembly, so the change doesn't affect the running code.
        using var module = ModuleDefinition.ReadModule(released);
        change(module);
        module.Write(file);
        return file;
    }

    private static byte[] Make(string changed)
    {
        var file = new MemoryStream();
        Assert.Empty(PatchMaker.Make(released, changed, file).Refused);
        return file.ToArray();
    }

    /// <summary>
    /// The signature follows the patch directly: with this curve, a patch of 1000 bytes becomes
    /// 1064.
    /// </summary>
    private static byte[] Sign(byte[] patch, ECDsa key) => [.. patch, .. key.SignData(patch, HashAlgorithmName.SHA256)];

    private void Remember(LogEntry entry)
    {
        if (entry.Level == LogLevel.Error) errors.Add(entry.Message);
    }
}
