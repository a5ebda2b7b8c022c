using Engine.UI.Controls;
using KX.Manager;
using KX.Utility;

namespace KX.Core;

/// <summary>A panel that the scripts drive: each of its moments goes to the function of that name in "kx.UIAdapter".</summary>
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

    /// <summary>Leaves it to the scripts how the panel disappears.</summary>
    public override void HideUI(bool destroy) => CallMethod("onHide", destroy);

    public override void OnEscape()
    {
        if (!CallMethod<bool>("onEscape")) base.OnEscape();
    }

    /// <summary>The scripts finish the closing. The controls let go of them, or neither could ever be freed.</summary>
    public override void OnDestroyUI(bool force)
    {
        // Before the scripts are told: they may open the same panel anew.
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
