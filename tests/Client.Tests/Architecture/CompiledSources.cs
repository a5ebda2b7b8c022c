using Mono.Cecil;
using Mono.Cecil.Cil;
using Packer.Packing;
using MetadataReaderProvider = System.Reflection.Metadata.MetadataReaderProvider;

namespace Client.Tests.Architecture;

/// <summary>Reads from a compiled assembly in which source file each class is, and which classes it uses.</summary>
internal sealed class CompiledSources : IDisposable
{
    /// <summary>The id of the debug information that lists the source files of types without code.</summary>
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

    /// <summary>Returns all pairs of a class and another one that it uses, with their source files. Nested classes count as the outer one.</summary>
    public IEnumerable<(string Class, string File, string Other, string OtherFile)> FindDependencies() =>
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
        return note is not null ? documents[ReadCompressedInteger(note.Data) - 1] : type.NestedTypes.Select(inner => FileOf(inner, documents)).FirstOrDefault(static file => file is not null);
    }

    /// <summary>Reads the compressed integer at the start of the data: one byte, or from 128 on two bytes, with a flag in the highest bits.</summary>
    private static int ReadCompressedInteger(byte[] data) => data[0] < 0x80 ? data[0] : ((data[0] & 0x3F) << 8) | data[1];
}
