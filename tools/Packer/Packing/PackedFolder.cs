namespace Packer.Packing;

/// <summary>The output folder of the packed files. Thread-safe.</summary>
internal sealed class PackedFolder(string root)
{
    private const string Bundles = "bundles";
    private int written;

    /// <summary>The file with the record of the last packing run. Next to the output folder, since the files in the folder are shipped.</summary>
    public string RecordPath => root + ".record";

    /// <summary>The file with the errors of the last run. Exists only if there were any, so that a faulty folder isn't published.</summary>
    private string ErrorsPath => root + ".mistakes";

    /// <summary>The number of files that were written.</summary>
    public int Written => written;

    public string PathOf(string file) => Path.Combine(root, file);

    public string PathOfBundle(string name) => PathOf(name == AssetStore.BuiltInName ? name : $"{Bundles}/{name}");

    public void WriteErrors(ContentErrors errors)
    {
        if (errors.Count > 0) File.WriteAllLines(ErrorsPath, errors.Sorted());
        else File.Delete(ErrorsPath);
    }

    /// <summary>Writes a file atomically.</summary>
    /// <param name="path">From <see cref="PathOf"/> or <see cref="PathOfBundle"/>.</param>
    public void Write(string path, ReadOnlyMemory<byte> content)
    {
        SafeFile.Write(path, stream => stream.WriteAsync(content).AsTask()).GetAwaiter().GetResult();
        Interlocked.Increment(ref written);
    }
}
