/*
 * Flattens the expanded part of the scene trees into a list of rows on each OnGUI call, then draws
 * the rows from that list by index. Clicks change only the set of expanded objects or an object's
 * active state, so the list stays intact while it is being drawn, and a newly opened branch
 * appears with the next call.
 */
using Engine.Gui;

namespace KX.DevTools;

/// <summary>The scene hierarchy: the objects of all scenes as a tree, with a button to activate or deactivate each.</summary>
public sealed class DebugHierarchyPanel : DebugPanel
{
    private const float RowHeight = 24;
    private const float Indent = 20;
    private const float ToggleWidth = 30;
    private const float SwitchWidth = 50;

    /// <summary>
    /// Holds the expanded objects; one that is not in it shows no children, so the tree starts
    /// collapsed.
    /// </summary>
    private readonly HashSet<GameObject> expends = [];

    /// <summary>The rows of the expanded tree: a heading for each scene (without an object), and its objects with their depth.</summary>
    private readonly List<(Scene Scene, GameObject? Object, int Depth)> lines = [];

    private Vector2 scrollPosition;

    public override void OnGUI()
    {
        lines.Clear();
        foreach (var scene in Scenes.Loaded) AddScene(scene);
        AddScene(Scenes.Lasting);

        using var box = Immediate.Box(height: Immediate.Fill);
        foreach (var (index, rect) in Immediate.Rows(ref scrollPosition, lines.Count, RowHeight))
        {
            if (lines[index].Object.OrNull() is { } shown) DrawItem(rect, shown, lines[index].Depth);
            else Immediate.Label(rect, $"<b>Scene {lines[index].Scene.Name}</b>", DebugStyles.Line);
        }
    }

    private void AddScene(Scene scene)
    {
        lines.Add((scene, null, 0));
        foreach (var root in scene.Roots) Add(scene, root, 0);
    }

    /// <summary>
    /// Adds a parent before its children, depth first, so that list order is display order.
    /// Recursion stops at collapsed objects.
    /// </summary>
    private void Add(Scene scene, GameObject shown, int depth)
    {
        lines.Add((scene, shown, depth));
        if (!expends.Contains(shown)) return;
        for (int i = 0; i < shown.Transform.ChildCount; i++) Add(scene, shown.Transform.GetChild(i).GameObject, depth + 1);
    }

    private void DrawItem(Rect rect, GameObject shown, int depth)
    {
        float left = rect.X + (depth * Indent);
        if (shown.Transform.ChildCount > 0)
        {
            bool isOpen = expends.Contains(shown);
            // Remove returns false for a collapsed object, which is then added, so one click
            // toggles either way.
            if (Immediate.Button(new Rect(left, rect.Y, ToggleWidth, RowHeight - 2), isOpen ? "-" : "+") && !expends.Remove(shown)) expends.Add(shown);
        }

        // Space for the toggle is kept even without children, so names of one depth align: at
        // depth 2 they start 2 * 20 + 34 = 74 from the left edge.
        left += ToggleWidth + 4;
        Immediate.Tint = shown.ActiveInHierarchy ? Color.White : Color.Grey;
        Immediate.Label(new Rect(left, rect.Y, rect.XMax - SwitchWidth - left, RowHeight), shown.Name, DebugStyles.Line);
        // The tint applies to whatever is drawn next, so it must be reset before the switch. A
        // child that is itself active under an inactive parent has a grey name but still shows
        // "√".
        Immediate.Tint = Color.White;
        if (Immediate.Button(new Rect(rect.XMax - SwitchWidth, rect.Y, SwitchWidth, RowHeight - 2), shown.ActiveSelf ? "√" : "×")) shown.SetActive(!shown.ActiveSelf);
    }
}
