using Engine.Assets.Kinds;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Compute shaders, in the same syntax as other shaders.</summary>
internal sealed class ComputeSource : ShaderSource
{
    public override IReadOnlyList<string> Extensions => [".compute"];

    public override IReadOnlyList<string> Kinds => ["compute"];

    protected override EngineObject Parse(ShaderText text, Func<string, string?> include) => ComputeProgram.Parse(text.Name, text.Text, include);
}
