using System.IO.Compression;
using System.Text.Json;

namespace Packer.Packing;

/// <summary>Packs the files that are not in bundles: copies of single files, and zip archives.</summary>
/// <param name="last">The record of the last run.</param>
/// <param name="next">The record of this run, to be filled.</param>
internal sealed class PlainFilePacker(GameFolder folder, PackedFolder output, PackRecord last, PackRecord next, ContentErrors errors)
{
    /// <summary>Packs the files that have changed. Those with errors stay as they were.</summary>
    /// <param name="areScriptsSound">Whether the scripts have no errors. Otherwise no archive is written.</param>
    public void Pack(IReadOnlyDictionary<string, Placement> placements, bool areScriptsSound)
    {
        foreach (var target in placements.Where(static file => file.Value.Destination is Destination.Copy or Destination.Archive).GroupBy(static file => file.Value.Target))
        {
            string[] files = [.. target.Select(static file => file.Key).Order(StringComparer.Ordinal)];
            if (!next.Others.TryAdd(target.Key, files))
            {
                errors.Add(files[0], "", $"the packer creates another {target.Key}.");
                continue;
            }

            if (IsUpToDate(target.Key, files)) continue;
            bool isArchive = target.First().Value.Destination == Destination.Archive;
            int known = errors.Count;
            if (!isArchive && files.Length > 1) ReportSameName(files[1], files[0], target.Key);
            byte[] content = isArchive ? CreateArchive(target.Key, files, placements) : folder.Read(files[0]);
            if (errors.Count == known && (areScriptsSound || !isArchive)) output.Write(output.PathOf(target.Key), content);
            // Errors in it are found only while it is packed, so the next run has to pack it again.
            else next.Others[target.Key] = [];
        }
    }

    private bool IsUpToDate(string name, string[] files) =>
        last.Tools == next.Tools && last.Others.TryGetValue(name, out string[]? before) && before.AsSpan().SequenceEqual(files) && output.Has(output.PathOf(name))
        && files.All(file => last.Files.TryGetValue(file, out var then) && then.Digest == next.Files[file].Digest);

    /// <summary>Creates a zip archive. Its last entry lists the others with their digests.</summary>
    private byte[] CreateArchive(string name, string[] files, IReadOnlyDictionary<string, Placement> placements)
    {
        using var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
        {
            var list = new FileList();
            var sources = new Dictionary<string, string>();
            foreach (string file in files)
            {
                var (entry, content) = Prepare(file, placements[file].AssetName);
                if (!sources.TryAdd(entry, file))
                {
                    ReportSameName(file, sources[entry], entry);
                    continue;
                }

                list.Add(entry, ListedFile.Of(content));
                AddEntry(zip, entry, content);
            }

            AddEntry(zip, Path.GetFileNameWithoutExtension(name) + "_files.json", list.ToJson());
        }

        return packed.ToArray();
    }

    /// <summary>
    /// Returns the archived form of a file. Protocols are compiled to descriptors and JSON
    /// tables to scripts, since scripts can't read the originals.
    /// </summary>
    private (string Name, byte[] Content) Prepare(string file, string name)
    {
        if (name.EndsWith(TableScript.SourceExtension, StringComparison.Ordinal)) return (Path.ChangeExtension(name, TableScript.PackedExtension), ReadTable(file));
        if (!name.EndsWith(ProtocolCompiler.SourceExtension, StringComparison.Ordinal)) return (name, folder.Read(file));
        var (descriptors, problem) = ProtocolCompiler.Compile(Path.Combine(folder.Root, file));
        if (problem.Length > 0) errors.Add(file, "", problem);
        return (Path.ChangeExtension(name, ProtocolCompiler.PackedExtension), descriptors);
    }

    /// <summary>Converts a JSON table to a script; empty after a syntax error, which the script check reports in each run.</summary>
    private byte[] ReadTable(string file)
    {
        try
        {
            return TableScript.Write(folder.Read(file));
        }
        catch (JsonException)
        {
            return [];
        }
    }

    private void ReportSameName(string file, string other, string packed) => errors.Add(file, "", $"{other} is packed as {packed} too.");

    private static void AddEntry(ZipArchive zip, string name, byte[] content)
    {
        var entry = zip.CreateEntry(name, CompressionLevel.Optimal);
        entry.LastWriteTime = new DateTimeOffset(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
        using var stream = entry.Open();
        stream.Write(content);
    }
}
