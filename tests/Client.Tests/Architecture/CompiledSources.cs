using Mono.Cecil;
using Mono.Cecil.Cil;
using Packer.Packing;
using MetadataReaderProvider = System.Reflection.Metadata.MetadataReaderProvider;

namespace Client.Tests.Architecture;

/// <summary>The source file of each class in a compiled assembly, and the dependencies between the classes.</summary>
internal sealed class CompiledSources : IDisposable
{
    /// <summary>The kind of debug information that lists the source files of a type without code.</summary>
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

    /// <summary>Returns all dependencies between two classes, with their files. Nested classes count as their outermost one.</summary>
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

    /// <summary>Reads a compressed integer below 16384. From 128 on it takes two bytes, with a flag in the highest bits.</summary>
    private static int ReadCompressedInteger(byte[] data) => data[0] < 0x80 ? data[0] : ((data[0] & 0x3F) << 8) | data[1];
}
