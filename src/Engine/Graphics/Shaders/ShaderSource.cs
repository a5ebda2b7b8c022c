using System.Text;

namespace Engine.Graphics;

/// <summary>What was read from a shader's text.</summary>
internal sealed class ShaderSource
{
    public int RenderQueue { get; set; } = 2000;

    public Dictionary<string, string> Tags { get; } = [];

    public List<ShaderProperty> Properties { get; } = [];

    public List<PassSource> Passes { get; } = [];
}

/// <summary>What was read of one pass.</summary>
internal sealed record PassSource(string Tag, StateRules State, string[] Variants, StageSource Vertex, StageSource Fragment)
{
    /// <summary>How a kernel of a compute program declares the size of a group; its code is that of the second stage.</summary>
    public string GroupSize { get; init; } = "";
}

/// <summary>A line of code, and where it was written.</summary>
internal readonly record struct CodeLine(string Text, string File, int Number);

/// <summary>The code of one stage, with the global values and switches it asks for.</summary>
internal sealed class StageSource
{
    private readonly List<CodeLine> lines = [];

    public List<GlobalValue> Globals { get; } = [];

    public List<string> Switches { get; } = [];

    /// <summary>Keywords that included code asks for itself.</summary>
    public List<string> Variants { get; } = [];

    public void Add(CodeLine line) => lines.Add(line);

    public void AppendTo(StringBuilder text)
    {
        foreach (var line in lines) text.Append(line.Text).Append('\n');
    }

    /// <summary>Names the place where a line of the code, counted from 1, was written.</summary>
    public string Locate(int line) =>
        line >= 1 && line <= lines.Count ? $"{lines[line - 1].File}:{lines[line - 1].Number}" : $"line {line}";
}
