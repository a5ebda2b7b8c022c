using Crafts.Shapes;
using Engine.Graphics;
using Engine.Navigation;
using Engine.Physics;
using Engine.Rendering;

namespace Crafts;

/// <summary>
/// The services that a recipe can use: other files and assets, and the game's own types.
/// If one of these doesn't exist, the recipe ends with an error.
/// </summary>
public abstract class RecipeContext
{
    // ---- Other files -----------------------------------------------------------------------------------------

    /// <summary>
    /// Returns a reference to an asset of another file, such as a material or a
    /// template. It can be assigned, but its content isn't available.
    /// </summary>
    public abstract T Get<T>(string path) where T : EngineObject;

    /// <summary>Returns the text of another file. When that file changes, the recipe runs again.</summary>
    public abstract string ReadText(string path);

    /// <summary>Reads a record from another JSON file. When that file changes, the recipe runs again.</summary>
    public abstract T Read<T>(string path) where T : new();

    /// <summary>
    /// Bakes a navigation mesh from a single root object of a scene, such as
    /// "town.scene:Bridge". The mesh reaches the edges of the surfaces.
    /// </summary>
    public abstract NavigationMeshData BakeNavigationMesh(string path);

    /// <summary>Returns the number of a layer in "layers.json".</summary>
    public abstract int FindLayer(string name);

    /// <summary>Stores an additional asset under a name of its own, and returns the path by which the game can load it.</summary>
    public abstract string Store(string name, EngineObject asset);

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Creates an object of a template, placed relative to its parent.</summary>
    /// <param name="yaw">The rotation about the y axis, in degrees.</param>
    public GameObject CreateObject(string name, GameObject? parent = null, Vector3 position = default, float yaw = 0)
    {
        var made = new GameObject(name, new Transform());
        if (parent is not null) made.Transform.AttachInactive(parent.Transform);
        made.Transform.LocalPosition = position;
        made.Transform.LocalRotation = Mathx.Euler(0, yaw, 0);
        return made;
    }

    /// <summary>Adds a renderer with a mesh to an object.</summary>
    public MeshRenderer AddMesh(GameObject owner, Mesh? mesh, Material? surface, ShadowCasting shadows = ShadowCasting.On)
    {
        var renderer = owner.AddComponent<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.SharedMaterial = surface;
        renderer.ShadowCasting = shadows;
        return renderer;
    }

    /// <summary>
    /// Adds a renderer for a skinned mesh. The bone indices of the mesh refer to <paramref name="bones"/>, whose current pose becomes the bind
    /// pose.
    /// </summary>
    public SkinnedMeshRenderer AddSkin(GameObject owner, Mesh mesh, params ReadOnlySpan<GameObject> bones)
    {
        var renderer = owner.AddComponent<SkinnedMeshRenderer>();
        renderer.Bones = [.. bones.ToArray().Select(static bone => bone.Transform)];
        mesh.BindPoses = [.. renderer.Bones.Select(bone => Matrix4x4.Invert(bone!.WorldMatrix, out var toBone) ? owner.Transform.WorldMatrix * toBone : Matrix4x4.Identity)];
        renderer.Mesh = mesh;
        return renderer;
    }

    /// <summary>Adds a mesh collider with the shape that a builder contains. The name is that of the collision mesh.</summary>
    public void AddCollider(GameObject owner, MeshBuilder body, string name)
    {
        var mesh = body.ToMesh();
        owner.AddComponent<MeshCollider>().Mesh = new CollisionMesh(mesh.Vertices, mesh.Indices) { Name = name };
    }

    // ---- Types of the game's own code ------------------------------------------------------------------------

    /// <summary>Creates a data asset of a type in the game's own code. Recipes can refer to such types only by name.</summary>
    /// <remarks>Pass a record of that code as a dictionary of its fields by name, and an enumeration value by its name.</remarks>
    public T Create<T>(string typeName, params ReadOnlySpan<(string Member, object? Value)> values) where T : EngineObject =>
        (T)Fill((EngineObject)Activator.CreateInstance(FindType(typeName, typeof(T)))!, values);

    /// <summary>Adds a component whose type is in the game's own code.</summary>
    public Component AddComponent(GameObject owner, string typeName, params ReadOnlySpan<(string Member, object? Value)> values) =>
        (Component)Fill(owner.AddComponent(FindType(typeName, typeof(Component))), values);

    /// <summary>Returns a type of the game's own code by its name. It must derive from the given kind.</summary>
    protected abstract Type FindType(string name, Type kind);

    private static EngineObject Fill(EngineObject made, ReadOnlySpan<(string Member, object? Value)> values)
    {
        foreach (var (name, value) in values)
        {
            var member = FindMember(made.GetType(), name);
            member.SetValue(made, Fit(value, member.Type));
        }

        return made;
    }

    private static StoredMember FindMember(Type type, string name) =>
        TypeModel.Of(type).Find(name) ?? throw new RecipeException($"{type.Name} stores no {name}.");

    private static object? Fit(object? value, Type type)
    {
        if (value is IReadOnlyList<Dictionary<string, object?>> records)
        {
            var element = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            var list = Array.CreateInstance(element, records.Count);
            for (int i = 0; i < records.Count; i++) list.SetValue(Fit(records[i], element), i);
            return type.IsArray ? list : Activator.CreateInstance(type, list);
        }

        if (type.IsArray && value is EngineObject?[] assets)
        {
            var list = Array.CreateInstance(type.GetElementType()!, assets.Length);
            assets.CopyTo(list, 0);
            return list;
        }

        if (type.IsEnum && value is string choice) return Enum.Parse(type, choice);
        if (value is not Dictionary<string, object?> fields) return value;
        object record = Activator.CreateInstance(type)!;
        foreach (var (name, content) in fields)
        {
            var member = FindMember(type, name);
            member.SetValue(record, Fit(content, member.Type));
        }

        return record;
    }
}

/// <summary>An error that stops a recipe, with a message for its user.</summary>
public sealed class RecipeException(string message) : Exception(message);
