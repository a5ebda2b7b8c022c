using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>How surfaces look: the values it asks of materials, and a pass for each way of drawing.</summary>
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
        HasLamps = Passes.Any(static pass => pass.LampVariants != 0);
        HasOpenings = Passes.Any(static pass => pass.OpeningVariants != 0);
        ReadsDepth = Tags.ContainsKey("ReadsDepth");
    }

    /// <summary>Brings shaders that nobody loaded yet, by their name.</summary>
    public static Func<string, Shader?>? Loader { get; set; }

    public IReadOnlyList<ShaderProperty> Properties { get; }

    public IReadOnlyList<ShaderPass> Passes { get; }

    /// <summary>When its surfaces are drawn: up to 2500 solid ones, front to back, then the see-through ones.</summary>
    public int RenderQueue { get; }

    public IReadOnlyDictionary<string, string> Tags { get; }

    public override long MemoryEstimate => Passes.Sum(static pass => pass.Length);

    internal MaterialLayout Layout { get; }

    /// <summary>Whether some of it may be drawn although something stands before it.</summary>
    internal bool IgnoresDepth { get; }

    /// <summary>Whether the lamps near a surface show on it.</summary>
    internal bool HasLamps { get; }

    /// <summary>Whether its surfaces open before what a camera follows.</summary>
    internal bool HasOpenings { get; }

    /// <summary>Whether it looks wrong without a picture of how far away the things behind it are.</summary>
    internal bool ReadsDepth { get; }

    /// <summary>What <see cref="PassTags"/> found here before, and the last of it, which is mostly asked for again.</summary>
    internal Dictionary<PassTags, int[]> TaggedPasses { get; } = [];

    internal PassTags? LastTags { get; set; }

    internal int[] LastPasses { get; set; } = [];

    /// <summary>The shader of a name like "RV/Standard/Blit", or null.</summary>
    [Exposed]
    public static Shader? Find(string name)
    {
        if (all.TryGetValue(name, out var known) && known) return known;
        return BuiltInShaders.Load(name) ?? Loader?.Invoke(name).OrNull();
    }

    /// <summary>Reads a shader from its text and makes it known by its name.</summary>
    /// <param name="include">Gives the text of a file that the shader includes, or null when there is none.</param>
    public static Shader Parse(string name, string text, Func<string, string?> include)
    {
        var shader = new Shader(name, ShaderParser.Parse(name, text, file => BuiltInShaders.ReadInclude(file) ?? include(file)));
        all[name] = shader;
        return shader;
    }

    public ShaderProperty? FindProperty(PropertyId id) => propertiesById.GetValueOrDefault(id);

    /// <summary>The part of this shader that stands in for others of a "RenderType", or null.</summary>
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
