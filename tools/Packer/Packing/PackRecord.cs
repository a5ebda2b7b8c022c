using System.Collections.Concurrent;

namespace Packer.Packing;

/// <summary>The record of the last run, with the state of all inputs and outputs, for incremental packing. Stored next to the output folder.</summary>
internal sealed class PackRecord
{
    private const byte Version = 5;

    /// <summary>Whether the recorded run had no errors.</summary>
    public bool IsSound { get; set; }

    /// <summary>Digest of the packer and the settings that affect all bundles.</summary>
    public ulong Tools { get; set; }

    /// <summary>Digest of the recipes' assembly.</summary>
    public ulong Recipes { get; set; }

    /// <summary>Size and modification time of the game's assemblies. While these are unchanged, no stored types need to be compared.</summary>
    public FileStamp[] Code { get; set; } = [];

    public Dictionary<string, (FileStamp Stamp, ulong Digest)> Files { get; } = new(StringComparer.Ordinal);

    /// <summary>The records of the bundles by file name, including those that couldn't be packed.</summary>
    public ConcurrentDictionary<string, BundleRecord> Bundles { get; } = new(StringComparer.Ordinal);

    /// <summary>
    /// The source files of each packed file that isn't a bundle. Empty for a file that is written together with the bundles, and for one whose
    /// sources had errors.
    /// </summary>
    public Dictionary<string, string[]> Others { get; } = new(StringComparer.Ordinal);

    /// <summary>Loads the record of the last run; an empty one when it is missing, damaged or of another version.</summary>
    public static PackRecord Load(string path)
    {
        if (!File.Exists(path)) return new PackRecord();
        try
        {
            var data = new DataReader(File.ReadAllBytes(path));
            return data.ReadByte() == Version ? Read(data) : new PackRecord();
        }
        catch (InvalidDataException)
        {
            return new PackRecord();
        }
    }

    public void Save(string path)
    {
        var data = new DataWriter();
        data.Write(Version);
        data.Write(IsSound);
        data.Write(Tools);
        data.Write(Recipes);
        data.WriteBlock<FileStamp>(Code);
        WriteAll(data, Files, file =>
        {
            data.WriteText(file.Key);
            data.Write(file.Value.Stamp);
            data.Write(file.Value.Digest);
        });
        WriteAll(data, Others, other =>
        {
            data.WriteText(other.Key);
            WriteAll(data, other.Value, data.WriteText);
        });
        WriteAll(data, Bundles, bundle =>
        {
            data.WriteText(bundle.Key);
            bundle.Value.Write(data);
        });
        SafeFile.Write(path, data.Written);
    }

    public static void WriteAll<T>(DataWriter data, IReadOnlyCollection<T> items, Action<T> write)
    {
        data.WriteCount(items.Count);
        foreach (var item in items) write(item);
    }

    public static T[] ReadAll<T>(DataReader data, Func<T> read)
    {
        var items = new T[data.ReadLength()];
        for (int i = 0; i < items.Length; i++) items[i] = read();
        return items;
    }

    private static PackRecord Read(DataReader data)
    {
        var record = new PackRecord { IsSound = data.ReadBool(), Tools = data.Read<ulong>(), Recipes = data.Read<ulong>(), Code = data.ReadBlock<FileStamp>() };
        for (int left = data.ReadLength(); left > 0; left--) record.Files.Add(data.ReadText(), (data.Read<FileStamp>(), data.Read<ulong>()));
        for (int left = data.ReadLength(); left > 0; left--) record.Others.Add(data.ReadText(), ReadAll(data, data.ReadText));
        for (int left = data.ReadLength(); left > 0; left--) record.Bundles[data.ReadText()] = BundleRecord.Read(data);
        return record;
    }
}
