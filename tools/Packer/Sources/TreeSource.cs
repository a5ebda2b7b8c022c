using System.Runtime.CompilerServices;
using System.Text.Json;

namespace Packer.Sources;

/// <summary>Reads the game objects of prefabs and scenes, with their components and children.</summary>
internal sealed class TreeSource(Source source)
{
    private static readonly string[] objectFields =
        ["name", "template", "active", "layer", "tag", "position", "rotation", "scale", "components", "children"];

    private readonly List<StoredObject> roots = [];
    private readonly List<Unread> unread = [];
    private readonly HashSet<StoredObject> standing = new(ReferenceEqualityComparer.Instance);

    /// <summary>The objects whose position is given as [x, z], without a height, so that they are placed on the ground.</summary>
    public IReadOnlySet<StoredObject> Standing => standing;

    /// <summary>Reads a template: one game object with its components and children.</summary>
    public StoredObject ReadTemplate(JsonElement json)
    {
        string ownName = Path.GetFileName(source.Name);
        ReadRoots([json], ownName);
        if (standing.Count > 0) source.Report("a position has three numbers here: only scenes with a \"land\" have ground to place objects on.");
        // A template that extends another one is still named after its own file.
        return roots[0] with { Name = NameOf(json) ?? ownName };
    }

    /// <summary>Reads several game objects with their children. They may refer to each other.</summary>
    /// <param name="defaultName">The name of objects that have neither a name nor a template.</param>
    public IReadOnlyList<StoredObject> ReadRoots(IEnumerable<JsonElement> objects, string defaultName = "")
    {
        foreach (var json in objects)
        {
            if (json.ValueKind == JsonValueKind.Object) roots.Add(ReadObject(json, defaultName, ""));
            else source.Report($"{json.GetRawText()} is no GameObject.");
        }

        // References may point to later objects, so all objects are created before the first value is read.
        foreach (var item in unread) ReadValues(item);
        return roots;
    }

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Creates or modifies an object with its components and children. The values of the components are read later.</summary>
    /// <param name="parent">The path of its parent, with a slash at the end; empty for a root.</param>
    /// <param name="known">The object of a nested template that the JSON modifies; null for a new object.</param>
    private StoredObject ReadObject(JsonElement json, string defaultName, string parent, StoredObject? known = null)
    {
        string? name = NameOf(json);
        string path = parent + (name ?? defaultName);
        source.Enter(path);
        var item = known ?? (json.TryGetProperty("template", out var template) ? ReadNested(template) : null) ?? CreateObject(name ?? defaultName);
        if (name is not null && known is null) item = item with { Name = name };
        // Components first: one of them may be another type of transform, which then gets the position.
        foreach (var field in json.EnumerateObject().OrderBy(static field => field.Name != "components")) ReadField(field, item, path);
        source.Leave();
        return item;
    }

    private void ReadField(JsonProperty field, StoredObject item, string path)
    {
        source.Enter(field.Name);
        try
        {
            switch (field.Name)
            {
                case "name" or "template":
                    break;
                case "active":
                    item.IsActive = field.Value.GetBoolean();
                    break;
                case "layer":
                    item.Layer = source.ReadLayer(field.Value);
                    break;
                case "tag":
                    item.Tag = field.Value.GetString()!;
                    break;
                case "position" when field.Value.ValueKind == JsonValueKind.Array && field.Value.GetArrayLength() == 2:
                    SetPosition(item, new Vector3(MathsValues.ReadNumber(field.Value[0]), 0, MathsValues.ReadNumber(field.Value[1])));
                    standing.Add(item);
                    break;
                case "position":
                    ReadPlacement(field.Value, item, nameof(Transform.LocalPosition));
                    break;
                case "rotation":
                    ReadPlacement(field.Value, item, nameof(Transform.LocalRotation));
                    break;
                case "scale":
                    ReadPlacement(field.Value, item, nameof(Transform.LocalScale));
                    break;
                case "components":
                    foreach (var component in field.Value.EnumerateObject()) AddComponent(component, item, path);
                    break;
                case "children":
                    ReadChildren(field.Value, item, path);
                    break;
                default:
                    source.Report($"an object has no such field{NearestName.Hint(field.Name, objectFields)}");
                    break;
            }
        }
        catch (Exception exception) when (exception is FormatException or InvalidOperationException)
        {
            source.Report(exception is WrongValueException ? exception.Message : $"{field.Value.GetRawText()} does not belong here.");
        }

        source.Leave();
    }

    /// <summary>Reads the children of an object. Those with the name of a child from the nested template modify it; all others are new.</summary>
    private void ReadChildren(JsonElement json, StoredObject item, string path)
    {
        var brought = item.Children.ToList();
        foreach (var child in json.EnumerateArray())
        {
            var known = brought.Find(part => part.Name == NameOf(child));
            var read = ReadObject(child, "GameObject", path + "/", known);
            if (known is null) item.Children.Add(read);
        }
    }

    private static string? NameOf(JsonElement json) => json.TryGetProperty("name", out var name) ? name.ToString() : null;

    private void ReadPlacement(JsonElement json, StoredObject item, string memberName)
    {
        var transform = item.Components[0];
        var member = TypeModel.Of(transform.Type).Find(memberName)!;
        if (new SourceValues(source).TryRead(json, member.Type, out object? value)) transform.Values[member] = value;
    }

    private static void SetPosition(StoredObject item, Vector3 position) =>
        item.Components[0].Values[TypeModel.Of(item.Components[0].Type).Find(nameof(Transform.LocalPosition))!] = position;

    /// <summary>Reads a nested template, from a file or a recipe. Null when that fails, which is reported.</summary>
    private StoredObject? ReadNested(JsonElement json)
    {
        if (json.ValueKind == JsonValueKind.Object)
            return source.Make(json, typeof(GameObject)) is GameObject made ? StoredObject.Of(TreeCopier.Copy(made)) : null;
        if (source.Open(json.ToString()) is not { } other) return null;
        if (SourceKinds.Find(other.Path) is ITreeSource kind) return kind.ReadTree(other);
        source.Report($"{other.Path} contains no game objects.");
        return null;
    }

    private static StoredObject CreateObject(string name)
    {
        var item = new StoredObject(StandInFor<GameObject>(), name);
        item.Components.Add(new StoredComponent(StandInFor<Transform>(), typeof(Transform)));
        return item;
    }

    // ---- Components ------------------------------------------------------------------------------------------

    /// <summary>
    /// Adds a component, or modifies the one of the nested template. Its values are read later. "MeshRenderer#2" is the second MeshRenderer.
    /// </summary>
    private void AddComponent(JsonProperty json, StoredObject item, string path)
    {
        int hash = json.Name.IndexOf('#');
        int number = hash < 0 ? 1 : int.Parse(json.Name.AsSpan(hash + 1), System.Globalization.CultureInfo.InvariantCulture);
        if (source.FindType(hash < 0 ? json.Name : json.Name[..hash], typeof(Component)) is not { } type) return;

        var component = item.Components.Where(component => component.Type == type).ElementAtOrDefault(number - 1);
        if (component is null)
        {
            component = new StoredComponent((Component)RuntimeHelpers.GetUninitializedObject(type), type);
            if (type.IsSubclassOf(typeof(Transform))) item.Components[0] = component;
            else item.Components.Add(component);
        }

        unread.Add(new Unread(json, component, item, path));
    }

    private void ReadValues(Unread item)
    {
        source.Enter(item.Path);
        source.Enter(item.Json.Name);
        var values = new SourceValues(source, (path, type) => FindPart(item.Object, path, type));
        foreach (var (member, value) in values.ReadMembers(item.Json.Value, item.Component.Type)) item.Component.Values[member] = value;
        source.Leave();
        source.Leave();
    }

    /// <summary>
    /// Finds a referenced object or component by the path of its object: first below the referring
    /// object, then from the roots, then anywhere. "." is the referring object itself.
    /// </summary>
    private EngineObject? FindPart(StoredObject from, string path, Type type)
    {
        var found = path == "." ? from : Follow(from.Children, path) ?? Follow(roots, path) ?? FindDeep(from.Children, path) ?? FindDeep(roots, path);
        return type == typeof(GameObject) ? found?.Identity : found?.Components.Find(component => component.Type.IsAssignableTo(type))?.Identity;
    }

    private static StoredObject? FindDeep(IEnumerable<StoredObject> objects, string path)
    {
        foreach (var item in objects)
            if ((Follow(item.Children, path) ?? FindDeep(item.Children, path)) is { } found) return found;
        return null;
    }

    private static StoredObject? Follow(IEnumerable<StoredObject> objects, string path)
    {
        StoredObject? found = null;
        foreach (string name in path.Split('/'))
        {
            found = objects.FirstOrDefault(item => item.Name == name);
            if (found is null) return null;
            objects = found.Children;
        }

        return found;
    }

    /// <summary>Creates an uninitialized object as a target for references, without running its constructor.</summary>
    private static T StandInFor<T>() => (T)RuntimeHelpers.GetUninitializedObject(typeof(T));

    private sealed record Unread(JsonProperty Json, StoredComponent Component, StoredObject Object, string Path);
}
