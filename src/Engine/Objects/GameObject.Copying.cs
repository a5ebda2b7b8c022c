namespace Engine.Objects;

public sealed partial class GameObject
{
    /// <summary>Copies a template or an existing object with all its children, under a parent or into the active scene.</summary>
    /// <remarks>
    /// The copy has the original's name and current stored values. References between parts of the original lead to the same parts of
    /// the copy. It is complete and positioned before its first hook runs.
    /// </remarks>
    /// <param name="keepWorldPlacement">Whether the copy takes the original's world placement instead of its local one. Without a parent it
    /// always does.</param>
    public static GameObject Instantiate(GameObject original, Transform? parent = null, bool keepWorldPlacement = false)
    {
        var copy = CopyOf(original);
        copy.Join(parent, original.Transform, keepWorldPlacement);
        return copy;
    }

    /// <summary>Copies an object like <see cref="Instantiate(GameObject, Transform?, bool)"/>, but leaves the copy inactive. Its components
    /// run no lifecycle hook until it is activated.</summary>
    public static GameObject InstantiateAsleep(GameObject original, Transform? parent = null)
    {
        var copy = CopyOf(original);
        copy.ActiveSelf = false;
        copy.Join(parent, original.Transform, keepWorldPlacement: false);
        return copy;
    }

    /// <summary>Copies a template or an existing object to a world position and rotation.</summary>
    public static GameObject Instantiate(GameObject original, Vector3 position, Quaternion rotation, Transform? parent = null)
    {
        var copy = CopyOf(original);
        if (parent is not null) copy.Transform.AttachInactive(parent);
        copy.Transform.SetPositionAndRotation(position, rotation);
        copy.WakeBelow(parent);
        return copy;
    }

    /// <summary>Copies the object that a component belongs to, and returns the copy of that component.</summary>
    public static T Instantiate<T>(T original, Transform? parent = null, bool keepWorldPlacement = false) where T : Component
    {
        int index = original.GameObject.components.IndexOf(original);
        return (T)Instantiate(original.GameObject, parent, keepWorldPlacement).components[index];
    }

    /// <summary>Returns a copy of the object outside every scene, without children and with default values in its components.</summary>
    internal GameObject CopyWithoutValues()
    {
        var copy = new GameObject(Name, (Transform)ComponentFactory.Create(Transform.GetType()))
        {
            layer = layer,
            Tag = Tag,
            ActiveSelf = ActiveSelf,
        };
        for (int i = 1; i < components.Count; i++) copy.AttachComponent(ComponentFactory.Create(components[i].GetType()));
        return copy;
    }

    private static GameObject CopyOf(GameObject original) => original
        ? TreeCopier.Copy(original)
        : throw new ArgumentException("There is nothing to copy: the original is missing or destroyed.", nameof(original));

    private void Join(Transform? parent, Transform original, bool keepWorldPlacement)
    {
        if (parent is not null) Transform.AttachInactive(parent);
        if (keepWorldPlacement || (parent is null && original.Parent is not null)) Transform.PlaceLike(original);
        WakeBelow(parent);
    }

    private void WakeBelow(Transform? parent)
    {
        Transform.NotifyHierarchy();
        if (parent is null) Enter(Scenes.Active);
        else if (parent.GameObject.Scene is { } scene) Enter(scene);
    }
}
