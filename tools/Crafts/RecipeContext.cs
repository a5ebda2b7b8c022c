using Crafts.Shapes;
using Engine.Graphics;
using Engine.Navigation;
using Engine.Physics;
using Engine.Rendering;

namespace Crafts;

/// <summary>What a recipe can reach beside its own parameters.</summary>
public abstract class RecipeContext
{
    // ---- Other files -----------------------------------------------------------------------------------------

    /// <summary>Refers to an asset of another file: a material for a mesh, a template to place. It can be assigned, but not looked into.</summary>
    public abstract T Get<T>(string path) where T : EngineObject;

    /// <summary>The text of another file. When that changes, what the recipe makes is made anew.</summary>
    public abstract string ReadText(string path);

    /// <summary>Reads another file, which holds the values of a record as JSON.</summary>
    public abstract T Read<T>(string path) where T : new();

    /// <summary>Where one can stand on an object of a scene, which is called like "town.scene:Bridge".</summary>
    public abstract NavigationMeshData FindFootholds(string path);

    /// <summary>A layer by its name in "layers.json".</summary>
    public abstract int FindLayer(string name);

    /// <summary>Gives an asset a name of its own beside what the recipe makes, and tells the path by which the game loads it.</summary>
    public abstract string Store(string name, EngineObject asset);

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Creates an object for a template, asleep.</summary>
    public GameObject CreateObject(string name, GameObject? parent = null, Vector3 position = default, float yaw = 0)
    {
        var made = new GameObject(name, new Transform());
        if (parent is not null) made.Transform.JoinAsleep(parent.Transform);
        made.Transform.LocalPosition = position;
        made.Transform.LocalRotation = Mathx.Euler(0, yaw, 0);
        return made;
    }

    /// <summary>Shows a mesh at an object's place.</summary>
    public MeshRenderer AddMesh(GameObject owner, Mesh? mesh, Material? surface, ShadowCasting shadows = ShadowCasting.On)
    {
        var renderer = owner.AddComponent<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.SharedMaterial = surface;
        renderer.ShadowCasting = shadows;
        return renderer;
    }

    /// <summary>Hangs a mesh on bones as they stand now. Its bone numbers count the given bones.</summary>
    public SkinnedMeshRenderer AddSkin(GameObject owner, Mesh mesh, params ReadOnlySpan<GameObject> bones)
    {
        var renderer = owner.AddComponent<SkinnedMeshRenderer>();
        renderer.Bones = [.. bones.ToArray().Select(static bone => bone.Transform)];
        mesh.BindPoses = [.. renderer.Bones.Select(bone => Matrix4x4.Invert(bone!.WorldMatrix, out var toBone) ? owner.Transform.WorldMatrix * toBone : Matrix4x4.Identity)];
        renderer.Mesh = mesh;
        return renderer;
    }

    /// <summary>Lets one bump into a body, which itself is not seen.</summary>
    public void AddCollider(GameObject owner, MeshBuilder body, string name)
    {
        var mesh = body.ToMesh();
        owner.AddComponent<MeshCollider>().Mesh = new CollisionMesh(mesh.Vertices, mesh.Indices) { Name = name };
    }

    // ---- Things of the game's own code -----------------------------------------------------------------------

    /// <summary>Creates a data asset of the game's own code, which recipes know by name only.</summary>
    /// <remarks>Records of that code are given as dictionaries, by the names of their fields, and enumerations by their names.</remarks>
    public T Create<T>(string typeName, params ReadOnlySpan<(string Member, object? Value)> values) where T : EngineObject =>
        (T)Fill((EngineObject)Activator.CreateInstance(FindType(typeName, typeof(T)))!, values);

    /// <summary>Adds a component of the game's own code to an object.</summary>
    public Component AddComponent(GameObject owner, string typeName, params ReadOnlySpan<(string Member, object? Value)> values) =>
        (Component)Fill(owner.AddComponent(FindType(typeName, typeof(Component))), values);

    /// <summary>A type of the game's own code by its name.</summary>
    protected abstract Type FindType(string name, Type kind);

    private static EngineObject Fill(EngineObject made, ReadOnlySpan<(string Member, object? Value)> values)
    {
        foreach (var (name, value) in values)
        {
            var member = TypeModel.Of(made.GetType()).Find(name) ?? throw new RecipeException($"{made.GetType().Name} stores no {name}.");
            member.SetValue(made, Fit(value, member.Type));
        }

        return made;
    }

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
            var member = TypeModel.Of(type).Find(name)!;
            member.SetValue(record, Fit(content, member.Type));
        }

        return record;
    }
}

/// <summary>A recipe that can't be followed, and why.</summary>
public sealed class RecipeException(string message) : Exception(message);
