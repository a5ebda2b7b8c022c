using System.Security.Cryptography;

namespace Startup.Tests;

public sealed class GameCodeTests : IDisposable
{
    private readonly string lastingBefore = Folders.Lasting;
    private readonly string packagedBefore = Folders.Packaged;
    private readonly string folder = Directory.CreateTempSubdirectory("game-code-tests-").FullName;
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    public GameCodeTests()
    {
        Folders.Lasting = Folders.Packaged = folder;
        File.WriteAllText(Path.Combine(folder, "publisher.pem"), key.ExportSubjectPublicKeyInfoPem());
        File.WriteAllText(Path.Combine(folder, "version.json"), """{ "clientVer": 3 }""");
    }

    public void Dispose()
    {
        (Folders.Lasting, Folders.Packaged) = (lastingBefore, packagedBefore);
        key.Dispose();
        TemporaryFolder.Delete(folder);
    }

    [Fact]
    public void Downloaded_code_runs_only_when_it_is_newer_whole_and_the_publishers()
    {
        string packaged = GameCode.FindNewest();
        Assert.NotEqual(GameCode.Downloaded, packaged);

        Install(version: 4);
        Assert.Equal(GameCode.Downloaded, GameCode.FindNewest());
        File.WriteAllText(Path.Combine(GameCode.Downloaded, "Other.dll"), "slipped in");
        Assert.Equal(packaged, GameCode.FindNewest());
        Install(version: 4);
        File.WriteAllText(Path.Combine(GameCode.Downloaded, "Client.dll"), "changed");
        Assert.Equal(packaged, GameCode.FindNewest());
        Install(version: 3);
        Assert.Equal(packaged, GameCode.FindNewest());
        using var stranger = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        Install(version: 5, stranger);
        Assert.Equal(packaged, GameCode.FindNewest());
    }

    [Fact]
    public void Code_that_dies_at_its_start_is_left_out_at_the_third_until_newer_comes()
    {
        Install(version: 4);
        Assert.Equal(GameCode.Downloaded, GameCode.FindNewest());
        Assert.Equal(GameCode.Downloaded, GameCode.FindNewest());
        Assert.NotEqual(GameCode.Downloaded, GameCode.FindNewest());
        Install(version: 5);
        for (int i = 0; i < 4; i++)
        {
            Assert.Equal(GameCode.Downloaded, GameCode.FindNewest());
            TrialRun.Pass();
        }

        // A disk without any room left is no reason not to begin.
        File.Delete(Path.Combine(folder, "trial.json"));
        Directory.CreateDirectory(Path.Combine(folder, "trial.json"));
        Assert.Equal(GameCode.Downloaded, GameCode.FindNewest());
    }

    private void Install(int version, ECDsa? signer = null)
    {
        var swap = new FolderSwap(GameCode.Downloaded);
        swap.Begin();
        File.WriteAllText(Path.Combine(swap.Draft, "Client.dll"), "abc");
        byte[] list = System.Text.Encoding.UTF8.GetBytes($$"""{ "": { "version": {{version}} }, "Client.dll": { "md5": "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad", "size": 3 } }""");
        File.WriteAllBytes(Path.Combine(swap.Draft, "files.json"), list);
        File.WriteAllBytes(Path.Combine(swap.Draft, "files.json.sig"), (signer ?? key).SignData(list, HashAlgorithmName.SHA256));
        swap.Commit();
    }
}
