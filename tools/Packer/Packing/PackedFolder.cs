namespace Packer.Packing;

/// <summary>Where the packed files go. Any thread may write there.</summary>
internal sealed class PackedFolder(string root)
{
    private const string Bundles = "bundles";
    private int written;

    /// <summary>Kept beside the folder, which holds nothing but what the game reads.</summary>
    public string RecordPath => root + ".record";

    /// <summary>Lies beside the folder as long as there are mistakes in it, so that nobody gives it to players.</summary>
    private string MistakesPath => root + ".mistakes";

    /// <summary>How many files were written.</summary>
    public int Written => written;

    public string PathOf(string file) => Path.Combine(root, file);

    public string PathOfBundle(string name) => PathOf(name == AssetStore.BuiltInName ? name : $"{Bundles}/{name}");

    public void Note(Mistakes mistakes)
    {
        if (mistakes.Count > 0) File.WriteAllLines(MistakesPath, mistakes.Sorted());
        else File.Delete(MistakesPath);
    }

    /// <summary>Writes a file whole or not at all.</summary>
    public void Write(string path, ReadOnlyMemory<byte> content)
    {
        SafeFile.Write(path, stream => stream.WriteAsync(content).AsTask()).GetAwaiter().GetResult();
        Interlocked.Increment(ref written);
    }
}
