using System.Runtime.CompilerServices;
using System.Text.Json;
using Engine.Graphics;
using Engine.Physics;

namespace Packer.Packing;

/// <summary>Finds or makes the assets that a source refers to. What can't be had is reported, and the answer is null.</summary>
internal sealed class References(Source source, Workshop shop, BundleDraft bundle)
{
    /// <summary>Makes an asset from a recipe that is written in place.</summary>
    public EngineObject? Make(JsonElement recipe, Type type) =>
        bundle.Make($"{type.Name} {KeyOf(recipe)}", () => shop.Recipes.Make(recipe, type, source));

    /// <summary>Makes triangles to collide with from a mesh: one of another file, or of a recipe in place.</summary>
    public CollisionMesh? MakeCollision(JsonElement json) => bundle.Make($"collision {KeyOf(json)}", () =>
    {
        var mesh = json.ValueKind == JsonValueKind.Object ? Make(json, typeof(Mesh)) as Mesh : ReadMesh(json.GetString()!);
        return mesh is null ? null : new CollisionMesh(mesh);
    });

    /// <summary>The shader of a name, to look into and to refer to.</summary>
    public Shader? FindShader(string name)
    {
        if (name.StartsWith("Engine/", StringComparison.OrdinalIgnoreCase) && Shader.Find(name) is { } builtIn) return builtIn;
        if (!shop.Shaders.TryGetValue(name, out string? file))
        {
            source.Report($"there is no shader {name}{NearestName.Hint(name, shop.Shaders.Keys)}");
            return null;
        }

        if (Sources.ShaderSource.Read(source.OpenQuietly(file)) is not { } shader) return null;
        Remember(shader, new AssetLink(shop.Rules.PlaceOf(file).Target, name, "shader"));
        return shader;
    }

    /// <summary>Something of a type that stands for an asset of another file: it can be assigned, but not looked into.</summary>
    public EngineObject? LinkTo(string path, Type type)
    {
        var (filePath, name) = Split(path);
        if (source.Find(filePath) is not { } file) return null;
        var placement = shop.Rules.PlaceOf(file);
        if (placement.Destination != Destination.Bundle || SourceKinds.Find(file) is not { } maker)
        {
            source.Report($"{file} does not go into a bundle, so nothing can refer to it.");
            return null;
        }

        var kind = maker.Kinds.Select(AssetKinds.Find).FirstOrDefault(kind => kind is not null && Fits(kind.Type, type));
        if (kind is null || (maker is DataSource && DataSource.FindType(source.OpenQuietly(file)) is { } made && !type.IsAssignableFrom(made)))
        {
            source.Report($"{file} is no {type.Name}.");
            return null;
        }

        var standIn = (EngineObject)RuntimeHelpers.GetUninitializedObject(!type.IsAbstract ? type : !kind.Type.IsAbstract ? kind.Type : typeof(AnyData));
        Remember(standIn, new AssetLink(placement.Target, name ?? placement.AssetName, kind.Name));
        return standIn;
    }

    private Mesh? ReadMesh(string path)
    {
        var (filePath, name) = Split(path);
        if (source.Open(filePath) is not { } file) return null;
        if (SourceKinds.Find(file.Path) is IMeshSource kind) return kind.ReadMesh(file, name ?? file.Name);
        source.Report($"{file.Path} has no mesh.");
        return null;
    }

    private void Remember(EngineObject target, AssetLink link) => bundle.Remember(target, new LinkDraft(link, source.Path, source.Place));

    /// <summary>The same text means the same thing in every file, unless a path in it begins at the file.</summary>
    private string KeyOf(JsonElement json) => json.GetRawText() is var text && text.Contains("\".") ? $"{source.FullPathOf(".")} {text}" : text;

    /// <summary>The path of a file, and the name of an asset in it where one is given behind a colon.</summary>
    private static (string File, string? Name) Split(string path) => path.IndexOf(':') is >= 0 and var colon ? (path[..colon], path[(colon + 1)..]) : (path, null);

    private static bool Fits(Type offered, Type wanted) =>
        wanted.IsAssignableFrom(offered) || offered.IsAssignableFrom(wanted) || (offered == typeof(GameObject) && wanted.IsAssignableTo(typeof(Component)));

    private sealed class AnyData : DataAsset;
}
