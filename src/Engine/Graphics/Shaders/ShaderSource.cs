using System.Text;

namespace Engine.Graphics;

/// <summary>A parsed shader.</summary>
internal sealed class ShaderSource
{
    public int RenderQueue { get; set; } = 2000;

    public Dictionary<string, string> Tags { get; } = [];

    public List<ShaderProperty> Properties { get; } = [];

    public List<PassSource> Passes { get; } = [];
}

/// <summary>A parsed shader pass.</summary>
internal sealed record PassSource(string Tag, StateRules State, string[] Variants, StageSource Vertex, StageSource Fragment)
{
    /// <summary>The GLSL declaration of a compute kernel's thread group size. The kernel's code is in <see cref="Fragment"/>.</summary>
    public string GroupSize { get; init; } = "";
}

/// <summary>A line of code with its file and line number.</summary>
internal readonly record struct CodeLine(string Text, string File, int Number);

/// <summary>The code of one shader stage, with the shader globals and keywords that it declares.</summary>
internal sealed class StageSource
{
    private readonly List<CodeLine> lines = [];

    public List<GlobalValue> Globals { get; } = [];

    public List<string> Switches { get; } = [];

    /// <summary>The declared keywords for which separate programs are compiled.</summary>
    public List<string> Variants { get; } = [];

    public void Add(CodeLine line) => lines.Add(line);

    public void AppendTo(StringBuilder text)
    {
        foreach (var line in lines) text.Append(line.Text).Append('\n');
    }

    /// <summary>Returns the original file and line for a line of the code, counted from 1.</summary>
    public string Locate(int line) =>
        line >= 1 && line <= lines.Count ? $"{lines[line - 1].File}:{lines[line - 1].Number}" : $"line {line}";
}
