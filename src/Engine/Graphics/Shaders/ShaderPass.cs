namespace Engine.Graphics;

/// <summary>A shader pass, selected by its tag: for example lit rendering, a shadow map, or an outline.</summary>
public sealed class ShaderPass
{
    /// <summary>The only shader globals that a pass may use if its shadows are to be cached. They describe the light of a shadow map.</summary>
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
            if (Variants[i] is "_ADDITIONAL_LIGHTS" or "_ADDITIONAL_LIGHTS_VERTEX") AdditionalLightVariants |= 1ul << i;
            if (Variants[i] == "OPENS_VIEW") OpeningVariant |= 1ul << i;
        }
        Vertex = source.Vertex;
        Fragment = source.Fragment;

        // Both stages declare the same globals, since OpenGL requires uniform blocks to be identical in all stages.
        Globals = [.. Vertex.Globals.Union(Fragment.Globals).OrderBy(static value => value.Start)];
        IsCacheable = Array.TrueForAll(Globals, static value => Array.IndexOf(lightValues, value.Id) >= 0);
    }

    public string Tag { get; }

    /// <summary>The keywords for which separate programs are compiled.</summary>
    public IReadOnlyList<string> Variants { get; }

    /// <summary>The bits of the keywords for additional lights (all but the sun), removed for objects without such lights; 0 if none.</summary>
    internal ulong AdditionalLightVariants { get; }

    /// <summary>The bit of the keyword for <see cref="ShaderFeatures.Opening"/>; 0 if the pass lacks it.</summary>
    internal ulong OpeningVariant { get; }

    /// <summary>Whether the result depends only on object, material and light, so that it can be cached (static shadows).</summary>
    internal bool IsCacheable { get; }

    /// <summary>The size of all compiled programs of the pass in bytes.</summary>
    internal long Length => programs.Values.Sum(static program => program?.Length ?? 0);

    internal Shader Shader { get; }

    internal StateRules State { get; }

    internal StageSource Vertex { get; }

    internal StageSource Fragment { get; }

    /// <summary>The shader globals that its code declares, in the order of their uniform block.</summary>
    internal GlobalValue[] Globals { get; }

    /// <summary>The uniforms that are passed to the fragment shader as flat varyings: none unless a software renderer is used.</summary>
    internal (string Type, string Name)[] CarriedValues => field ??= GraphicsDevice.IsSoftware && !Shader.Tags.ContainsKey("FewPixels") ? Graphics.FlatVaryings.Find(this) : [];

    /// <summary>Returns the program for a set of the pass's keywords; null if it doesn't compile.</summary>
    /// <param name="needed">The features that the object needs. The keywords for additional lights and openings are adjusted to them.</param>
    internal ShaderProgram? GetProgram(ulong keywords, ShaderFeatures needed)
    {
        if (!needed.HasFlag(ShaderFeatures.AdditionalLights)) keywords &= ~AdditionalLightVariants;
        return GetProgram(needed.HasFlag(ShaderFeatures.Opening) ? keywords | OpeningVariant : keywords);
    }

    /// <summary>Returns the program for a set of the pass's keywords, one bit each; null if it doesn't compile.</summary>
    internal ShaderProgram? GetProgram(ulong keywords)
    {
        if (!programs.TryGetValue(keywords, out var program)) programs[keywords] = program = ShaderProgram.Compile(this, keywords);
        return program;
    }

    /// <summary>Whether the program for a set of keywords, one bit each, was compiled, successfully or not.</summary>
    internal bool HasProgram(ulong keywords) => programs.ContainsKey(keywords);

    internal void Free()
    {
        foreach (var program in programs.Values) program?.Free();
        programs.Clear();
    }
}
