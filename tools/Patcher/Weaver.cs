using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>IL weaving: prepares the methods of a compiled assembly for patches.</summary>
public static class Weaver
{
    /// <summary>Reads an assembly, weaves the methods that the settings cover, and writes it with its symbols to the target.</summary>
    /// <param name="folders">Folders of the referenced assemblies. Needed only for default arguments whose type is one of their enumerations.</param>
    public static void Weave(string file, string target, WeavingSettings settings, params string[] folders)
    {
        using var resolver = new DefaultAssemblyResolver();
        foreach (string folder in folders) resolver.AddSearchDirectory(folder);
        using var module = ModuleDefinition.ReadModule(file, new ReaderParameters { ReadSymbols = true, SymbolReaderProvider = new PortablePdbReaderProvider(), AssemblyResolver = resolver });
        if (settings.injectAssemblys?.Contains(module.Assembly.Name.Name) != false) AddSeams(module, settings);

        // The output must not contain file paths, so that equal sources give equal files.
        using MemoryStream code = new(), notes = new();
        module.Write(code, new WriterParameters { DeterministicMvid = true, WriteSymbols = true, SymbolStream = notes, SymbolWriterProvider = new PortablePdbWriterProvider() });
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        File.WriteAllBytes(target, code.ToArray());
        File.WriteAllBytes(Path.ChangeExtension(target, ".pdb"), notes.ToArray());
    }

    private static void AddSeams(ModuleDefinition module, WeavingSettings settings)
    {
        if (settings.dontInjectTypes.FirstOrDefault(name => module.GetTypes().All(type => type.FullName != name)) is { } unknown)
            throw new ArgumentException($"The settings exclude {unknown}, but there is no such type.");

        // The module version id identifies the build. It depends only on the sources.
        var map = new TypeDefinition(
            "Remendo", $"{PatchHook.Map}_{module.Mvid.ToString("N")[..8]}", TypeAttributes.Abstract | TypeAttributes.Sealed | TypeAttributes.BeforeFieldInit, module.TypeSystem.Object);
        var find = FindMethod(module);
        foreach (var method in module.GetTypes().Where(settings.Covers).SelectMany(static type => type.Methods).Where(settings.Covers).ToArray())
        {
            var address = new FieldDefinition($"m{map.Fields.Count}", FieldAttributes.Static | FieldAttributes.Assembly, module.TypeSystem.IntPtr);
            map.Fields.Add(address);
            PatchHook.Add(method, address, find);
        }

        module.Types.Add(map);
    }

    private static MethodReference FindMethod(ModuleDefinition module)
    {
        var remendo = module.AssemblyReferences.FirstOrDefault(static one => one.Name == "Remendo");
        if (remendo is null) module.AssemblyReferences.Add(remendo = new AssemblyNameReference("Remendo", new Version(1, 0, 0, 0)));
        var find = new MethodReference("Find", module.TypeSystem.IntPtr, new TypeReference("Remendo.Core", "PatchManager", module, remendo));
        find.Parameters.Add(new ParameterDefinition(module.TypeSystem.IntPtr));
        foreach (string handle in (string[])["RuntimeMethodHandle", "RuntimeTypeHandle"])
            find.Parameters.Add(new ParameterDefinition(new TypeReference("System", handle, module, module.TypeSystem.CoreLibrary, valueType: true)));
        return find;
    }
}
