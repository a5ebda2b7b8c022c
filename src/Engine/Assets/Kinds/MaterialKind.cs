/*
 * Stores materials and builds them again in two steps. Decode reads the stream into a
 * MaterialData, where the shader and the textures are still link numbers, so it needs no other
 * asset. Create then gets an AssetLinks, looks those numbers up and fills a new Material. Encode
 * writes a live material in the order in which Decode reads it; the stream has no field names, so
 * a change to one of the two must be matched in the other.
 */
using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of materials: a shader with its property values.</summary>
internal sealed class MaterialKind : AssetKind<Material, MaterialData>
{
    public override string Name => "material";

    protected override MaterialData Decode(AssetData data)
    {
        var from = data.Reader;
        // The arguments are evaluated from left to right, which is also the stored order: shader,
        // queue, instancing. The queue is stored one higher, so a stored 0 becomes -1 and 2001
        // becomes 2000.
        var material = new MaterialData(data.Source, ShaderLink.Read(data), from.ReadCount() - 1, from.ReadBool());
        for (int left = from.ReadLength(); left > 0; left--) material.Keywords.Add(from.ReadText());
        for (int left = from.ReadLength(); left > 0; left--) material.Tags.Add((from.ReadText(), from.ReadText()));
        for (int left = from.ReadLength(); left > 0; left--)
        {
            string name = from.ReadText();
            var kind = (ValueKind)from.ReadByte();
            // The kind decides what follows the name: a link for a texture, otherwise a block of
            // floats. Textures go to a list of their own because they can't be looked up before
            // Create.
            if (kind == ValueKind.Texture) material.Textures.Add((name, data.ReadLink()));
            else material.Values.SetNumbers(name, kind, from.ReadBlock<float>());
        }

        return material;
    }

    protected override Material Create(MaterialData data, AssetLinks links)
    {
        var shader = data.Shader.Find(links);
        // A missing shader is only logged. The material is still created, with the placeholder
        // shader, so whatever refers to it gets an object.
        if (shader is null) Log.Error($"{data.Source} needs the shader {data.Shader.Name}, which is missing.");

        var material = new Material(shader ?? BuiltInShaders.Missing) { IsInstanced = data.IsInstanced };
        if (data.RenderQueue >= 0) material.RenderQueue = data.RenderQueue;
        foreach (string keyword in data.Keywords) material.EnableKeyword(keyword);
        foreach (var (tag, value) in data.Tags) material.SetTag(tag, value);
        material.Values.CopyFrom(data.Values);
        // A link that yields no texture gets the shared placeholder instead of leaving the
        // property unset.
        foreach (var (name, texture) in data.Textures) material.SetTexture(name, links.Get<Texture>(texture) ?? TextureKind.Missing);
        return material;
    }

    protected override void Encode(Material material, AssetWriter to)
    {
        ShaderLink.Write(material.Shader, to);
        to.Data.WriteCount(material.OwnRenderQueue + 1);
        to.Data.Write(material.IsInstanced);
        to.Data.WriteCount(material.Keywords.Count);
        foreach (string keyword in material.Keywords) to.Data.WriteText(keyword);
        to.Data.WriteCount(material.OwnTags.Count);
        foreach (var (tag, value) in material.OwnTags)
        {
            to.Data.WriteText(tag);
            to.Data.WriteText(value);
        }

        // The count covers numbers and textures alike, since both lie in the same block and
        // WriteValue tells them apart.
        to.Data.WriteCount(material.Values.Count);
        for (int i = 0; i < material.Values.Count; i++) WriteValue(material.Values, material.Values.IdAt(i), to);
    }

    protected override Material CreateStandIn() => new(BuiltInShaders.Missing);

    private static void WriteValue(MaterialBlock values, PropertyId id, AssetWriter to)
    {
        var numbers = values.Find(id, out var kind);
        to.Data.WriteText(id.Name);
        // The numeric values of ValueKind are part of the stored format, so renumbering them would
        // make existing data read as another kind.
        to.Data.Write((byte)kind);
        if (kind == ValueKind.Texture) to.WriteLink(values.GetResource(id));
        else to.Data.WriteBlock(numbers);
    }
}

/// <summary>A decoded material, before its shader and textures are loaded.</summary>
/// <param name="Source">The material's bundle and name, for log messages.</param>
/// <param name="RenderQueue">-1 for the shader's default.</param>
internal sealed record MaterialData(string Source, ShaderLink Shader, int RenderQueue, bool IsInstanced)
{
    public List<string> Keywords { get; } = [];

    public List<(string Tag, string Value)> Tags { get; } = [];

    public MaterialBlock Values { get; } = new();

    public List<(string Name, int Texture)> Textures { get; } = [];
}
