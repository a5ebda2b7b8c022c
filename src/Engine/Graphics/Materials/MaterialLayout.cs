using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Graphics;

/// <summary>The memory layout of a shader's properties, in the uniform block of a material and in the per-instance values.</summary>
internal sealed class MaterialLayout
{
    /// <summary>The size in bytes of the keyword flags at the start of the uniform block.</summary>
    private const int SwitchBytes = 16;

    public readonly record struct Field(ShaderProperty Property, int Start, int Size);

    private static readonly HashSet<PropertyId> asked = [];

    private readonly List<Field> fields = [];
    private readonly List<Field> instanced = [];

    /// <summary>The last result of <see cref="GetSharedValues"/>, for reuse until the material or a value changes.</summary>
    private byte[]? shared;
    private MaterialBlock? sharedOf;
    private (int Material, int Globals) sharedVersions;

    public MaterialLayout(IReadOnlyList<ShaderProperty> properties)
    {
        foreach (var property in properties)
        {
            if (!property.IsNumber) continue;
            lock (asked) asked.Add(property.Id);
            int size = SizeOf(property.Kind);
            if (property.IsInstanced)
            {
                instanced.Add(new Field(property, InstanceSize, size));
                InstanceSize += ValueWriter.StrideOf(size);
                continue;
            }

            if (size >= 16 || property.Length > 1) Size = (Size + 15) & ~15;
            fields.Add(new Field(property, Size, size));
            Size += property.Length > 1 ? ValueWriter.StrideOf(size) * property.Length : size;
        }

        Size = (Size + 15) & ~15;
    }

    /// <summary>The size of a material's uniform block in bytes.</summary>
    public int Size { get; private set; } = SwitchBytes;

    /// <summary>The size of the values of one instance in bytes; 0 if the shader has no instanced properties.</summary>
    public int InstanceSize { get; private set; }

    public IReadOnlyList<Field> Fields => fields;

    /// <summary>Whether a block contains only instanced properties.</summary>
    public bool AreAllInstanced(MaterialBlock block)
    {
        if (instanced.Count == 0) return false;
        int found = 0;
        foreach (var field in instanced)
            if (block.Has(field.Property.Id)) found++;
        return found == block.Count;
    }

    /// <summary>Writes a uniform block for this frame to the GPU. Values in <paramref name="own"/> override those of the material.</summary>
    public BufferSlice Write(MaterialBlock material, MaterialBlock? own, HashSet<string>? keywords)
    {
        var slice = StreamBuffer.Take(Size, out Span<byte> memory);
        Write(material, own, keywords, memory);
        return slice;
    }

    public void Write(MaterialBlock material, MaterialBlock? own, HashSet<string>? keywords, Span<byte> into)
    {
        MemoryMarshal.Write(into, keywords is null ? default : GlobalValues.FlagsOf(keywords));
        foreach (var (property, start, size) in fields)
        {
            var found = Find(property, material, own, out var kind);
            ValueWriter.Write(found, kind, size, property.Kind == ShaderPropertyKind.Int, property.Length, into[start..]);
        }
    }

    /// <summary>Writes the per-instance shader values of a range of instances.</summary>
    /// <param name="own">Overrides values of the material: an array has one value for each instance, a single value applies to all.</param>
    public void WriteInstances(MaterialBlock material, MaterialBlock? own, int first, int count, Span<byte> into)
    {
        var shared = GetSharedValues(material);
        for (int i = 0; i < count; i++) shared.CopyTo(into[(i * InstanceSize)..]);
        if (own is null) return;
        foreach (var (property, start, size) in instanced)
        {
            var found = own.Find(property.Id, out var kind);
            if (found.IsEmpty) continue;
            int width = ValueWriter.WidthOf(kind), last = (found.Length / width) - 1;
            for (int i = 0; i < count; i++)
                ValueWriter.Write(found.Slice(Math.Min(first + i, last) * width, width), kind, size, property.Kind == ShaderPropertyKind.Int, 1, into[((i * InstanceSize) + start)..]);
        }
    }

    /// <summary>Returns a material's per-instance values without overrides. Cached, since its instances often follow one another.</summary>
    private ReadOnlySpan<byte> GetSharedValues(MaterialBlock material)
    {
        var versions = (material.Version, ShaderGlobals.Values.Version);
        if (ReferenceEquals(material, sharedOf) && versions == sharedVersions) return shared;
        (sharedOf, sharedVersions) = (material, versions);
        shared ??= new byte[InstanceSize];
        foreach (var (property, start, size) in instanced)
        {
            var found = Find(property, material, null, out var kind);
            ValueWriter.Write(found[..ValueWriter.WidthOf(kind)], kind, size, property.Kind == ShaderPropertyKind.Int, 1, shared.AsSpan(start));
        }

        return shared;
    }

    /// <summary>Returns the numbers of a property from the first that has it: own block, material, shader globals, default of the shader.</summary>
    private static ReadOnlySpan<float> Find(ShaderProperty property, MaterialBlock material, MaterialBlock? own, out ValueKind kind)
    {
        kind = ValueKind.Vector;
        ReadOnlySpan<float> found = own is null ? default : own.Find(property.Id, out kind);
        if (found.IsEmpty) found = material.Find(property.Id, out kind);
        if (found.IsEmpty) found = ShaderGlobals.Values.Find(property.Id, out kind);
        return found.IsEmpty ? property.DefaultNumbers(out kind) : found;
    }

    /// <summary>Whether any shader parsed so far declares a numeric material property of this name.</summary>
    public static bool IsDeclared(PropertyId id)
    {
        lock (asked) return asked.Contains(id);
    }

    /// <summary>Appends the GLSL declaration of the uniform block, and a macro for each instanced property.</summary>
    public void Declare(StringBuilder code)
    {
        code.Append("layout(std140, binding = 1) uniform MaterialValues\n{\n    uvec4 materialSwitches;\n");
        foreach (var (property, start, _) in fields)
        {
            code.Append("    layout(offset = ").Append(start).Append(") ").Append(TypeOf(property.Kind)).Append(' ').Append(property.Name);
            if (property.Length > 1) code.Append('[').Append(property.Length).Append(']');
            code.Append(";\n");
        }

        code.Append("};\n");
        foreach (var (property, start, _) in instanced)
            code.Append("#define ").Append(property.Name).Append(' ').Append(ReadInstance(property.Kind, start / 16)).Append('\n');
    }

    public static string TypeOf(ShaderPropertyKind kind) => kind switch
    {
        ShaderPropertyKind.Float => "float",
        ShaderPropertyKind.Int => "int",
        ShaderPropertyKind.Matrix => "mat4",
        _ => "vec4",
    };

    private static int SizeOf(ShaderPropertyKind kind) => ValueWriter.SizeOf(TypeOf(kind));

    private static string ReadInstance(ShaderPropertyKind kind, int index)
    {
        string first = $"instanceValues[instanceStart + {index}u]";
        return kind switch
        {
            ShaderPropertyKind.Float => $"({first}.x)",
            ShaderPropertyKind.Int => $"floatBitsToInt({first}.x)",
            ShaderPropertyKind.Matrix => $"mat4({first}, instanceValues[instanceStart + {index + 1}u], instanceValues[instanceStart + {index + 2}u], instanceValues[instanceStart + {index + 3}u])",
            _ => first,
        };
    }
}
