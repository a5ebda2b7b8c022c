using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;
using Engine.Animation;
using Engine.Audio;
using Engine.Graphics;
using Engine.Physics;

namespace Packer.Packing;

/// <summary>A source file while it is packed. It tracks the object and field that are being read, for error messages.</summary>
internal sealed class Source
{
    private readonly PackingContext context;
    private readonly BundleDraft bundle;
    private readonly Source? outer;
    private readonly List<string> place = [];

    /// <summary>Prepares a source file for packing into a bundle.</summary>
    /// <param name="outer">The file that includes this one; null for none.</param>
    public Source(PackingContext context, BundleDraft bundle, string path, Source? outer = null)
    {
        this.context = context;
        this.bundle = bundle;
        this.outer = outer;
        Path = path;
        Name = context.Rules.PlaceOf(path).AssetName;
    }

    /// <summary>The path of the file, relative to the game's folder.</summary>
    public string Path { get; }

    /// <summary>The name of the main asset in the file.</summary>
    public string Name { get; }

    /// <summary>
    /// Creates an inline asset, from a recipe or from the values of a data asset. Equal ones are
    /// shared within the bundle. Null when that fails, which is reported.
    /// </summary>
    public EngineObject? Make(JsonElement json, Type type) => bundle.Make($"{type.Name} {KeyOf(json)}", () =>
        type.IsAssignableTo(typeof(DataAsset)) && json.TryGetProperty("type", out var name) ? MakeData(json, name.ToString(), type) : context.Recipes.Make(json, type, this));

    // ---- Reading ---------------------------------------------------------------------------------------------

    public byte[] Read() => bundle.Read(Path);

    /// <summary>Reads another file, by its path relative to the game's folder.</summary>
    public byte[] Read(string path) => bundle.Read(path);

    public string ReadText() => Encoding.UTF8.GetString(Read());

    /// <summary>Returns the JSON object that the file contains; an empty one if it contains none, which is reported.</summary>
    public JsonElement ReadJson()
    {
        try
        {
            using var json = JsonDocument.Parse(Read(), RelaxedJson.Form);
            if (json.RootElement.ValueKind == JsonValueKind.Object) return json.RootElement.Clone();
            Report("it must be a JSON object, in braces.");
        }
        catch (JsonException exception)
        {
            Report(ContentErrors.Explain(exception));
        }

        using var empty = JsonDocument.Parse("{}");
        return empty.RootElement.Clone();
    }

    /// <summary>
    /// Opens another file whose content is included in this one. Null when it doesn't exist or
    /// would include itself; both are reported.
    /// </summary>
    public Source? Open(string path)
    {
        if (Find(path) is not { } found) return null;
        for (var at = this; at is not null; at = at.outer)
        {
            if (at.Path != found) continue;
            Report($"{found} would include itself.");
            return null;
        }

        return new Source(context, bundle, found, this);
    }

    /// <summary>Opens another file that is known to exist, without a check for cycles.</summary>
    public Source OpenQuietly(string path) => new(context, bundle, path, this);

    /// <summary>
    /// Finds a file and returns its path, relative to the game's folder. A given path that starts with a dot
    /// is relative to the folder of this file. Null when there is none, which is reported.
    /// </summary>
    public string? Find(string path)
    {
        string full = FullPathOf(path);
        if (context.Folder.Find(full) is { } found) return found;
        Report($"there is no file {full}{NearestName.Hint(full, context.Folder.Stamps.Keys)}");
        return null;
    }

    /// <summary>Finds an optional file; null when there is none. If it is created later, the bundle is packed again.</summary>
    public string? FindQuietly(string path) => bundle.List(FullPathOf(path)).FirstOrDefault();

    /// <summary>
    /// Returns all files below this one's folder that match a pattern, sorted. When the
    /// matches change later, the bundle is packed again.
    /// </summary>
    public IReadOnlyList<string> FindAll(string pattern) => bundle.List(FullPathOf("./" + pattern));

    // ---- Errors ----------------------------------------------------------------------------------------------

    /// <summary>Whether the bundle has no errors so far.</summary>
    public bool IsSound => bundle.IsSound;

    /// <summary>The number of errors in the bundle so far. Compare it with an earlier value to find out whether something was reported since.</summary>
    public int ErrorCount => bundle.ErrorCount;

    /// <summary>Reports an error at the current object and field.</summary>
    public void Report(string message) => bundle.Report(Path, string.Join(": ", place), message);

    /// <summary>Adds an object, component or field to the location for error messages, until <see cref="Leave"/>.</summary>
    public void Enter(string step) => place.Add(step);

    public void Leave() => place.RemoveAt(place.Count - 1);

    public Type? FindType(string name, Type kind)
    {
        var type = context.Types.Find(name, kind, out string error);
        if (type is null) Report(error);
        else bundle.RecordType(type);
        return type;
    }

    /// <summary>Records that the bundle depends on a recipe.</summary>
    public void RecordRecipe(Type recipe) => bundle.RecordRecipe(recipe);

    /// <summary>Returns the number of a layer in "layers.json". Throws a <see cref="Sources.WrongValueException"/> for an unknown name.</summary>
    public int FindLayer(string name) => context.Layers.NumberOf(name);

    /// <summary>Reads a layer, given by its name in "layers.json" or its number.</summary>
    public int ReadLayer(JsonElement json)
    {
        if (json.ValueKind == JsonValueKind.String) return context.Layers.NumberOf(json.GetString()!);
        int number = json.GetInt32();
        return number is >= 0 and < GameObject.LayerCount ? number : throw new WrongValueException("a layer is a number from 0 to 31.");
    }

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Adds an encoded asset to the bundle.</summary>
    /// <param name="typeName">The stored name of the asset's class; empty if that is the kind's own class.</param>
    public void Add(string name, string kind, AssetWriter asset, string typeName = "") => bundle.Add(this, name, kind, asset, typeName);

    /// <summary>Adds a plain file that is written together with the bundle, for programs that can't read bundles.</summary>
    /// <param name="file">Its path in the output folder.</param>
    public void AddPlainFile(string file, byte[] content) => bundle.PlainFiles.Add(file, content);

    /// <summary>Encodes an object and adds it as an asset, to which others of the bundle can then refer.</summary>
    public void Add(string name, EngineObject asset)
    {
        if (asset is AnimationClip clip) bundle.RecordSounds(clip, Path);
        if (asset is SoundBank bank) RecordSounds(bank.Events);
        var kind = AssetKinds.Of(asset);
        var writer = new AssetWriter();
        kind.EncodeAny(asset, writer);
        Add(name, kind.Name, writer, asset.GetType() == kind.Type ? "" : StoredTypeNames.Of(asset.GetType()));
        bundle.Remember(asset, new LinkDraft(new AssetLink("", name, kind.Name), Path, ""));
    }

    /// <summary>Records the sound events of a bank, which animation events may then play.</summary>
    public void RecordSounds(IEnumerable<SoundEvent> events) => bundle.SoundEvents.AddRange(events.Select(static sound => sound.Path));

    /// <summary>Returns the mesh of another file or of a recipe as a collision mesh. Null when there is none, which is reported.</summary>
    public CollisionMesh? MakeCollision(JsonElement json) => bundle.Make($"collision {KeyOf(json)}", () =>
    {
        var mesh = json.ValueKind == JsonValueKind.Object ? Make(json, typeof(Mesh)) as Mesh : ReadMesh(json.GetString()!);
        return mesh is null ? null : new CollisionMesh(mesh);
    });

    /// <summary>Returns a shader by name, to read its properties and to refer to it. Null when it doesn't exist or has errors, which is reported.</summary>
    public Shader? FindShader(string name)
    {
        if (name.StartsWith("Engine/", StringComparison.OrdinalIgnoreCase) && Shader.Find(name) is { } builtIn) return builtIn;
        if (!context.Shaders.TryGetValue(name, out string? file))
        {
            Report($"there is no shader {name}{NearestName.Hint(name, context.Shaders.Keys)}");
            return null;
        }

        if (FindBundleOf(file) is not { } placement || Sources.ShaderSource.Read(OpenQuietly(file)) is not { } shader) return null;
        bundle.Remember(shader, new LinkDraft(new AssetLink(placement.Target, name, "shader"), Path, string.Join(": ", place)));
        return shader;
    }

    /// <summary>
    /// Returns a placeholder for an asset of another file, which is stored as a reference. Null when the file is missing or of another kind,
    /// which is reported.
    /// </summary>
    /// <param name="path">The file, like "hut.prefab"; for one of several assets in it, "hut.glb:Roof".</param>
    public EngineObject? LinkTo(string path, Type type)
    {
        int colon = path.IndexOf(':');
        if (Find(colon < 0 ? path : path[..colon]) is not { } file) return null;
        if (FindBundleOf(file) is not { } placement || SourceKinds.Find(file) is not { } source) return null;

        var kind = source.Kinds.Select(AssetKinds.Find).FirstOrDefault(kind => kind is not null && Fits(kind.Type, type));
        if (kind is null)
        {
            Report($"{file} is no {type.Name}.");
            return null;
        }

        if (source is DataSource data && data.FindType(OpenQuietly(file)) is { } made && !type.IsAssignableFrom(made))
        {
            Report($"{file} contains {made.Name}, but {type.Name} is needed.");
            return null;
        }

        string name = colon < 0 ? placement.AssetName : path[(colon + 1)..];
        var standIn = (EngineObject)RuntimeHelpers.GetUninitializedObject(!type.IsAbstract ? type : !kind.Type.IsAbstract ? kind.Type : typeof(AnyData));
        bundle.Remember(standIn, new LinkDraft(new AssetLink(placement.Target, name, kind.Name), Path, string.Join(": ", place)));
        return standIn;
    }

    /// <summary>Returns the bundle that a file is packed into. Null when there is none, which is reported.</summary>
    private Placement? FindBundleOf(string file)
    {
        var placement = context.Rules.PlaceOf(file);
        if (placement.Destination == Destination.Bundle && SourceKinds.Find(file) is not null) return placement;
        Report($"{file} does not go into a bundle, so nothing can refer to it.");
        return null;
    }

    private DataAsset? MakeData(JsonElement json, string typeName, Type kind)
    {
        if (FindType(typeName, kind) is not { } type) return null;
        var data = (DataAsset)Activator.CreateInstance(type)!;
        foreach (var (member, value) in new SourceValues(this).ReadMembers(json, type, "type")) member.SetValue(data, value);
        data.Name = type.Name;
        return data;
    }

    private Mesh? ReadMesh(string path)
    {
        int colon = path.IndexOf(':');
        if (Open(colon < 0 ? path : path[..colon]) is not { } file) return null;
        if (SourceKinds.Find(file.Path) is IMeshSource kind) return kind.ReadMesh(file, colon < 0 ? file.Name : path[(colon + 1)..]);
        Report($"{file.Path} has no mesh.");
        return null;
    }

    /// <summary>Returns the key under which an inline asset is shared: its JSON, and the file's folder if it contains a relative path.</summary>
    private string KeyOf(JsonElement json) => json.GetRawText() is var text && text.Contains("\".") ? $"{FullPathOf(".")} {text}" : text;

    private string FullPathOf(string path) =>
        System.IO.Path.GetFullPath(path.StartsWith('.') ? $"/{System.IO.Path.GetDirectoryName(Path)}/{path}" : $"/{path}")[1..];

    private static bool Fits(Type offered, Type wanted) =>
        wanted.IsAssignableFrom(offered) || offered.IsAssignableFrom(wanted) || (offered == typeof(GameObject) && wanted.IsAssignableTo(typeof(Component)));

    private sealed class AnyData : DataAsset;
}
