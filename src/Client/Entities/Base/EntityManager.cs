using Addons.Pooling;
using Engine.Rendering;
using KX.Core;
using KX.Entites;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Creates entities for scripts. The kind of an entity determines its prefab and its class.</summary>
/// <remarks>Entities are children of the object pool and survive a change of scene, so scripts have to destroy each of them.</remarks>
[Exposed]
public class EntityManager : View
{
    private const string MainPlayer = "MainPlayer";

    private Dictionary<string, Type>? componentTypes;

    /// <summary>The camera behind the hero.</summary>
    [Exposed] public Camera? mainCamera { get; set; }

    /// <summary>Reads "EntityConfig.entityTypes", which assigns a class to each kind of entity.</summary>
    [Exposed]
    public void Init()
    {
        if (componentTypes is not null) return;
        componentTypes = [];
        foreach (var (kind, typeName) in Facade.GetManager<LuaManager>().GetLuaTable("EntityConfig.entityTypes")?.Pairs() ?? [])
        {
            if (TypeOf($"{typeName}") is { } type) componentTypes[$"{kind}"] = type;
            else GameLog.LogError($"Entities of the kind {kind} can't be created: there is no entity class {typeName}.");
        }
    }

    /// <summary>Creates the entity that a Lua table describes; null when that fails.</summary>
    /// <param name="entityName">
    /// The kind of entity. The table can refine it: "isMainPlayer" turns "Player" into "MainPlayer", and "creationType" is appended to "Creation"
    /// unless it is 0.
    /// </param>
    [Exposed]
    public Entity? CreateEntity(string entityName, LuaTable? proxy)
    {
        if (string.IsNullOrEmpty(entityName) || proxy is null) return null;
        using var sample = new ProfilerEx.Scope("CreateEntity", entityName);
        return LoadEntityModel(KindOf(entityName, proxy), proxy);
    }

    /// <summary>Creates an entity; null when that fails. Unlike in <see cref="CreateEntity"/>, the Lua table can't refine its kind.</summary>
    /// <param name="entityName">The kind of entity.</param>
    [Exposed] public Entity? CreateLocalEntity(string entityName, LuaTable proxy) => LoadEntityModel(entityName, proxy);

    private static string KindOf(string name, LuaTable proxy) => name switch
    {
        "Player" when proxy.Get("isMainPlayer", false) => MainPlayer,
        "Creation" when proxy.Get("creationType", 0) is not 0 and var type => $"{name}{type}",
        _ => name,
    };

    /// <summary>Returns the entity class of that name; null if there is none. Scripts choose the name, so other classes must not be found.</summary>
    private static Type? TypeOf(string name) => typeof(EntityManager).Assembly.GetType(name) is { IsAbstract: false } type && type.IsAssignableTo(typeof(Entity)) ? type : null;

    private Entity? LoadEntityModel(string kind, LuaTable proxy)
    {
        Init();
        if (!componentTypes!.TryGetValue(kind, out var type))
        {
            GameLog.LogError($"EntityConfig.entityTypes has no class for entities of the kind {kind}.");
            return null;
        }

        if (Copy(kind) is not { } thing) return null;
        var entity = thing.GetComponent(type) as Entity ?? (Entity)thing.AddComponent(type);
        if (kind == MainPlayer) mainCamera = thing.Transform.Find("MainCamera/MainCamera").OrNull()?.GetComponent<Camera>();
        entity.OnCreateEntity(proxy);
        return entity;
    }

    private static GameObject? Copy(string kind)
    {
        string path = $"adapter/actors/{kind}.prefab";
        var pool = Facade.GetManager<SpawnPool>();
        if (!pool.HasPool(path))
        {
            var load = Facade.GetManager<ResourcesManager>().LoadAsset(path);
            if (load.gameObject.OrNull() is not { } template)
            {
                load.Dispose();
                GameLog.LogError($"Load dropItem failed! {kind}");
                return null;
            }

            pool.CreatePool(path, template, load);
        }

        return pool.Copy(path);
    }

    // ---- Empty: a patch can give them a body -----------------------------------------------------------------

    [Exposed]
    public void SpareFuncA()
    {
    }

    [Exposed]
    public void SpareFuncB(string ps, int pi)
    {
    }

    [Exposed]
    public void SpareFuncC(LuaTable luaTable)
    {
    }
}
