namespace Engine.Objects;

/// <summary>An object of a scene: a name, a transform, and the components that define its behaviour.</summary>
/// <remarks>An object outside every scene is a template: its components can be read and changed, but no lifecycle hook runs.</remarks>
[Exposed]
public sealed partial class GameObject : EngineObject
{
    public const int LayerCount = 32;

    /// <summary>
    /// A pool of temporary lists of objects that are activated, deactivated or destroyed. A hook may start another such change, which
    /// needs its own list. There is one pool per thread, since the packer creates objects on several.
    /// </summary>
    [field: ThreadStatic]
    private static Stack<List<GameObject>> SpareLists => field ??= new();

    /// <summary>
    /// The stack of components that are being destroyed. A hook may destroy another object meanwhile: its components are pushed on top.
    /// </summary>
    [field: ThreadStatic]
    private static List<Component> ComponentsBeingDestroyed => field ??= [];

    private readonly List<Component> components = [];
    private int layer;

    /// <summary>Creates an object in the active scene.</summary>
    [Exposed]
    public GameObject(string name = "GameObject", params ReadOnlySpan<Type> componentTypes) : this(name, Scenes.Active)
    {
        foreach (var type in componentTypes) AddComponent(type);
    }

    internal GameObject(string name, Scene? scene) : this(name, new Transform())
    {
        Scene = scene;
        ActiveInHierarchy = scene is not null;
        scene?.AddRoot(this);
    }

    /// <summary>Creates an inactive object outside every scene, like a template.</summary>
    internal GameObject(string name, Transform transform)
    {
        Name = name;
        Transform = transform;
        Transform.Attach(this);
        components.Add(Transform);
    }

    [Exposed] public Transform Transform { get; private set; }

    /// <summary>The scene that holds the object; null for a template.</summary>
    public Scene? Scene { get; private set; }

    /// <summary>The layer, 0 to 31. It decides which cameras draw the object, in which lights it casts shadows and what it collides with.</summary>
    [Exposed]
    public int Layer
    {
        get => layer;
        set => layer = value is >= 0 and < LayerCount
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), value, "A layer is a number from 0 to 31.");
    }

    [Exposed] public string Tag { get; set; } = "";

    /// <summary>The active state that was set on the object itself, regardless of its parents.</summary>
    [Exposed] public bool ActiveSelf { get; private set; } = true;

    [Exposed] public bool ActiveInHierarchy { get; private set; }

    public IReadOnlyList<Component> Components => components;

    /// <summary>Whether the object's destruction has begun. From then on, none of its components can become active.</summary>
    internal bool IsBeingDestroyed { get; private set; }

    [Exposed]
    public void SetActive(bool active)
    {
        if (ActiveSelf == active) return;
        ActiveSelf = active;
        RefreshActivity();
    }

    // ---- Components ------------------------------------------------------------------------------------------

    public T AddComponent<T>() where T : Component => (T)AddComponent(typeof(T));

    [Exposed]
    public Component AddComponent(Type type)
    {
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is destroyed: no {type.Name} can be added.");
        var component = ComponentFactory.Create(type);
        AttachComponent(component);
        if (ActiveInHierarchy) component.SetAwake(true);
        return component;
    }

    /// <summary>Returns the first component of a class or interface, in the order in which they were added, or null.</summary>
    public T? GetComponent<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    [Exposed]
    public Component? GetComponent(Type type)
    {
        foreach (var component in components)
            if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    public void GetComponents<T>(List<T> into) where T : class
    {
        foreach (var component in components)
            if (component is T found) into.Add(found);
    }

    public T GetOrAddComponent<T>() where T : Component => GetComponent<T>() is { } found ? found : AddComponent<T>();

    /// <summary>Returns the first component of a class or interface on this object or its descendants, depth first, or null. Skips inactive
    /// branches by default.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveSelf) return null;
        if (GetComponent<T>() is { } own) return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>Appends all components of a class or interface on this object and its descendants, depth first. Skips inactive branches by
    /// default.</summary>
    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveSelf) return;
        GetComponents(into);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.GetComponentsInChildren(into, includeInactive);
    }

    /// <summary>Returns the nearest component of a class or interface on this object or its ancestors, or null. By default ignores objects
    /// whose <see cref="ActiveSelf"/> is false.</summary>
    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if ((includeInactive || at.GameObject.ActiveSelf) && at.GameObject.GetComponent<T>() is { } found) return found;
        return null;
    }

    // ---- Look-up ---------------------------------------------------------------------------------------------

    /// <summary>Returns the first active object with a name, or null. Also accepts a path of names that begins at any object, as in
    /// "UICanvas/Camera".</summary>
    [Exposed] public static GameObject? Find(string nameOrPath) => Scenes.Find(nameOrPath);

    [Exposed] public static GameObject? FindWithTag(string tag) => Scenes.FindWithTag(tag, null);

    public static void FindAllWithTag(string tag, List<GameObject> into) => Scenes.FindWithTag(tag, into);

    /// <summary>Keeps a root object and its descendants alive when scenes change. Throws if the object has a parent.</summary>
    [Exposed] public static void KeepAcrossScenes(GameObject target) => Scenes.Move(target, Scenes.Lasting);

    // ---- Life cycle ------------------------------------------------------------------------------------------

    /// <summary>Adds a component without activating it, for trees that are activated once they are complete. A transform replaces the
    /// object's present one.</summary>
    internal void AttachComponent(Component component)
    {
        if (component is Transform replacement)
        {
            replacement.TakePlaceOf(Transform);
            components[0] = replacement;
            Transform.MarkDestroyed();
            Transform = replacement;
        }
        else
        {
            components.Add(component);
        }

        component.Attach(this);
    }

    internal void RemoveComponent(Component component)
    {
        if (component is Transform) throw new InvalidOperationException($"{Name} can't lose its transform; destroy the object.");
        (component as Behaviour)?.DisableForDestruction();

        // The component's OnDestroy may have destroyed the whole object, and with it the component.
        if (!component.BeginRelease() || component.IsDestroyed) return;
        component.ReleaseAndMark();
        components.Remove(component);
    }

    /// <summary>Updates <see cref="ActiveInHierarchy"/> of the object and its descendants, and notifies the components where it changed.</summary>
    internal void RefreshActivity()
    {
        var changed = RentList();
        MarkActivity(changed);
        NotifyActivity(changed);
    }

    /// <summary>Moves an object with its descendants into a scene, and updates which of them are active.</summary>
    internal void Enter(Scene scene)
    {
        var changed = RentList();
        PutInto(scene, [this], changed);
        NotifyActivity(changed);
    }

    /// <summary>Moves trees of objects into a scene, without running hooks yet.</summary>
    /// <param name="toActivate">Receives the objects whose components the caller has to activate, parents first.</param>
    internal static void PutInto(Scene scene, IReadOnlyList<GameObject> trees, List<GameObject> toActivate)
    {
        foreach (var tree in trees)
        {
            tree.SetScene(scene);
            if (tree.Transform.Parent is null) scene.AddRoot(tree);
        }

        foreach (var tree in trees) tree.MarkActivity(toActivate);
    }

    /// <summary>Activates or deactivates the components to match the object's current state.</summary>
    internal void NotifyComponents()
    {
        for (int i = 0; i < components.Count; i++) components[i].SetAwake(ActiveInHierarchy);
    }

    private static List<GameObject> RentList() => SpareLists.TryPop(out var spare) ? spare : [];

    /// <summary>Updates the active state of the whole tree. Components are notified later, so that every hook sees the new state.</summary>
    /// <param name="changed">Receives the objects whose state changed, parents first.</param>
    private void MarkActivity(List<GameObject> changed)
    {
        bool active = ActiveSelf && !IsBeingDestroyed && Scene is not null
            && (Transform.Parent is null || Transform.Parent.GameObject.ActiveInHierarchy);
        if (active == ActiveInHierarchy) return;
        ActiveInHierarchy = active;
        changed.Add(this);
        for (int i = 0; i < Transform.ChildCount; i++) Transform.GetChild(i).GameObject.MarkActivity(changed);
    }

    /// <summary>Activates or deactivates the components of all listed objects to match their new state, and keeps the list for reuse.</summary>
    private static void NotifyActivity(List<GameObject> changed)
    {
        // A hook may move, destroy or toggle objects further back in the list, so each is given the state that it has by then.
        foreach (var thing in changed) thing.NotifyComponents();

        changed.Clear();
        SpareLists.Push(changed);
    }

    internal void SetScene(Scene? scene)
    {
        Scene = scene;
        for (int i = 0; i < Transform.ChildCount; i++) Transform.GetChild(i).GameObject.SetScene(scene);
    }

    internal override void DestroyCore()
    {
        if (IsDestroyed || IsBeingDestroyed) return;
        var toDestroy = RentList();
        BeginDestruction(toDestroy);
        for (int i = 0; i < toDestroy.Count; i++)
        {
            toDestroy[i].RunDestructionStep(static component => component.BeginRelease());
            if (i == toDestroy.Count - 1) IncludeLateObjects(toDestroy);
        }

        for (int i = 0; i < toDestroy.Count; i++)
        {
            // All but the first are still attached to their parent, unless a hook has moved them out of the tree.
            var thing = toDestroy[i];
            if (i > 0 && thing.Transform.Parent is { GameObject.IsBeingDestroyed: true }) continue;
            thing.Transform.SetParentForDestruction();
            thing.Scene?.RemoveRoot(thing);
        }

        for (int i = toDestroy.Count - 1; i >= 0; i--) toDestroy[i].FinishDestruction();
        toDestroy.Clear();
        SpareLists.Push(toDestroy);
    }

    /// <summary>Marks the whole tree as being destroyed and disables its components, parents first.</summary>
    /// <param name="toDestroy">Receives the objects to destroy. Hooks can't save them by moving them elsewhere.</param>
    private void BeginDestruction(List<GameObject> toDestroy)
    {
        IsBeingDestroyed = true;
        toDestroy.Add(this);
        RunDestructionStep(static component => (component as Behaviour)?.DisableForDestruction());
        BeginDestructionBelow(toDestroy);
        ActiveInHierarchy = false;
    }

    /// <summary>Runs one step of the destruction on all components present now, even if their hooks add or remove some.</summary>
    private void RunDestructionStep(Action<Component> step)
    {
        var parting = ComponentsBeingDestroyed;
        int start = parting.Count, count = components.Count;
        parting.AddRange(components);
        for (int i = start; i < start + count; i++) step(parting[i]);
        parting.RemoveRange(start, count);
    }

    private void BeginDestructionBelow(List<GameObject> toDestroy)
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject is { IsBeingDestroyed: false } child) child.BeginDestruction(toDestroy);
    }

    /// <summary>Extends the list by objects that hooks have meanwhile added to the tree that is being destroyed, or moved within it.</summary>
    private static void IncludeLateObjects(List<GameObject> toDestroy)
    {
        int known = toDestroy.Count;
        for (int i = 0; i < known; i++) toDestroy[i].BeginDestructionBelow(toDestroy);
    }

    private void FinishDestruction()
    {
        foreach (var component in components) component.ReleaseAndMark();
        MarkDestroyed();
    }
}
