namespace Engine.UI.Layout;

/// <summary>Updates changed layouts once per frame, starting from the outermost group that a change can affect.</summary>
/// <remarks>Widths are settled before heights are asked for, because the height of a text depends on its width.</remarks>
public static class LayoutSystem
{
    /// <summary>Maximum number of layout passes per frame, in case groups keep changing each other.</summary>
    private const int MaxPasses = 8;

    private static readonly List<LayoutGroup> groups = [];
    private static readonly HashSet<RectTransform> marked = [];
    private static readonly List<RectTransform> pass = [];

    /// <summary>Marks an object and the unbroken chain of layout groups above it for an update, after the object's requested size or children have
    /// changed.</summary>
    public static void MarkForRebuild(RectTransform changed)
    {
        var start = IsLaidOut(changed) ? changed : null;
        for (var at = changed.Parent; at is RectTransform parent && HasGroup(parent); at = at.Parent) start = parent;
        if (start is not null) marked.Add(start);
    }

    /// <summary>Immediately updates the layout of an object and, recursively, of its children. Skips children without a layout group or size fitter,
    /// and everything below them.</summary>
    public static void RebuildNow(RectTransform root)
    {
        marked.Remove(root);
        for (int axis = 0; axis < 2; axis++)
        {
            Measure(root, axis);
            Place(root, axis);
        }
    }

    /// <summary>Returns the sizes that an object requests along an axis, combined from its components; never negative.</summary>
    public static LayoutSizes GetSizes(RectTransform rect, int axis)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        var (minPriority, preferredPriority, flexiblePriority) = (int.MinValue, int.MinValue, int.MinValue);
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || components[i] is Behaviour { IsActiveAndEnabled: false }) continue;
            var sizes = element.GetLayoutSizes(axis);
            Combine(element.LayoutPriority, sizes.Min, ref min, ref minPriority);
            Combine(element.LayoutPriority, sizes.Preferred, ref preferred, ref preferredPriority);
            Combine(element.LayoutPriority, sizes.Flexible, ref flexible, ref flexiblePriority);
        }

        return new LayoutSizes(min, MathF.Max(min, preferred), flexible);
    }

    internal static void MarkForRebuild(Component changed)
    {
        if (changed.GameObject && changed.Transform is RectTransform rect) MarkForRebuild(rect);
    }

    internal static void Register(LayoutGroup group) => groups.Add(group);

    internal static void Unregister(LayoutGroup group) => groups.Remove(group);

    /// <summary>Marks a resized rectangle for a layout update. Changes no transform, since it is called while transforms are computed.</summary>
    internal static void OnResized(RectTransform rect)
    {
        if (!rect.HasLayout) return;
        // Rendering computes transforms on several threads.
        lock (marked) marked.Add(rect);
    }

    /// <summary>Updates the layout of all objects that are marked for it. Called once per frame, and by code that needs the sizes at once.</summary>
    public static void Run()
    {
        for (int i = 0; i < MaxPasses; i++)
        {
            foreach (var group in groups) _ = group.RectTransform.Rect;
            if (marked.Count == 0) return;

            pass.AddRange(marked);
            marked.Clear();
            foreach (var root in pass)
                if (root && root.GameObject.ActiveInHierarchy) ErrorIsolation.Run(root, RebuildNow);
            pass.Clear();
        }
    }

    private static void Measure(RectTransform rect, int axis)
    {
        for (int i = 0; i < rect.ChildCount; i++)
            if (rect.GetChild(i) is RectTransform { HasLayout: true, GameObject.ActiveInHierarchy: true } child) Measure(child, axis);

        if (rect.GetComponent<LayoutGroup>() is not { IsActiveAndEnabled: true } group) return;
        if (axis == 0) group.CalculateHorizontalInput();
        else group.CalculateVerticalInput();
    }

    private static void Place(RectTransform rect, int axis)
    {
        if (rect.GetComponent<SizeFitter>() is { IsActiveAndEnabled: true } fitter) fitter.Fit(axis);
        if (rect.GetComponent<LayoutGroup>() is { IsActiveAndEnabled: true } group)
        {
            if (axis == 0) group.SetHorizontal();
            else group.SetVertical();
        }

        for (int i = 0; i < rect.ChildCount; i++)
            if (rect.GetChild(i) is RectTransform { HasLayout: true, GameObject.ActiveInHierarchy: true } child) Place(child, axis);
    }

    private static bool IsLaidOut(RectTransform rect) => rect.HasLayout;

    private static bool HasGroup(RectTransform rect) => rect.HasLayout && rect.GetComponent<LayoutGroup>() is { IsActiveAndEnabled: true };

    private static void Combine(int priority, float value, ref float heard, ref int heardPriority)
    {
        if (value < 0 || priority < heardPriority) return;
        heard = priority > heardPriority ? value : MathF.Max(heard, value);
        heardPriority = priority;
    }
}
