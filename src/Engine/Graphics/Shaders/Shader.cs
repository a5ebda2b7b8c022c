using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>A shader: its properties, which materials set, and one pass for each purpose.</summary>
[Exposed]
public sealed class Shader : EngineObject
{
    private static readonly ConcurrentDictionary<string, Shader> all = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<PropertyId, ShaderProperty> propertiesById = [];
    private readonly Dictionary<string, Shader?> standIns = [];
    private readonly ShaderSource source;

    internal Shader(string name, ShaderSource source)
    {
        this.source = source;
        Name = name;
        RenderQueue = source.RenderQueue;
        Tags = source.Tags;
        Properties = source.Properties;
        foreach (var property in source.Properties) propertiesById[property.Id] = property;
        Layout = new MaterialLayout(source.Properties);
        Passes = source.Passes.ConvertAll(pass => new ShaderPass(this, pass));
        IgnoresDepth = source.Passes.Exists(static pass => pass.State.DepthTest != (float)Comparison.LessEqual);
        SupportsAdditionalLights = Passes.Any(static pass => pass.AdditionalLightVariants != 0);
        HasOpenings = Passes.Any(static pass => pass.OpeningVariant != 0);
        ReadsDepth = Tags.ContainsKey("ReadsDepth");
    }

    /// <summary>Loads a shader by its name, when <see cref="Find"/> doesn't know it yet.</summary>
    public static Func<string, Shader?>? Loader { get; set; }

    public IReadOnlyList<ShaderProperty> Properties { get; }

    public IReadOnlyList<ShaderPass> Passes { get; }

    /// <summary>The position in the drawing order: opaque surfaces (up to 2500), drawn roughly front to back, then transparent ones.</summary>
    public int RenderQueue { get; }

    public IReadOnlyDictionary<string, string> Tags { get; }

    public override long MemoryEstimate => Passes.Sum(static pass => pass.Length);

    internal MaterialLayout Layout { get; }

    /// <summary>Whether a pass may have another depth test than <see cref="Comparison.LessEqual"/>, so that hidden surfaces may be visible.</summary>
    internal bool IgnoresDepth { get; }

    /// <summary>Whether the shader supports additional lights: all but the sun.</summary>
    internal bool SupportsAdditionalLights { get; }

    /// <summary>Whether the shader can cut a hole into objects that hide what the camera follows (<see cref="ShaderFeatures.Opening"/>).</summary>
    internal bool HasOpenings { get; }

    /// <summary>Whether the shader has the tag "ReadsDepth": it needs a copy of the scene's depth.</summary>
    internal bool ReadsDepth { get; }

    /// <summary>A cache of the pass indices for each <see cref="PassTags"/>.</summary>
    internal Dictionary<PassTags, int[]> TaggedPasses { get; } = [];

    /// <summary>The tags of the last search for passes, which are usually requested again. Its result is in <see cref="LastPasses"/>.</summary>
    internal PassTags? LastTags { get; set; }

    internal int[] LastPasses { get; set; } = [];

    /// <summary>Returns the shader with a name like "RV/Standard/Blit", after loading it if necessary; null if there is none.</summary>
    [Exposed]
    public static Shader? Find(string name)
    {
        if (all.TryGetValue(name, out var known) && known) return known;
        return BuiltInShaders.Load(name) ?? Loader?.Invoke(name).OrNull();
    }

    /// <summary>Parses a shader and registers it under its name.</summary>
    /// <param name="include">Returns the text of an include file, or null when there is none.</param>
    public static Shader Parse(string name, string text, Func<string, string?> include)
    {
        var shader = new Shader(name, ShaderParser.Parse(name, text, file => BuiltInShaders.ReadInclude(file) ?? include(file)));
        all[name] = shader;
        return shader;
    }

    public ShaderProperty? FindProperty(PropertyId id) => propertiesById.GetValueOrDefault(id);

    /// <summary>Returns a shader with only the pass for a material's "RenderType" tag, for replacement rendering; null without such a pass.</summary>
    internal Shader? StandInFor(string renderType)
    {
        if (standIns.TryGetValue(renderType, out var known)) return known;
        var pass = source.Passes.Find(candidate => candidate.Tag == renderType);
        if (pass is null) return standIns[renderType] = null;
        var only = new ShaderSource { RenderQueue = RenderQueue };
        only.Properties.AddRange(source.Properties);
        only.Passes.Add(pass);
        return standIns[renderType] = new Shader($"{Name} ({renderType})", only);
    }

    protected override void Release()
    {
        all.TryRemove(new KeyValuePair<string, Shader>(Name, this));
        foreach (var pass in Passes) pass.Free();
        foreach (var standIn in standIns.Values) DestroyNow(standIn);
    }
}
