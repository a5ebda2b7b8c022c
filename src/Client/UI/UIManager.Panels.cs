using KX.Const;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// The part of the interface facade that opens and closes panels. Implemented in the folder Panels.
public partial class UIManager
{
    // ---- Opening ---------------------------------------------------------------------------------------------

    /// <summary>Opens a panel, at once or in one of the next frames.</summary>
    /// <param name="openType">
    /// What happens to the panel on top: UI_OPEN_DONOTHING, UI_OPEN_DESTROY or UI_OPEN_HIDE. UI_OPEN_FIXED opens the new panel outside of
    /// the stack.
    /// </param>
    /// <param name="loadType">UI_LOAD_SYNC opens the panel before the call returns.</param>
    /// <param name="layer">The name of the canvas layer to which the panel is added, such as "Common".</param>
    [Exposed]
    public void OpenUIPanel(string name, int openType, int loadType, string layer)
    {
        if (Facade.GetManager<ResourcesManager>().CheckDownloadEx(name, GameConst.ASSET_TYPE_UI))
            facade.SendMessageCommand("DOWNLOAD_EX_CALLBACK", () => OpenUIPanel(name, openType, loadType, layer));
        else if (openType == GameConst.UI_OPEN_FIXED)
            OpenFixedPanel(name, loadType, layer);
        else if (loader.FindKept(name) is { } kept && !panels.IsClosing(kept))
            OpenKeptPanel(kept, openType);
        else
            OpenNormalPanel(name, openType, loadType, layer);
    }

    /// <summary>Keeps panels in memory when they are closed. Applies to normal panels that are opened with UI_LOAD_SYNC from now on.</summary>
    /// <param name="names">The names of panels that are opened often. They are added to those of earlier calls.</param>
    [Exposed]
    public void InitNoClosedList(LuaTable? names)
    {
        for (int i = 1; i <= (names?.Length ?? 0); i++) loader.Keep(names!.Get(i, ""));
    }

    [Exposed] public UIView? GetNormalListLast() => panels.Top;

    /// <summary>The stack of normal panels, without the fixed ones. The lowest panel is first.</summary>
    [Exposed] public List<UIView> GetNormalList() => panels.Normal;

    [Exposed] public Transform? GetParentPrefab(string layer) => layers.Find(layer);

    private void OpenNormalPanel(string name, int openType, int loadType, string layer)
    {
        // The panel on top stays until a synchronously loaded one is on the stack, so that whatever its scripts then open is above both.
        bool opensNow = loadType == GameConst.UI_LOAD_SYNC;
        if (panels.FindFixed(name)) GameLog.LogError($"fixedList contain this panel {name}");
        else if (!panels.TryRaise(name, openType)) Load();

        void Load()
        {
            var request = new object();
            if (!opensNow) panels.CloseOrHideTop(request, openType);
            OpenPanel(new UIInfo(name, Arrive, openType, layer, OfferAnotherTry, () => panels.ShowHiddenBy(request)), loadType);

            void Arrive(UIView view, int openType, string layer)
            {
                if (panels.FindNormal(name))
                {
                    // It was requested again before it was loaded.
                    interfacePool.Release(view.GameObject);
                    panels.TryRaise(name, openType);
                    panels.ShowHiddenBy(request);
                    return;
                }

                // For an asynchronously loaded panel, the one on top was closed at the request.
                panels.Add(view, openType == GameConst.UI_OPEN_DESTROY && !opensNow ? GameConst.UI_OPEN_DONOTHING : openType);
                panels.ShowHiddenBy(request);
                NotifyOpened(view);
            }

            void OfferAnotherTry()
            {
                panels.ShowHiddenBy(request);
                MessageBox.ReportMissing(name, () => OpenNormalPanel(name, openType, loadType, layer));
            }
        }
    }

    /// <summary>Reopens a panel that was kept in memory. If the panel is still open, it is brought to the top instead.</summary>
    private void OpenKeptPanel(UIView view, int openType)
    {
        if (panels.TryRaise(view.Name, openType)) return;
        loader.Reopen(view);
        panels.Add(view, openType);
        NotifyOpened(view);
    }

    private void OpenFixedPanel(string name, int loadType, string layer)
    {
        if (panels.FindNormal(name)) GameLog.LogError($"normalList contain this panel {name}");
        else if (!panels.FindFixed(name)) OpenPanel(new UIInfo(name, OpenFixedPanel_AfterOpen, GameConst.UI_OPEN_FIXED, layer, OfferAnotherTry), loadType);

        void OfferAnotherTry() => MessageBox.ReportMissing(name, () => OpenFixedPanel(name, loadType, layer));
    }

    private void OpenPanel(UIInfo panel, int loadType)
    {
        layers.Build(uiRootCanvas);
        if (loadType == GameConst.UI_LOAD_SYNC) loader.OpenNow(panel);
        else loader.OpenSoon(panel);
    }

    private void OpenFixedPanel_AfterOpen(UIView view, int openType, string layer)
    {
        if (!panels.TryAddFixed(view))
        {
            // It was requested again before it was loaded.
            interfacePool.Release(view.GameObject);
            return;
        }

        NotifyOpened(view);
    }

    /// <summary>
    /// Calls <see cref="UIView.OnCreate"/> and <see cref="UIView.OnShow"/> of a new or reopened panel, unless scripts have closed it meanwhile.
    /// </summary>
    private void NotifyOpened(UIView view)
    {
        if (panels.Contains(view)) view.OnCreate();
        if (panels.Contains(view)) view.OnShow();
    }

    // ---- Closing ---------------------------------------------------------------------------------------------

    /// <summary>Closes a panel, and shows the one that it hid. Logs a warning when the panel isn't open.</summary>
    /// <param name="force">Passed to the panel's scripts.</param>
    [Exposed]
    public void CloseUIPanel(UIView? view, bool force)
    {
        if (view && !panels.Close(view, force)) GameLog.LogWarning(TAG, $"{view.Name} never opened!");
    }

    [Exposed] public void CloseTopPanel() => CloseUIPanel(panels.Top, false);

    /// <summary>Calls <see cref="UIView.OnShow"/> of the panel on top of the stack, if it is hidden.</summary>
    [Exposed]
    public void ShowLastUIPanel()
    {
        if (panels.Top is { IsVisible: false } top) top.OnShow();
    }

    /// <summary>Closes all normal panels except the loading screen, and cancels those that are still loading.</summary>
    [Exposed]
    public void CloseAllNormalPanel()
    {
        loader.Cancel(static panel => panel.OpenType != GameConst.UI_OPEN_FIXED && PanelStack.IsCancelledByCloseAll(panel.Panel));
        panels.CloseNormal();
    }

    /// <summary>
    /// Closes all panels and message boxes except the loading screen, and releases the panels that are kept in memory. Cancels panels that are still
    /// loading, but neither the loading screen nor message boxes.
    /// </summary>
    [Exposed]
    public void CloseAllUIPanel()
    {
        loader.Cancel(static panel => PanelStack.IsCancelledByCloseAll(panel.Panel));
        panels.CloseNormal();
        panels.CloseFixed();
        loader.RemoveKept(except: panels.Normal);
    }

    /// <summary>
    /// Removes a panel from the open ones, releases it or keeps it in memory, and shows the panel that it hid. Called while the panel closes, by its
    /// scripts or by <see cref="UIView.OnDestroyUI"/>.
    /// </summary>
    [Exposed]
    public void DestroyUIView(UIView? view)
    {
        if (!view) return;
        panels.Remove(view);
        loader.Remove(view);
        panels.ShowHiddenBy(view);
    }

    // ---- Sorting order ---------------------------------------------------------------------------------------

    /// <summary>Brings a normal panel that has a canvas of its own to the front.</summary>
    [Exposed] public void AdjustUIPanelDepth(string name) => depths.BringToFront(panels.FindNormal(name), panels.Normal.Union(loader.Kept));

    [Exposed] public void SetFixedPanelDepth(string name, int depth) => PanelDepths.SetSortingOrder(panels.FindFixed(name), depth);
}
