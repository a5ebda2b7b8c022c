using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of shaders: source text with its include files.</summary>
internal sealed class ShaderKind : AssetKind<Shader, ShaderText>
{
    public override string Name => "shader";

    internal override bool NamesItself => true;

    protected override ShaderText Decode(AssetData data) => ShaderText.Read(data);

    protected override Shader Create(ShaderText text, AssetLinks links) => Shader.Parse(text.Name, text.Text, text.Includes.GetValueOrDefault);

    protected override Shader CreateStandIn() => BuiltInShaders.Missing;
}

/// <summary>The asset type of compute shaders.</summary>
internal sealed class ComputeKind : AssetKind<ComputeProgram, ShaderText>
{
    public override string Name => "compute";

    protected override ShaderText Decode(AssetData data) => ShaderText.Read(data);

    protected override ComputeProgram Create(ShaderText text, AssetLinks links) => ComputeProgram.Parse(text.Name, text.Text, text.Includes.GetValueOrDefault);
}

/// <summary>The source text of a shader or compute program, and of the files that it includes, by name.</summary>
internal sealed record ShaderText(string Name, string Text, Dictionary<string, string> Includes)
{
    public static ShaderText Read(AssetData data)
    {
        string text = data.Reader.ReadText();
        var includes = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        for (int left = data.Reader.ReadLength(); left > 0; left--) includes[data.Reader.ReadText()] = data.Reader.ReadText();
        return new ShaderText(data.Name, text, includes);
    }

    public void Write(AssetWriter to)
    {
        to.Data.WriteText(Text);
        to.Data.WriteCount(Includes.Count);
        foreach (var (name, content) in Includes)
        {
            to.Data.WriteText(name);
            to.Data.WriteText(content);
        }
    }
}
