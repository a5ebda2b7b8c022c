namespace Engine.Graphics;

/// <summary>The appearance of a surface: a shader with property values.</summary>
/// <remarks>Values that the shader doesn't declare are kept, for a later change of the shader.</remarks>
[Exposed]
public sealed class Material : EngineObject
{
    private readonly HashSet<string> keywords = new(StringComparer.Ordinal);
    private readonly Dictionary<string, string> tags = [];
    private Shader? shader;
    private int renderQueue = -1;
    private Material? standIn;
    private (int, int, int) standInVersions;

    /// <summary>Creates a material that is drawn with a shader.</summary>
    /// <param name="shader">If it is null, an error is logged and the surface is drawn in pink.</param>
    public Material(Shader? shader)
    {
        this.shader = shader;
        Name = shader.OrNull()?.Name ?? "Without shader";
        if (!shader) Log.Error("A material was created without a shader. Objects with this material are drawn in pink.");
    }

    /// <summary>Copies another material with all its values.</summary>
    public Material(Material source)
    {
        shader = source.shader;
        Name = source.Name;
        CopyFrom(source);
    }

    /// <summary>The shader; if it is missing or was destroyed, a built-in one that draws in pink.</summary>
    public Shader Shader
    {
        get => shader ? shader! : BuiltInShaders.Missing;
        set
        {
            if (!value) throw new ArgumentNullException(nameof(value), $"{this} needs a shader.");
            shader = value;
            Changed();
        }
    }

    public override long MemoryEstimate => Shader.Layout.Size;

    /// <summary>The position in the drawing order, lower ones first. Setting -1 restores that of the shader.</summary>
    [Exposed]
    public int RenderQueue
    {
        get => renderQueue < 0 ? Shader.RenderQueue : renderQueue;
        set
        {
            renderQueue = value;
            Changed();
        }
    }

    /// <summary>Has no effect, and is only stored: equal draws of all materials are combined into instanced ones.</summary>
    public bool IsInstanced { get; set; }

    /// <summary>The colour property "_Color".</summary>
    [Exposed]
    public Color Color
    {
        get => GetColor(BuiltInIds.Color);
        set => SetColor(BuiltInIds.Color, value);
    }

    /// <summary>The texture property "_MainTex".</summary>
    [Exposed]
    public Texture? MainTexture
    {
        get => GetTexture(BuiltInIds.MainTexture);
        set => SetTexture(BuiltInIds.MainTexture, value);
    }

    public Vector2 MainTextureScale
    {
        get => GetTextureScale(BuiltInIds.MainTexture);
        set => SetTextureScale(BuiltInIds.MainTexture, value);
    }

    public Vector2 MainTextureOffset
    {
        get => GetTextureOffset(BuiltInIds.MainTexture);
        set => SetTextureOffset(BuiltInIds.MainTexture, value);
    }

    public IReadOnlyCollection<string> Keywords => keywords;

    internal HashSet<string> KeywordSet => keywords;

    /// <summary>Tags that override those of the shader.</summary>
    internal IReadOnlyDictionary<string, string> OwnTags => tags;

    /// <summary>The render queue that was set on the material; -1 if that of the shader applies.</summary>
    internal int OwnRenderQueue => renderQueue;

    internal MaterialBlock Values { get; } = new();

    /// <summary>Increases when the shader, the render queue, a keyword or a tag changes. <see cref="Values"/> have their own version.</summary>
    internal int Version { get; private set; } = 1;

    /// <summary>The cached GPU data and programs of the material.</summary>
    internal MaterialBinding Binding => field ??= new MaterialBinding(this);

    // ---- Values ----------------------------------------------------------------------------------------------

    public void SetFloat(PropertyId id, float value) => Values.SetFloat(id, value);

    public void SetInt(PropertyId id, int value) => Values.SetInt(id, value);

    public void SetVector(PropertyId id, Vector4 value) => Values.SetVector(id, value);

    public void SetColor(PropertyId id, Color value) => Values.SetColor(id, value);

    public void SetMatrix(PropertyId id, in Matrix4x4 value) => Values.SetMatrix(id, value);

    public void SetTexture(PropertyId id, Texture? value) => Values.SetTexture(id, value);

    public void SetBuffer(PropertyId id, GraphicsBuffer? value) => Values.SetBuffer(id, value);

    public void SetFloats(PropertyId id, ReadOnlySpan<float> values) => Values.SetFloats(id, values);

    public void SetVectors(PropertyId id, ReadOnlySpan<Vector4> values) => Values.SetVectors(id, values);

    /// <summary>Returns the value that was set on the material, or else the shader's default, or else 0.</summary>
    public float GetFloat(PropertyId id) => Values.Has(id) ? Values.GetFloat(id) : Shader.FindProperty(id)?.Default.X ?? 0;

    public int GetInt(PropertyId id) => Values.Has(id) ? Values.GetInt(id) : (int)GetFloat(id);

    public Vector4 GetVector(PropertyId id) => Values.Has(id) ? Values.GetVector(id) : Shader.FindProperty(id)?.Default ?? default;

    public Color GetColor(PropertyId id) => (Color)GetVector(id);

    public Texture? GetTexture(PropertyId id) => Values.GetTexture(id);

    /// <summary>Whether the shader declares a property of this name.</summary>
    public bool HasProperty(PropertyId id) => Shader.FindProperty(id) is not null;

    /// <summary>Sets how often a texture repeats. Stored in x and y of the vector named like the texture plus "_ST".</summary>
    public void SetTextureScale(PropertyId id, Vector2 scale)
    {
        var offset = GetTextureOffset(id);
        SetVector(BuiltInIds.PlacementOf(id), new Vector4(scale, offset.X, offset.Y));
    }

    public void SetTextureOffset(PropertyId id, Vector2 offset)
    {
        var scale = GetTextureScale(id);
        SetVector(BuiltInIds.PlacementOf(id), new Vector4(scale, offset.X, offset.Y));
    }

    public Vector2 GetTextureScale(PropertyId id) =>
        Values.Has(BuiltInIds.PlacementOf(id)) ? Values.GetVector(BuiltInIds.PlacementOf(id)).AsVector2() : Vector2.One;

    public Vector2 GetTextureOffset(PropertyId id)
    {
        var placement = Values.GetVector(BuiltInIds.PlacementOf(id));
        return new Vector2(placement.Z, placement.W);
    }

    /// <summary>Copies all values, keywords, tags and the render queue of another material, but not its shader.</summary>
    public void CopyFrom(Material source)
    {
        Values.CopyFrom(source.Values);
        keywords.Clear();
        keywords.UnionWith(source.keywords);
        tags.Clear();
        foreach (var (tag, value) in source.tags) tags[tag] = value;
        renderQueue = source.renderQueue;
        IsInstanced = source.IsInstanced;
        Changed();
    }

    // ---- Keywords and tags -----------------------------------------------------------------------------------

    public void EnableKeyword(string keyword)
    {
        if (keywords.Add(keyword)) Changed();
    }

    public void DisableKeyword(string keyword)
    {
        if (keywords.Remove(keyword)) Changed();
    }

    public void SetKeyword(string keyword, bool on)
    {
        if (on) EnableKeyword(keyword);
        else DisableKeyword(keyword);
    }

    public bool IsKeywordEnabled(string keyword) => keywords.Contains(keyword);

    /// <summary>Overrides a tag of the shader; an empty value removes the override.</summary>
    public void SetTag(string tag, string value)
    {
        if (value.Length == 0) tags.Remove(tag);
        else tags[tag] = value;
        Changed();
    }

    public string GetTag(string tag) => tags.GetValueOrDefault(tag) ?? Shader.Tags.GetValueOrDefault(tag, "");

    /// <summary>
    /// Returns a cached copy of this material with a replacement shader. Null when that shader has no pass for the material's "RenderType".
    /// </summary>
    internal Material? StandIn(Shader replacement)
    {
        if (replacement.StandInFor(GetTag("RenderType")) is not { } wanted) return null;
        if (!standIn || standIn.Shader != wanted) (standIn, standInVersions) = (new Material(wanted), default);
        var versions = (Version, Values.Version, Values.ResourceVersion);
        if (standInVersions != versions) standIn.CopyFrom(this);
        standInVersions = versions;
        return standIn;
    }

    private void Changed() => Version++;
}
