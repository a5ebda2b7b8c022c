namespace Engine.Graphics;

/// <summary>One way in which a shader draws, chosen by its tag: in the light, into a shadow map, as an outline.</summary>
public sealed class ShaderPass
{
    /// <summary>What shadow maps tell of the light.</summary>
    private static readonly PropertyId[] lightValues = ["_ShadowBias", "_LightDirection"];

    private readonly Dictionary<ulong, ShaderProgram?> programs = [];

    internal ShaderPass(Shader shader, PassSource source)
    {
        Shader = shader;
        Tag = source.Tag;
        State = source.State;
        Variants = source.Variants;
        for (int i = 0; i < Variants.Count; i++)
        {
            if (Variants[i] is "_ADDITIONAL_LIGHTS" or "_ADDITIONAL_LIGHTS_VERTEX") LampVariants |= 1ul << i;
            if (Variants[i] == "OPENS_VIEW") OpeningVariants |= 1ul << i;
        }
        Vertex = source.Vertex;
        Fragment = source.Fragment;

        // Both stages declare the same values: OpenGL takes a block that differs between them for a mistake.
        Globals = [.. Vertex.Globals.Union(Fragment.Globals).OrderBy(static value => value.Start)];
        IsSteady = Array.TrueForAll(Globals, static value => Array.IndexOf(lightValues, value.Id) >= 0);
    }

    public string Tag { get; }

    /// <summary>The keywords that change the program itself.</summary>
    public IReadOnlyList<string> Variants { get; }

    /// <summary>The bits of the keywords that bring the code for lamps; 0 without any.</summary>
    internal ulong LampVariants { get; }

    /// <summary>The bit of the keyword that brings the code for openings; 0 without any.</summary>
    internal ulong OpeningVariants { get; }

    /// <summary>Whether it asks for nothing but the light, and so draws the same as long as object and material stay as they are.</summary>
    internal bool IsSteady { get; }

    /// <summary>The bytes of all its programs.</summary>
    internal long Length => programs.Values.Sum(static program => program?.Length ?? 0);

    internal Shader Shader { get; }

    internal StateRules State { get; }

    internal StageSource Vertex { get; }

    internal StageSource Fragment { get; }

    /// <summary>The global values that its code asks for, in the order of their block.</summary>
    internal GlobalValue[] Globals { get; }

    /// <summary>What its vertices hand on to the pixels of a software renderer.</summary>
    internal (string Type, string Name)[] CarriedValues => field ??= GraphicsDevice.IsSoftware && !Shader.Tags.ContainsKey("FewPixels") ? Graphics.CarriedValues.Find(this) : [];

    /// <summary>The program that has the parts which something needs, and no others.</summary>
    internal ShaderProgram? GetProgram(ulong keywords, CodeParts needed)
    {
        if (!needed.HasFlag(CodeParts.Lamps)) keywords &= ~LampVariants;
        return GetProgram(needed.HasFlag(CodeParts.Opening) ? keywords | OpeningVariants : keywords);
    }

    /// <summary>The program for a set of the pass's keywords, one bit each; null when it does not compile.</summary>
    internal ShaderProgram? GetProgram(ulong keywords)
    {
        if (!programs.TryGetValue(keywords, out var program)) programs[keywords] = program = ShaderProgram.Compile(this, keywords);
        return program;
    }

    /// <summary>Whether the program has been compiled, or found not to.</summary>
    internal bool HasProgram(ulong keywords) => programs.ContainsKey(keywords);

    internal void Free()
    {
        foreach (var program in programs.Values) program?.Free();
        programs.Clear();
    }
}
