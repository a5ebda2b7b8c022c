using Mono.Cecil;
using Mono.Cecil.Cil;
using Packer.Packing;
using MetadataReaderProvider = System.Reflection.Metadata.MetadataReaderProvider;

namespace Client.Tests.Architecture;

/// <summary>Tells of a compiled assembly which file each class stands in, and which others of its classes it needs.</summary>
internal sealed class CompiledSources : IDisposable
{
    /// <summary>What the compiler notes of a type without a line of code: the files that it stands in.</summary>
    private static readonly Guid typeDocuments = new("932E74BC-DBA9-4478-8D46-0F32A7BAB3D3");

    private readonly ModuleDefinition module;
    private readonly Dictionary<TypeDefinition, string> files = [];

    public CompiledSources(string assembly)
    {
        module = ModuleDefinition.ReadModule(assembly, new ReaderParameters { ReadSymbols = true });
        using var symbols = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(assembly, ".pdb")));
        var reader = symbols.GetMetadataReader();
        string[] documents = [.. reader.Documents.Select(document => reader.GetString(reader.GetDocument(document).Name))];
        foreach (var type in module.Types)
            if (FileOf(type, documents) is { } file) files[type] = file;
    }

    /// <summary>All pairs of classes of which the first needs the second, with their files. A class speaks for those within it.</summary>
    public IEnumerable<(string Class, string File, string Other, string OtherFile)> Needs() =>
        from type in module.GetTypes()
        let own = MentionedTypes.Outermost(type)
        where files.ContainsKey(own)
        from other in MentionedTypes.Of(type)
        where other != own && files.ContainsKey(other)
        select (own.Name, files[own], other.Name, files[other]);

    public void Dispose() => module.Dispose();

    private static string? FileOf(TypeDefinition type, string[] documents)
    {
        var code = type.Methods.SelectMany(static method => method.DebugInformation.SequencePoints).FirstOrDefault(static point => !point.Document.Url.Contains("/obj/"));
        if (code is not null) return code.Document.Url;
        var note = type.CustomDebugInformations.OfType<BinaryCustomDebugInformation>().FirstOrDefault(static one => one.Identifier == typeDocuments);
        return note is not null ? documents[FirstNumber(note.Data) - 1] : type.NestedTypes.Select(inner => FileOf(inner, documents)).FirstOrDefault(static file => file is not null);
    }

    /// <summary>Numbers from 128 on take two bytes, with a mark in the highest bits.</summary>
    private static int FirstNumber(byte[] data) => data[0] < 0x80 ? data[0] : ((data[0] & 0x3F) << 8) | data[1];
}
