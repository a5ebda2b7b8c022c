using Engine.Navigation;
using Engine.Physics;

namespace Packer.Sources;

/// <summary>Bakes the navigation meshes of scenes from their colliders, for surfaces without stored data.</summary>
internal static class NavigationBaker
{
    /// <summary>Bakes the navigation mesh of each surface that has none, and stores it in the surface.</summary>
    /// <param name="others">Root objects of other scenes, whose colliders the meshes include too.</param>
    /// <returns>The new meshes.</returns>
    public static IReadOnlyList<NavigationMeshData> Bake(IReadOnlyList<StoredObject> roots, IReadOnlyList<StoredObject> others)
    {
        var member = TypeModel.Of(typeof(NavigationSurface)).Find(nameof(NavigationSurface.Data))!;
        var surfaces = roots.SelectMany(Flatten).SelectMany(static item => item.Components)
            .Where(component => component.Type == typeof(NavigationSurface) && !component.Values.ContainsKey(member)).ToList();
        if (surfaces.Count == 0) return [];

        var baked = new List<NavigationMeshData>();
        var built = roots.Concat(others).Select(Build).ToList();
        foreach (var surface in surfaces)
        {
            var baking = new NavigationSurface();
            foreach (var (setting, value) in surface.Values) setting.SetValue(baking, value);
            var builder = new NavigationMeshBuilder(baking.Settings);
            foreach (var root in built) builder.Add(root, baking.Layers);
            var data = builder.Build();
            data.Name = "Navigation";
            surface.Values[member] = data;
            baked.Add(data);
        }

        return baked;
    }

    /// <summary>Bakes the navigation mesh of a single object.</summary>
    public static NavigationMeshData Bake(StoredObject item, NavigationSettings settings)
    {
        var builder = new NavigationMeshBuilder(settings);
        builder.Add(Build(item), LayerMask.All);
        return builder.Build();
    }

    /// <summary>Creates a game object and its children, only with what matters to physics: transforms, colliders and rigid bodies.</summary>
    private static GameObject Build(StoredObject item)
    {
        var made = new GameObject(item.Name, new Transform()) { Layer = item.Layer };
        if (!item.IsActive) made.SetActive(false);
        foreach (var component in item.Components)
        {
            Component? real = component.Type.IsSubclassOf(typeof(Transform)) || component.Type == typeof(Transform) ? made.Transform
                : component.Type.IsSubclassOf(typeof(Collider)) || component.Type == typeof(RigidBody) ? made.AddComponent(component.Type)
                : null;
            if (real is null) continue;
            foreach (var (member, value) in component.Values)
                if (TypeModel.Of(real.GetType()).Find(member.Name) is { } own) own.SetValue(real, value);
        }

        foreach (var child in item.Children) Build(child).Transform.AttachInactive(made.Transform);
        return made;
    }

    private static IEnumerable<StoredObject> Flatten(StoredObject item) => item.Children.SelectMany(Flatten).Prepend(item);
}
