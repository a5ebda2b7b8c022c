using System.Security.Cryptography;
using Startup;

namespace UpdateServer;

/// <summary>Publishes the game's code and its libraries.</summary>
public sealed class PublishedCode(Site site)
{
    public string List => site.Addresses.Code;

    public string AddressOf(string name) => site.Addresses.CodeFile(name);

    /// <summary>Returns the digests and sizes of the game's code and libraries, from the folder "client" of a built program.</summary>
    public static FileRecords Read(string program)
    {
        string client = FolderOf(program);
        return new FileRecords(Directory.EnumerateFiles(client, "*", SearchOption.AllDirectories).Where(static file => Path.GetExtension(file) != ".pdb").Select(file =>
        {
            byte[] content = File.ReadAllBytes(file);
            return KeyValuePair.Create(Path.GetRelativePath(client, file).Replace('\\', '/'), new ListedFile(Convert.ToHexStringLower(SHA256.HashData(content)), content.Length));
        }));
    }

    /// <summary>Returns the changed files that the program also contains itself. Updates can't replace these: players need a new package.</summary>
    /// <param name="program">The folder of the built program.</param>
    public static IEnumerable<string> FindProgramChanges(string program, FileRecords changes) => changes.Keys.Where(name => File.Exists(Path.Combine(program, name)));

    /// <summary>
    /// Returns the first file of the game's code that the program also contains itself, but with different content; null if there is none. Clients
    /// would reject such code.
    /// </summary>
    /// <param name="program">The folder of the built program.</param>
    public static string? FindMismatch(string program, FileRecords code) => code.FirstOrDefault(file =>
        Path.Combine(program, file.Key) is var own && File.Exists(own) && !Digest.Matches(own, file.Value.Digest)).Key;

    public void Write(string program, FileRecords code, FileRecords changes, int version)
    {
        foreach (var (name, file) in changes)
            if (file.Digest.Length > 0) site.Write(site.PathOf(AddressOf(name)), File.ReadAllBytes(Path.Combine(FolderOf(program), name)));
        site.WriteSigned(List, code.ToJson(version));
    }

    private static string FolderOf(string program) => Path.Combine(program, "client");
}
