namespace Velmora.Tests;

/// <summary>A temporary folder for one test, deleted when the test is over.</summary>
public sealed class TemporaryFolder : IDisposable
{
    public string Path { get; } = Directory.CreateTempSubdirectory("velmora-test-").FullName;

    public string Write(string name, string content)
    {
        string file = System.IO.Path.Combine(Path, name);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
        return file;
    }

    public void Dispose() => Delete(Path);

    /// <summary>Copies the content of a folder into another one.</summary>
    public static void Copy(string from, string to)
    {
        foreach (string file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            string target = System.IO.Path.Combine(to, System.IO.Path.GetRelativePath(from, file));
            Directory.CreateDirectory(System.IO.Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
    }

    /// <summary>Deletes a folder with its content. Retries, since a process that was just stopped may still write to it.</summary>
    public static void Delete(string folder)
    {
        for (long end = Environment.TickCount64 + 30_000; Directory.Exists(folder); Thread.Sleep(20))
        {
            try
            {
                Directory.Delete(folder, recursive: true);
            }
            catch (IOException) when (Environment.TickCount64 < end)
            {
            }
        }
    }
}
