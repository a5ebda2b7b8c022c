/*
 * Stores lists of shaders with keyword sets. Decode keeps each shader as a ShaderLink, because
 * shaders can be looked up only in Create, which receives the links. Encode writes the entries in
 * the order that Decode expects.
 */
using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>Lists of shader variants to compile ahead.</summary>
internal sealed class ShaderVariantKind : AssetKind<ShaderVariantList, List<(ShaderLink Shader, string[] Keywords)>>
{
    public override string Name => "variants";

    protected override List<(ShaderLink Shader, string[] Keywords)> Decode(AssetData data)
    {
        var variants = new List<(ShaderLink, string[])>();
        for (int left = data.Reader.ReadLength(); left > 0; left--)
        {
            var shader = ShaderLink.Read(data);
            // The length comes before the keywords, so a variant without keywords is a 0 and gives
            // an empty array.
            string[] keywords = new string[data.Reader.ReadLength()];
            for (int i = 0; i < keywords.Length; i++) keywords[i] = data.Reader.ReadText();
            variants.Add((shader, keywords));
        }

        return variants;
    }

    /// <summary>
    /// Variants whose shader can't be found are dropped without a message, so the list can be
    /// shorter than the stored one.
    /// </summary>
    protected override ShaderVariantList Create(List<(ShaderLink Shader, string[] Keywords)> variants, AssetLinks links) =>
        new([.. from variant in variants let shader = variant.Shader.Find(links) where shader is not null select new ShaderVariant(shader, variant.Keywords)]);

    protected override void Encode(ShaderVariantList list, AssetWriter to)
    {
        to.Data.WriteCount(list.Variants.Count);
        foreach (var (shader, keywords) in list.Variants)
        {
            ShaderLink.Write(shader, to);
            to.Data.WriteCount(keywords.Length);
            foreach (string keyword in keywords) to.Data.WriteText(keyword);
        }
    }
}
