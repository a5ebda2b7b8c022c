/*
 * Serves a recipe through the one source that uses it, so links, lookups and stored assets all go
 * by way of that source. ReadText, Read and BakeNavigationMesh reach other files through Open.
 * Where a lookup yields null, the recipe gets a RecipeException that names what it needs.
 */
using Engine.Navigation;
using Packer.Sources;

namespace Packer.Packing;

/// <summary>Gives a recipe access to other files and assets, on behalf of the file that uses the recipe.</summary>
internal sealed class SourceContext(Source source) : RecipeContext
{
    public override T Get<T>(string path) => (T?)source.LinkTo(path, typeof(T)) ?? throw new RecipeException($"it needs {path}.");

    public override string ReadText(string path) => Open(path).ReadText();

    public override T Read<T>(string path)
    {
        var file = Open(path);
        var record = new T();
        // Members that ReadMembers does not return keep the values that new T() gave them.
        foreach (var (member, value) in new SourceValues(file).ReadMembers(file.ReadJson(), typeof(T))) member.SetValue(record, value);
        return record;
    }

    public override NavigationMeshData BakeNavigationMesh(string path)
    {
        // The path needs a colon: yard.scene:Floor opens yard.scene and reads Floor from it.
        int colon = path.IndexOf(':');
        var built = SceneSource.ReadObject(Open(path[..colon]), path[(colon + 1)..]) ?? throw new RecipeException($"it needs {path}.");
        return NavigationBaker.Bake(built, new NavigationSettings { AgentRadius = 0, SmallestArea = 0 });
    }

    public override int FindLayer(string name) => source.FindLayer(name);

    public override string Store(string name, EngineObject asset)
    {
        source.Add(name, asset);
        return $"{source.Path}:{name}";
    }

    protected override Type FindType(string name, Type kind) => source.FindType(name, kind) ?? throw new RecipeException($"it needs the type {name}.");

    private Source Open(string path) => source.Open(path) ?? throw new RecipeException($"it needs {path}.");
}
