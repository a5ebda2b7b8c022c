using Engine.Input;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Theming;

namespace Engine.UI.Controls;

/// <summary>A dropdown: shows the selected option, and a list of all options on click.</summary>
[Exposed]
public class Dropdown : Selectable, IPointerClickHandler, ISubmitHandler, ICancelHandler
{
    /// <summary>The dropdown whose list is open, if there is one. Opening another dropdown closes it.</summary>
    private static Dropdown? open;

    private readonly List<string> options = [];
    private GameObject? list;
    private GameObject? cover;

    /// <summary>The selected index as it was set, which may be out of range until the options are set.</summary>
    private int value;

    /// <summary>Called with the index of a newly selected option, also when code selects it.</summary>
    [Exposed] public Action<int>? actionClick { get; set; }

    /// <summary>Called when the player closes the list without choosing an option.</summary>
    [Exposed] public Action? actionCancel { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        actionClick = null;
        actionCancel = null;
    }

    [Exposed, Stored] public Label? Caption { get; set; }

    /// <summary>The template of the list: an inactive object inside the dropdown.</summary>
    [Exposed, Stored] public RectTransform? Template { get; set; }

    /// <summary>The template of an option: a button with a label, inside the list's template.</summary>
    [Exposed, Stored] public UIButton? ItemTemplate { get; set; }

    [Exposed, Stored]
    public List<string> Options
    {
        get => options;
        set
        {
            if (!ReferenceEquals(value, options))
            {
                options.Clear();
                options.AddRange(value);
            }

            ShowChoice();
        }
    }

    [Exposed, Stored]
    public int Value
    {
        get => Math.Clamp(value, 0, Math.Max(0, options.Count - 1));
        set
        {
            int before = Value;
            this.value = value;
            ShowChoice();
            if (Value != before) actionClick?.Invoke(Value);
        }
    }

    [Exposed] public bool IsOpen => list;

    public override bool IsMarked => IsOpen;

    [Exposed]
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == MouseButton.Left) Toggle();
    }

    [Exposed]
    public virtual void OnSubmit(UIEvent data) => Toggle();

    [Exposed]
    public virtual void OnCancel(UIEvent data) => Cancel();

    [Exposed]
    public void Open()
    {
        if (IsOpen || !IsInteractable || Template.OrNull() is not { } template || ItemTemplate.OrNull() is not { } item) return;
        ThemeSounds.Play(Sound);
        CloseOpen();
        open = this;
        cover = CreateCover();
        item.GameObject.SetActive(false);
        list = GameObject.Instantiate(template.GameObject, template.Parent);
        list.Name = "List";
        MoveToParent((RectTransform)list.Transform, cover.Transform);

        var firstItem = FindCopy(template, item.Transform, list.Transform);
        for (int i = 0; i < options.Count; i++) AddItem(firstItem, i);
        // Measured before the list is shown, since it may appear with an animation.
        float top = FindHeights((RectTransform)list.Transform, (RectTransform)cover.Transform).Top;
        list.SetActive(true);
        KeepInView((RectTransform)list.Transform, top);
        Refresh();
    }

    /// <summary>Closes the open list of any dropdown, if there is one.</summary>
    public static void CloseOpen() => open.OrNull()?.Close();

    /// <summary>Closes the list without changing the selection, and without calling <see cref="actionCancel"/>.</summary>
    [Exposed]
    public void Close()
    {
        if (!IsOpen) return;
        Destroy(cover);
        cover = list = null;
        open = null;
        Refresh();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        ShowChoice();
    }

    protected internal override void OnDisable()
    {
        Close();
        base.OnDisable();
    }

    private void Toggle()
    {
        if (IsOpen) Cancel();
        else Open();
    }

    private void Cancel()
    {
        if (!IsOpen) return;
        Close();
        // The key must not close the panel below, too.
        Keyboard.Take(Key.Escape);
        EventSystem.Current.OrNull()?.Select(GameObject);
        actionCancel?.Invoke();
    }

    /// <summary>Creates a transparent cover over everything else: a click beside the list closes it and has no other effect.</summary>
    private GameObject CreateCover()
    {
        var root = FindRootCanvas();
        var made = new GameObject("Dropdown", typeof(RectTransform), typeof(Canvas), typeof(Box), typeof(ClickCatcher)) { Layer = GameObject.Layer };
        made.Transform.SetParent(root.Transform, keepWorldPlacement: false);
        ((RectTransform)made.Transform).Stretch();
        var canvas = made.GetComponent<Canvas>()!;
        canvas.SortingOrder = 30000;
        canvas.OverrideSorting = true;
        made.GetComponent<Box>()!.Color = Color.Clear;
        made.GetComponent<ClickCatcher>()!.Clicked = Cancel;
        return made;
    }

    /// <summary>Moves a rectangle to another parent and keeps its position and size.</summary>
    private static void MoveToParent(RectTransform rect, Transform newParent)
    {
        var size = rect.Rect.Size;
        var place = rect.LocalPosition;
        rect.AnchorMin = rect.AnchorMax = new Vector2(0.5f);
        rect.LocalPosition = place;
        rect.SizeDelta = size;
        rect.SetParent(newParent);
    }

    /// <summary>Moves the list above the dropdown if there is no room below.</summary>
    /// <param name="opened">The list.</param>
    /// <param name="top">The upper edge of the list in its parent's space, measured before an animation moves it.</param>
    private void KeepInView(RectTransform opened, float top)
    {
        LayoutSystem.RebuildNow(opened);
        var view = (RectTransform)opened.Parent!;
        float bottom = top - opened.Rect.Height;
        if (bottom >= view.Rect.Y) return;
        var (ownBottom, ownTop) = FindHeights(RectTransform, view);
        opened.AnchoredPosition += new Vector2(0, ownTop + (ownBottom - top) - bottom);
    }

    /// <summary>Returns the y coordinates of a rectangle's lower and upper edge in the local space of <paramref name="from"/>.</summary>
    private static (float Bottom, float Top) FindHeights(RectTransform rect, RectTransform from) => (
        from.InverseTransformPoint(rect.TransformPoint(new Vector3(rect.Rect.Min, 0))).Y,
        from.InverseTransformPoint(rect.TransformPoint(new Vector3(rect.Rect.Max, 0))).Y);

    private Canvas FindRootCanvas() => GetComponentInParent<Canvas>()!.RootCanvas;

    private void AddItem(GameObject template, int index)
    {
        var item = GameObject.Instantiate(template, template.Transform.Parent);
        item.Name = options[index];
        if (item.GetComponentInChildren<Label>(includeInactive: true) is { } label) label.Text = options[index];
        var button = item.GetComponent<UIButton>()!;
        if (button is UITab tab)
        {
            tab.autoSwitch = false;
            tab.isOn = index == Value;
        }

        button.actionClick = () => Choose(index);
        item.SetActive(true);
        if (index == Value && EventSystem.Current.OrNull() is { IsByKeys: true } system) system.Select(item);
    }

    private void Choose(int index)
    {
        Close();
        EventSystem.Current.OrNull()?.Select(GameObject);
        Value = index;
    }

    private void ShowChoice()
    {
        if (Caption.OrNull() is { } caption) caption.Text = options.Count > 0 ? options[Value] : "";
    }

    /// <summary>Returns the object in a copied hierarchy that corresponds to one in the original.</summary>
    private static GameObject FindCopy(Transform original, Transform sought, Transform copy)
    {
        if (sought == original) return copy.GameObject;
        return FindCopy(original, sought.Parent!, copy).Transform.GetChild(sought.SiblingIndex).GameObject;
    }
}

/// <summary>Calls <see cref="Clicked"/> for a click on its object or the cancel key, unless a child handles them.</summary>
internal sealed class ClickCatcher : Behaviour, IPointerClickHandler, ICancelHandler
{
    public Action? Clicked { get; set; }

    public void OnPointerClick(PointerEvent pointer) => Clicked?.Invoke();

    public void OnCancel(UIEvent data) => Clicked?.Invoke();
}
