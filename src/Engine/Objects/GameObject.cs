namespace Engine.Objects;

/// <summary>A thing in a scene: a name, a place, and the components that make it what it is.</summary>
/// <remarks>An object outside every scene is a template: look-ups and writes work, no hook runs.</remarks>
[Exposed]
public sealed partial class GameObject : EngineObject
{
    public const int LayerCount = 32;

    /// <summary>One hook may lead to another, so each change of activity takes a list of its own. The packer makes objects on all threads.</summary>
    [field: ThreadStatic]
    private static Stack<List<GameObject>> SpareLists => field ??= new();

    /// <summary>The components that are being taken leave of. A hook may destroy another object meanwhile: its components stand behind those of the first.</summary>
    [field: ThreadStatic]
    private static List<Component> Parting => field ??= [];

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

    /// <summary>Creates an object asleep and outside every scene, as templates are.</summary>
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

    /// <summary>0 to 31: decides which cameras draw the object, which lights reach it and what it collides with.</summary>
    [Exposed]
    public int Layer
    {
        get => layer;
        set => layer = value is >= 0 and < LayerCount
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), value, "A layer is a number from 0 to 31.");
    }

    [Exposed] public string Tag { get; set; } = "";

    /// <summary>The object's own wish to be active, whatever its parents say.</summary>
    [Exposed] public bool ActiveSelf { get; private set; } = true;

    [Exposed] public bool ActiveInHierarchy { get; private set; }

    public IReadOnlyList<Component> Components => components;

    /// <summary>Destruction has begun: nothing on this object comes alive any more.</summary>
    internal bool IsLeaving { get; private set; }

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
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is destroyed and takes no {type.Name}.");
        var component = ComponentFactory.Create(type);
        AttachComponent(component);
        if (ActiveInHierarchy) component.SetAwake(true);
        return component;
    }

    /// <summary>The first component of a class or interface, in the order they were added.</summary>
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

    /// <summary>The first on this object or below it, depth first. Inactive branches are passed over unless asked for.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveSelf) return null;
        if (GetComponent<T>() is { } own) return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>Appends all on this object and below it, depth first.</summary>
    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveSelf) return;
        GetComponents(into);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.GetComponentsInChildren(into, includeInactive);
    }

    /// <summary>The nearest on this object or above it.</summary>
    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if ((includeInactive || at.GameObject.ActiveSelf) && at.GameObject.GetComponent<T>() is { } found) return found;
        return null;
    }

    // ---- Look-up ---------------------------------------------------------------------------------------------

    /// <summary>The first active object of a name, or of a path of names ("UICanvas/Camera") from a root on.</summary>
    [Exposed] public static GameObject? Find(string nameOrPath) => Scenes.Find(nameOrPath);

    [Exposed] public static GameObject? FindWithTag(string tag) => Scenes.FindWithTag(tag, null);

    public static void FindAllWithTag(string tag, List<GameObject> into) => Scenes.FindWithTag(tag, into);

    /// <summary>Keeps a root object, with all below it, alive when scenes change.</summary>
    [Exposed] public static void KeepAcrossScenes(GameObject target) => Scenes.Move(target, Scenes.Lasting);

    // ---- The life cycle --------------------------------------------------------------------------------------

    /// <summary>Adds a component without waking it: what builds whole trees wakes them when they are complete.</summary>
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
        component.Farewell();
        component.ReleaseAndMark();
        components.Remove(component);
    }

    /// <summary>Brings activity in line with the flags of the object and its parents.</summary>
    internal void RefreshActivity()
    {
        var changed = TakeList();
        MarkActivity(changed);
        TellActivity(changed);
    }

    /// <summary>Wakes a tree that was built asleep: objects that are active by their flags run their first hooks.</summary>
    internal void Enter(Scene scene)
    {
        var changed = TakeList();
        PutInto(scene, [this], changed);
        TellActivity(changed);
    }

    /// <summary>Puts trees that were built asleep into a scene, where everybody finds them.</summary>
    /// <param name="sleepers">Takes the objects that are to awake now, parents first.</param>
    internal static void PutInto(Scene scene, IReadOnlyList<GameObject> trees, List<GameObject> sleepers)
    {
        foreach (var tree in trees)
        {
            tree.SetScene(scene);
            if (tree.Transform.Parent is null) scene.AddRoot(tree);
        }

        foreach (var tree in trees) tree.MarkActivity(sleepers);
    }

    /// <summary>Lets the components follow the flag that the object has by now.</summary>
    internal void TellComponents()
    {
        for (int i = 0; i < components.Count; i++) components[i].SetAwake(ActiveInHierarchy);
    }

    private static List<GameObject> TakeList() => SpareLists.TryPop(out var spare) ? spare : [];

    /// <summary>Sets the flags of the whole tree before anybody hears of it, so that every hook finds the new state.</summary>
    /// <param name="changed">Takes the objects whose flag is another one, parents first.</param>
    private void MarkActivity(List<GameObject> changed)
    {
        bool active = ActiveSelf && !IsLeaving && Scene is not null
            && (Transform.Parent is null || Transform.Parent.GameObject.ActiveInHierarchy);
        if (active == ActiveInHierarchy) return;
        ActiveInHierarchy = active;
        changed.Add(this);
        for (int i = 0; i < Transform.ChildCount; i++) Transform.GetChild(i).GameObject.MarkActivity(changed);
    }

    /// <summary>Lets the components of all objects on the list follow.</summary>
    private static void TellActivity(List<GameObject> changed)
    {
        // A hook may move or destroy the objects behind it, or turn them round again: each follows the flag it has by then.
        foreach (var thing in changed) thing.TellComponents();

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
        if (IsDestroyed || IsLeaving) return;
        var leaving = TakeList();
        Leave(leaving);
        for (int i = 0; i < leaving.Count; i++)
        {
            leaving[i].TakeLeave(static component => component.Farewell());
            if (i == leaving.Count - 1) LeaveLate(leaving);
        }

        for (int i = 0; i < leaving.Count; i++)
        {
            // All but the first hang on the one above, unless a hook has moved them out of the tree.
            var thing = leaving[i];
            if (i > 0 && thing.Transform.Parent is { GameObject.IsLeaving: true }) continue;
            thing.Transform.SetParentForDestruction();
            thing.Scene?.RemoveRoot(thing);
        }

        for (int i = leaving.Count - 1; i >= 0; i--) leaving[i].Bury();
        leaving.Clear();
        SpareLists.Push(leaving);
    }

    /// <summary>Switches the whole tree off, parents first.</summary>
    /// <param name="leaving">Takes the objects that go: they do, wherever their hooks move them.</param>
    private void Leave(List<GameObject> leaving)
    {
        IsLeaving = true;
        leaving.Add(this);
        TakeLeave(static component => (component as Behaviour)?.DisableForDestruction());
        LeaveBelow(leaving);
        ActiveInHierarchy = false;
    }

    /// <summary>Takes a step of the farewell with each component that is there now, whatever their hooks add or remove.</summary>
    private void TakeLeave(Action<Component> step)
    {
        var parting = Parting;
        int start = parting.Count, count = components.Count;
        parting.AddRange(components);
        for (int i = start; i < start + count; i++) step(parting[i]);
        parting.RemoveRange(start, count);
    }

    private void LeaveBelow(List<GameObject> leaving)
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject is { IsLeaving: false } child) child.Leave(leaving);
    }

    /// <summary>What the hooks have put into the tree, or moved about in it, goes with it.</summary>
    private static void LeaveLate(List<GameObject> leaving)
    {
        int known = leaving.Count;
        for (int i = 0; i < known; i++) leaving[i].LeaveBelow(leaving);
    }

    private void Bury()
    {
        foreach (var component in components) component.ReleaseAndMark();
        MarkDestroyed();
    }
}
