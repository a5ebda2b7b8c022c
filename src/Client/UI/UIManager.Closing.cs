using Engine.UI;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

// How panels go, and which of them lies in front.
public partial class UIManager
{
    /// <summary>The panel that covers a loading scene. It goes only when it is told to by name.</summary>
    private const string LOADING_NAME = "loading_panel";

    private const int PanelDepthStep = 5;

    private static readonly Vector3 aside = new(-10000, 0, 0);

    private int panelDepth = GameConst.LOWEST_PANEL_DEPTH;

    // ---- Closing ---------------------------------------------------------------------------------------------

    /// <summary>Closes a panel. The one that it hid is seen again.</summary>
    [Exposed]
    public void CloseUIPanel(UIView? view, bool force)
    {
        if (!view) return;
        if (!normalPanelList.Contains(view) && !fixedPanelList.Contains(view))
        {
            GameLog.LogWarning(TAG, $"{view.Name} never opened!");
            return;
        }

        if (normalPanel2HidePanel.TryGetValue(view, out var hidden))
        {
            ResetPanelRelation(view);
            if (hidden) hidden.Show();
        }

        view.OnDestroyUI(force);
    }

    [Exposed] public void CloseTopPanel() => CloseUIPanel(Top, false);

    /// <summary>Tells the panel on top to show itself when it is hidden.</summary>
    [Exposed]
    public void ShowLastUIPanel()
    {
        if (Top.OrNull() is { } top && !GetUIVisible(top)) top.OnShow();
    }

    [Exposed] public void CloseAllNormalPanel() => CloseAll(normalPanelList);

    /// <summary>Closes everything, also what was put aside.</summary>
    [Exposed]
    public void CloseAllUIPanel()
    {
        CloseAllNormalPanel();
        CloseAll(fixedPanelList);
        foreach (var kept in openedPanelDic.Values) Destroy(kept.OrNull()?.GameObject);
        openedPanelDic.Clear();
    }

    /// <summary>Takes a closed panel away. Every closing ends here, that of the scripts too.</summary>
    [Exposed]
    public void DestroyUIView(UIView? view)
    {
        if (!view) return;
        if (normalPanelList.Remove(view))
        {
            ResetPanelRelation(view);
            Forget(name2NormalPanel, view);
        }
        else if (fixedPanelList.Remove(view))
        {
            Forget(name2FixedPanel, view);
        }

        if (openedPanelDic.ContainsKey(view.Name))
        {
            view.Transform.LocalPosition = aside;
            view.GameObject.SetActive(false);
        }
        else
        {
            Destroy(view.GameObject);
        }
    }

    /// <summary>From the top down. A closing may take others with it.</summary>
    private void CloseAll(List<UIView> panels)
    {
        for (int i = panels.Count - 1; i >= 0; i = Math.Min(i, panels.Count) - 1)
            if (panels[i] is var panel && panel && panel.Name != LOADING_NAME) CloseUIPanel(panel, true);
    }

    /// <summary>Another panel of the same name may have taken its place.</summary>
    private static void Forget(Dictionary<string, UIView> names, UIView view)
    {
        if (names.GetValueOrDefault(view.Name) == view) names.Remove(view.Name);
    }

    private static bool GetUIVisible(UIView view) => view.Transform.LocalScale == Vector3.One;

    // ---- Escape ----------------------------------------------------------------------------------------------

    /// <summary>Fixed panels come first, since message boxes are among them.</summary>
    private void Escape()
    {
        if (fixedPanelList.Count > 0) fixedPanelList[^1].OrNull()?.OnEscape();
        else Top.OrNull()?.OnEscape();
    }

    // ---- In front of others ----------------------------------------------------------------------------------

    /// <summary>Brings a normal panel that has a canvas of its own to the front.</summary>
    [Exposed]
    public void AdjustUIPanelDepth(string name)
    {
        if (!SetDepth(name2NormalPanel, name, panelDepth)) return;
        panelDepth += PanelDepthStep;
        if (panelDepth > GameConst.HIGHEST_PANEL_DEPTH) ResetUIPanelDepth();
    }

    [Exposed] public void SetFixedPanelDepth(string name, int depth) => SetDepth(name2FixedPanel, name, depth);

    private static bool SetDepth(Dictionary<string, UIView> panels, string name, int depth)
    {
        if (panels.GetValueOrDefault(name).OrNull()?.GetComponent<Canvas>() is not { } canvas) return false;
        canvas.OverrideSorting = true;
        canvas.SortingOrder = depth;
        return true;
    }

    /// <summary>Counts the panels anew from below, in the order of the stack.</summary>
    private void ResetUIPanelDepth()
    {
        panelDepth = GameConst.LOWEST_PANEL_DEPTH;
        foreach (var panel in normalPanelList)
        {
            if (panel.OrNull()?.GetComponent<Canvas>() is not { } canvas) continue;
            canvas.SortingOrder = panelDepth;
            panelDepth += PanelDepthStep;
        }
    }
}
