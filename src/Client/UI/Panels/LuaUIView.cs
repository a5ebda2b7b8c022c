using Engine.UI.Controls;
using KX.Manager;
using KX.Utility;

namespace KX.Core;

/// <summary>A panel that is controlled by scripts, through functions in "kx.UIAdapter" such as "onShow".</summary>
[Exposed]
public class LuaUIView : UIView
{
    private static readonly List<Selectable> selectables = [];
    private static readonly List<LoopingGrid> grids = [];

    public override void OnCreate()
    {
        base.OnCreate();
        CallMethod("onCreate");
    }

    public override void OnShow()
    {
        base.OnShow();
        CallMethod("onShow");
    }

    /// <summary>Calls the script function "onHide", which hides the panel.</summary>
    /// <param name="destroy">Only passed to the scripts.</param>
    public override void HideUI(bool destroy) => CallMethod("onHide", destroy);

    public override void OnEscape()
    {
        if (!CallMethod<bool>("onEscape")) base.OnEscape();
    }

    /// <summary>
    /// Calls the script function "onDestroy", which closes the panel. Before that, removes the callbacks of the panel's controls, which would keep
    /// script functions in memory.
    /// </summary>
    /// <param name="force">Only passed to the scripts.</param>
    public override void OnDestroyUI(bool force)
    {
        // Before the scripts are called, since they may reopen the same panel.
        GetComponentsInChildren(selectables, includeInactive: true);
        foreach (var control in selectables) control.ClearListeners();
        selectables.Clear();
        GetComponentsInChildren(grids, includeInactive: true);
        foreach (var grid in grids) grid.ClearListeners();
        grids.Clear();
        CallMethod("onDestroy", force);
    }

    protected void CallMethod(string func) => Facade.GetManager<LuaManager>().CallFunction($"kx.UIAdapter.{func}", this);

    protected void CallMethod<T>(string func, T arg1) => Facade.GetManager<LuaManager>().CallFunction($"kx.UIAdapter.{func}", this, arg1);

    protected R? CallMethod<R>(string func) => Facade.GetManager<LuaManager>().CallFunction<LuaUIView, R>($"kx.UIAdapter.{func}", this);
}
