/*
 * Flattens a JSON object, which maps shader names to lists of keyword sets, into one
 * ShaderVariantList.
 */
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Shader variants to compile ahead: { "RV/Standard/Lit": [[], ["ALPHA_TEST_ON"]] }.</summary>
internal sealed class VariantSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".variants"];

    public override IReadOnlyList<string> Kinds => ["variants"];

    public override void Pack(Source source)
    {
        var variants = new List<ShaderVariant>();
        foreach (var entry in source.ReadJson().EnumerateObject())
        {
            source.Enter(entry.Name);
            // An entry whose shader is not found or whose value can't be read adds no variants,
            // and the loop goes on. An empty inner list still counts: [[], ["ALPHA_TEST_ON"]]
            // gives two variants, the first without keywords.
            if (source.FindShader(entry.Name) is { } shader && new SourceValues(source).TryRead(entry.Value, out string[][]? lists))
                variants.AddRange(lists!.Select(keywords => new ShaderVariant(shader, keywords)));
            source.Leave();
        }

        source.Add(source.Name, new ShaderVariantList(variants));
    }
}
