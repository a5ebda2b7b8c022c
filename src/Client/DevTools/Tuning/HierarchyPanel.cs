/*
 * Browses the live scene tree through a fixed set of rows that are refilled, not recreated. The
 * state is the parent whose children are listed and the page number; entering, going back and
 * turning pages change it and then call RefreshPanel, which fetches the list again and hands each
 * row its object or null. Objects created or destroyed in the meantime show up only at the next
 * refresh.
 */
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Theming;
using KX.Core;
using KX.Manager;

namespace KX.DevTools;

/// <summary>The scene hierarchy, one level at a time. Each object has a switch to activate it, and a button that shows its children.</summary>
public sealed class HierarchyPanel : Behaviour
{
    private const int PageSize = 12;

    private readonly List<NodeItem> items = [];
    private Label titleText = null!;
    private UIButton btnBack = null!;
    private Label pageText = null!;
    /// <summary>
    /// Null stands for the top level, where the root objects of the scenes are listed.
    /// </summary>
    private Transform? curParent;
    private int page;

    protected override void OnFirstFrame()
    {
        titleText = Widgets.Text("", Transform, TextRole.Heading);
        var list = Widgets.Sized(Widgets.Column("Items", Transform, 0.25f), flexibleHeight: 1);
        for (int i = 0; i < PageSize; i++) items.Add(new NodeItem(list, EnterDetail));

        var pages = Widgets.Row("Pages", Transform);
        Widgets.Button("<", pages, () => Turn(-1));
        pageText = Widgets.Sized(Widgets.Text("", pages, alignment: Alignment.MiddleCenter), flexibleWidth: 1);
        Widgets.Button(">", pages, () => Turn(1));
        var buttons = Widgets.Row("Ways", Transform);
        btnBack = Widgets.Sized(Widgets.Button("Back", buttons, BackToParent), flexibleWidth: 1);
        Widgets.Sized(Widgets.Button("Close", buttons, () => Facade.GetManager<UIManager>().CloseUIPanel(GetComponent<UIView>(), false)), flexibleWidth: 1);
        RefreshPanel();
    }

    public void RefreshPanel()
    {
        titleText.Text = curParent ? curParent.Name : "Root";
        btnBack.Interactable = curParent;
        var listed = Listed();
        // The index of the last page: 12 objects give 11 / 12 = 0, 13 give 12 / 12 = 1, and an
        // empty list gives 0, so the clamp below has a valid range.
        int last = Math.Max(0, (listed.Count - 1) / PageSize);
        page = Math.Clamp(page, 0, last);
        pageText.Text = $"{page + 1}/{last + 1}";
        // Past the end of the list this passes null, which hides the row: with 13 objects, the
        // second page fills one row and hides 11.
        for (int i = 0; i < PageSize; i++) items[i].RefreshInfo(listed.ElementAtOrDefault((page * PageSize) + i));
    }

    private List<Transform> Listed()
    {
        if (curParent) return [.. Enumerable.Range(0, curParent.ChildCount).Select(curParent.GetChild)];
        return [.. Scenes.Loaded.Append(Scenes.Lasting).SelectMany(static scene => scene.Roots).Select(static root => root.Transform)];
    }

    private void EnterDetail(Transform? parent)
    {
        (curParent, page) = (parent.OrNull(), 0);
        RefreshPanel();
    }

    /// <summary>
    /// A root object has no parent, so going back from its children yields null, the top level.
    /// </summary>
    private void BackToParent() => EnterDetail(curParent.OrNull()?.Parent);

    private void Turn(int pages)
    {
        // May leave the range, such as -1 from the first page; RefreshPanel clamps it.
        page += pages;
        RefreshPanel();
    }
}

/// <summary>A row of the <see cref="HierarchyPanel"/>, which shows one game object.</summary>
internal sealed class NodeItem
{
    private readonly RectTransform row;
    private readonly Toggle activeToggle;
    private readonly Label labelText;
    private readonly UIButton enterBtn;
    private Transform? refTrans;

    public NodeItem(Transform list, Action<Transform?> enter)
    {
        row = Widgets.Row("Item", list);
        activeToggle = Widgets.Switch(row, isOn: true, OnValueChanged);
        labelText = Widgets.Sized(Widgets.Text("", row), flexibleWidth: 1);
        // The lambda reads the field at the click, so the button follows whatever object the row
        // shows by then.
        enterBtn = Widgets.Button(">>", row, () => enter(refTrans));
    }

    /// <summary>Shows a game object in this row of the hierarchy; null hides the row.</summary>
    public void RefreshInfo(Transform? shown)
    {
        refTrans = shown.OrNull();
        row.GameObject.SetActive(refTrans);
        if (!refTrans) return;
        labelText.Text = refTrans.Name;
        // Equals the state that OnValueChanged compares with, so if this assignment raises the
        // event, the object stays as it is.
        activeToggle.IsOn = refTrans.GameObject.ActiveInHierarchy;
        enterBtn.Interactable = refTrans.ChildCount > 0;
    }

    private void OnValueChanged(bool isOn)
    {
        if (refTrans && refTrans.GameObject.ActiveInHierarchy != isOn) refTrans.GameObject.SetActive(isOn);
    }
}
