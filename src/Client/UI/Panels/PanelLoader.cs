using System.Collections;
using Engine.UI;
using Framework;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Loads panels and adds them to their layers, at once or in one of the next frames, and removes closed ones.</summary>
internal sealed class PanelLoader(InterfaceLayers layers, InterfacePool parts)
{
    private static readonly Vector2 offScreen = new(-10000, 0);

    private readonly Queue<UIInfo> queue = [];

    /// <summary>The asynchronous requests that are neither completed nor cancelled, including those in the queue.</summary>
    private readonly List<UIInfo> requested = [];

    /// <summary>The names of the panels that are kept in memory when they close.</summary>
    private readonly HashSet<string> keptNames = [];
    /// <summary>
    /// The panels that are kept in memory, open or closed, by name. Closed ones are inactive and off-screen; "Place" is the position to which they
    /// return.
    /// </summary>
    private readonly Dictionary<string, (UIView Panel, Vector2 Place)> kept = [];

    private static bool LogsLoadTimes => GameSettings.OfClient?.Get("enableUIPanelOpenTimeCheck", false) ?? false;

    // ---- Loading ---------------------------------------------------------------------------------------------

    public void OpenSoon(UIInfo panel)
    {
        queue.Enqueue(panel);
        requested.Add(panel);
    }

    /// <summary>Cancels the matching requests of panels that are still loading, and notifies their callers.</summary>
    public void Cancel(Predicate<UIInfo> match)
    {
        var cancelled = requested.FindAll(match);
        requested.RemoveAll(match);
        foreach (var panel in cancelled) panel.Cancelled?.Invoke();
    }

    /// <summary>
    /// Returns the routine that opens the next panel in the queue, or null if the queue is empty. Called once a frame, so that several
    /// panels don't make the game stutter.
    /// </summary>
    public IEnumerator? OpenNext() => queue.TryDequeue(out var next) ? Load(next) : null;

    public void OpenNow(UIInfo panel)
    {
        var view = AddToLayer(parts.GetCopy(PathOf(panel)), panel);
        // A fixed panel is created anew each time, so a kept one would never be used again.
        if (view && panel.OpenType != GameConst.UI_OPEN_FIXED && keptNames.Contains(panel.Panel)) kept[panel.Panel] = (view, RectOf(view).AnchoredPosition);
        NotifyLoaded(view, panel);
    }

    private IEnumerator Load(UIInfo panel)
    {
        double start = Time.RealTime;
        var request = Facade.GetManager<ResourcesManager>().LoadAssetAsync(PathOf(panel), true);
        yield return request;
        if (LogsLoadTimes) LogTime($"{panel.Panel} load: ", start);
        if (!requested.Remove(panel))
        {
            request.Dispose();
            yield break;
        }

        var copy = InterfacePool.Copy(request.gameObject);
        // Closing the panel releases the template, so that it can be unloaded when no panel uses it any more.
        if (copy) DisposeOnDestroy.Add(copy, request);
        else request.Dispose();
        NotifyLoaded(AddToLayer(copy, panel), panel);
    }

    /// <summary>
    /// Adds a panel's object to its layer, with the component that controls the panel. Returns null, and logs an error, when the object or
    /// the layer is missing.
    /// </summary>
    private UIView? AddToLayer(GameObject? copy, UIInfo panel)
    {
        double start = Time.RealTime;
        using var scope = new ProfilerEx.Scope("Instantiate and AddChild Panel", panel.Panel);
        if (!copy)
        {
            GameLog.LogError($"There is no panel {panel.Panel}.");
            return null;
        }

        if (layers.Find(panel.Layer) is not { } layer)
        {
            GameLog.LogError($"{panel.Panel} can't be opened: there is no layer {panel.Layer}.");
            EngineObject.Destroy(copy);
            return null;
        }

        UIView view = copy.Name == MessageBox.PanelName ? copy.GetOrAddComponent<MessageBox>() : copy.GetOrAddComponent<LuaUIView>();
        copy.Transform.SetParent(layer, keepWorldPlacement: false);
        copy.SetActive(true);
        if (LogsLoadTimes) LogTime($"{panel.Panel} Instantiate: ", start);
        return view;
    }

    private static void NotifyLoaded(UIView? view, UIInfo panel)
    {
        using var scope = new ProfilerEx.Scope("panel onCreate, onShow", panel.Panel);
        if (view) panel.ActionAfterOpen(view, panel.OpenType, panel.Layer);
        else panel.Failed?.Invoke();
    }

    private static string PathOf(UIInfo panel) => Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(panel.Panel);

    private static void LogTime(string what, double start) => GameLog.LogError($"{what}{(Time.RealTime - start) * 1000:0.0} ms");

    // ---- Removal ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Keeps panels of this name in memory when they close. Applies to normal panels that are opened synchronously from now on.
    /// </summary>
    public void Keep(string name) => keptNames.Add(name);

    /// <summary>The panels that are kept in memory, open or closed.</summary>
    public IEnumerable<UIView> Kept => kept.Values.Select(static entry => entry.Panel);

    public UIView? FindKept(string name) => kept.GetValueOrDefault(name).Panel.OrNull();

    public void Reopen(UIView panel)
    {
        RectOf(panel).AnchoredPosition = kept[panel.Name].Place;
        // It may have been closed while another panel hid it.
        panel.Transform.LocalScale = Vector3.One;
        panel.GameObject.SetActive(true);
    }

    public void Remove(UIView panel)
    {
        if (FindKept(panel.Name) != panel)
        {
            parts.Release(panel.GameObject);
            return;
        }

        RectOf(panel).AnchoredPosition = offScreen;
        panel.GameObject.SetActive(false);
    }

    /// <summary>Releases the panels that are kept in memory.</summary>
    /// <param name="except">The open panels, which stay.</param>
    public void RemoveKept(List<UIView> except)
    {
        foreach (var (name, (panel, _)) in kept.ToArray())
        {
            if (except.Contains(panel)) continue;
            kept.Remove(name);
            parts.Release(panel.OrNull()?.GameObject);
        }
    }

    private static RectTransform RectOf(UIView panel) => (RectTransform)panel.Transform;
}
