namespace Packer.Packing;

/// <summary>The inputs and content of a packed bundle, to tell whether it is up to date.</summary>
/// <param name="Packed">The digest and size of the bundle file.</param>
/// <param name="Files">The source files whose assets it contains.</param>
/// <param name="Inputs">All files that were read for them.</param>
/// <param name="Searches">File patterns that were searched, each with a digest of the paths that were found.</param>
/// <param name="Types">Types whose values it stores, each with a digest of its members.</param>
/// <param name="Recipes">Recipes that generated assets, each with a digest of its code.</param>
/// <param name="Assets">The assets that it contains, to check references to them.</param>
/// <param name="Links">References to assets of source files. Each run checks that these assets still exist.</param>
/// <param name="PlainFiles">Plain files that were written together with it.</param>
/// <param name="SoundEvents">The paths of the sound events in its sound banks.</param>
/// <param name="Sounds">The sound events that its animation clips play. Each run checks that some bank still has them.</param>
internal sealed record BundleRecord(
    ListedFile Packed, string[] Files, string[] Inputs, NamedDigest[] Searches, NamedDigest[] Types, NamedDigest[] Recipes, AssetLink[] Assets, LinkDraft[] Links,
    string[] PlainFiles, string[] SoundEvents, SoundUse[] Sounds)
{
    /// <summary>The record of a bundle that has never been packed.</summary>
    public static readonly BundleRecord NeverPacked = new(default, [], [], [], [], [], [], [], [], [], []);

    /// <summary>
    /// Whether the sources had errors in the recorded run. <see cref="Files"/> is then empty, so that the next run packs the bundle again. The other
    /// members describe the last packed files, which are kept.
    /// </summary>
    public bool HasFailed => Files.Length == 0;

    /// <summary>Returns the record after a run in which the sources had errors.</summary>
    public BundleRecord AsFailed() => this with { Files = [] };

    public static BundleRecord Read(DataReader data) => new(
        new ListedFile(data.ReadText(), data.ReadCount()),
        PackRecord.ReadAll(data, data.ReadText),
        PackRecord.ReadAll(data, data.ReadText),
        PackRecord.ReadAll(data, () => NamedDigest.Read(data)),
        PackRecord.ReadAll(data, () => NamedDigest.Read(data)),
        PackRecord.ReadAll(data, () => NamedDigest.Read(data)),
        PackRecord.ReadAll(data, () => ReadLink(data)),
        PackRecord.ReadAll(data, () => new LinkDraft(ReadLink(data), data.ReadText(), data.ReadText())),
        PackRecord.ReadAll(data, data.ReadText),
        PackRecord.ReadAll(data, data.ReadText),
        PackRecord.ReadAll(data, () => new SoundUse(data.ReadText(), data.ReadText(), data.ReadText())));

    public void Write(DataWriter data)
    {
        data.WriteText(Packed.Digest ?? "");
        data.WriteCount(Packed.Size);
        PackRecord.WriteAll(data, Files, data.WriteText);
        PackRecord.WriteAll(data, Inputs, data.WriteText);
        PackRecord.WriteAll(data, Searches, search => search.Write(data));
        PackRecord.WriteAll(data, Types, type => type.Write(data));
        PackRecord.WriteAll(data, Recipes, recipe => recipe.Write(data));
        PackRecord.WriteAll(data, Assets, asset => WriteLink(data, asset));
        PackRecord.WriteAll(data, Links, link =>
        {
            WriteLink(data, link.Link);
            data.WriteText(link.File);
            data.WriteText(link.Place);
        });
        PackRecord.WriteAll(data, PlainFiles, data.WriteText);
        PackRecord.WriteAll(data, SoundEvents, data.WriteText);
        PackRecord.WriteAll(data, Sounds, sound =>
        {
            data.WriteText(sound.Event);
            data.WriteText(sound.File);
            data.WriteText(sound.Clip);
        });
    }

    private static AssetLink ReadLink(DataReader data) => new(data.ReadText(), data.ReadText(), data.ReadText());

    private static void WriteLink(DataWriter data, AssetLink link)
    {
        data.WriteText(link.Bundle);
        data.WriteText(link.Asset);
        data.WriteText(link.Kind);
    }
}

/// <summary>The name of a type, recipe or file pattern, with a digest to detect changes.</summary>
internal readonly record struct NamedDigest(string Name, ulong Digest)
{
    public static NamedDigest Of(string name, string content) =>
        new(name, BitConverter.ToUInt64(System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(content))));

    public static NamedDigest Read(DataReader data) => new(data.ReadText(), data.Read<ulong>());

    public void Write(DataWriter data)
    {
        data.WriteText(Name);
        data.Write(Digest);
    }
}
