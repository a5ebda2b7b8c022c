/*
 * Builds themed controls as trees of objects under a given parent. Create makes the bare object,
 * AddSkin ties its box to a theme role, Arrange lays out its children, and Sized states the size
 * it requests from the layout group around it; the control methods combine these and return what
 * callers go on using. Distances are read from Theme.Current while building, so existing widgets
 * keep their sizes when the theme is replaced. Switch, Slider, Dropdown and Input attach the
 * caller's callback after setting the initial value, so that assignment can't call it.
 */
using Engine.UI.Controls;
using Engine.UI.Layout;

namespace Engine.UI.Theming;

/// <summary>Creates themed controls, for screens that are built in code.</summary>
public static class Widgets
{
    private static Theme Theme => Theme.Current;

    // ---- Boxes and groups ------------------------------------------------------------------------------------

    public static RectTransform Create(string name, Transform? parent, params ReadOnlySpan<Type> components)
    {
        var made = new GameObject(name);
        // The object takes its parent's layer, so a tree built here stays on one layer. Without a
        // parent it keeps the layer it was created with.
        if (parent) made.Layer = parent!.GameObject.Layer;
        var rect = made.AddComponent<RectTransform>();
        rect.SetParent(parent, keepWorldPlacement: false);
        // Components are added in the order given and only after parenting, so one that searches
        // its parents on being enabled can find them.
        foreach (var component in components) made.AddComponent(component);
        return rect;
    }

    public static RectTransform Box(string name, Transform parent, SkinRole role)
    {
        var rect = Create(name, parent, typeof(Box));
        AddSkin(rect, role);
        return rect;
    }

    /// <summary>Creates an object that arranges its children from top to bottom and stretches them to its width.</summary>
    /// <param name="gap">The space between the children, in multiples of <see cref="Theme.Unit"/>.</param>
    /// <param name="padding">The space around the children, in multiples of <see cref="Theme.Unit"/>.</param>
    public static RectTransform Column(string name, Transform parent, float gap = 1, float padding = 0)
    {
        var rect = Create(name, parent);
        Arrange<VerticalLayoutGroup>(rect, gap, padding).ExpandWidth = true;
        return rect;
    }

    /// <summary>
    /// Unlike Column, this doesn't switch on expansion. A child that is to fill the remaining width
    /// must ask for it with a flexible width through Sized.
    /// </summary>
    public static RectTransform Row(string name, Transform parent, float gap = 1, float padding = 0)
    {
        var rect = Create(name, parent);
        Arrange<HorizontalLayoutGroup>(rect, gap, padding).ChildAlignment = Alignment.MiddleLeft;
        return rect;
    }

    /// <summary>
    /// Converts multiples of the theme's unit to distances: with the default unit of 8, a gap of
    /// 0.25 becomes 2 and a padding of 3.5 becomes 28. A group is added on each call, so call it
    /// once per object and change the returned group for anything further.
    /// </summary>
    public static T Arrange<T>(RectTransform rect, float gap, float padding) where T : LinearLayoutGroup
    {
        var group = rect.GameObject.AddComponent<T>();
        group.Spacing = gap * Theme.Unit;
        group.Padding = new Insets(padding * Theme.Unit);
        return group;
    }

    /// <summary>Sets the size that an object requests from its layout group. A width or height is fixed, unless a flexible one is also given or the
    /// group expands its children. Apart from that, null leaves a value unchanged.</summary>
    public static T Sized<T>(T rect, float? width = null, float? height = null, float? flexibleWidth = null, float? flexibleHeight = null) where T : Component
    {
        var element = rect.GameObject.GetOrAddComponent<LayoutElement>();
        // An equal minimum and preferred size with a flexible size of 0 is what fixes the width.
        if (width is { } wide) (element.MinWidth, element.PreferredWidth, element.FlexibleWidth) = (wide, wide, 0);
        if (height is { } high) (element.MinHeight, element.PreferredHeight, element.FlexibleHeight) = (high, high, 0);
        // The flexible sizes must come last, because the lines above reset them to 0. A divider,
        // with height 1 and flexible width 1, ends up fixed in height, while its width takes up
        // free space and its minimum width is left as it was.
        if (flexibleWidth is { } across) element.FlexibleWidth = across;
        if (flexibleHeight is { } upright) element.FlexibleHeight = upright;
        return rect;
    }

    public static RectTransform Divider(Transform parent) => Sized(Box("Divider", parent, SkinRole.Divider), height: 1, flexibleWidth: 1);

    // ---- Text ------------------------------------------------------------------------------------------------

    public static Label Text(string text, Transform parent, TextRole role = TextRole.Body, Alignment alignment = Alignment.MiddleLeft)
    {
        var label = Create("Text", parent).GameObject.AddComponent<Label>();
        label.Text = text;
        label.Alignment = alignment;
        // The text ignores the pointer, so a click on a caption reaches the control beneath it.
        label.RaycastTarget = false;
        // The label must exist before this, because TextSkin looks for it on its own object.
        // Setting the role, even to the default Body, runs the setter and so styles the text.
        label.GameObject.AddComponent<TextSkin>().Role = role;
        return label;
    }

    // ---- Buttons ---------------------------------------------------------------------------------------------

    public static UIButton Button(string text, Transform parent, Action? clicked = null, SkinRole role = SkinRole.Button)
    {
        var button = Button<UIButton>(text, parent, role, Alignment.MiddleCenter);
        button.actionClick = clicked;
        return button;
    }

    /// <summary>Creates a tab. Of the tabs with the same parent, at most one is on.</summary>
    /// <param name="changed">Called with true when the tab turns on, with false when it turns off.</param>
    public static UITab Tab(string text, Transform parent, Action<bool>? changed = null)
    {
        var tab = Button<UITab>(text, parent, SkinRole.Tab, Alignment.MiddleLeft);
        tab.actionChange = changed;
        var mark = Box("Mark", tab.Transform, SkinRole.TabMark);
        // Both anchors sit at the middle of the tab's left edge. With a centred pivot, the offset
        // of 1.5 is half the mark's width of 3, so the mark lies flush with that edge.
        mark.AnchorMin = new Vector2(0, 0.5f);
        mark.AnchorMax = new Vector2(0, 0.5f);
        mark.SizeDelta = new Vector2(3, 18);
        mark.AnchoredPosition = new Vector2(1.5f, 0);
        // Without this, the tab's horizontal group would place the mark next to the caption as
        // another child.
        mark.GameObject.AddComponent<LayoutElement>().IgnoreLayout = true;
        mark.GetComponent<Box>()!.RaycastTarget = false;
        return tab;
    }

    private static T Button<T>(string text, Transform parent, SkinRole role, Alignment alignment) where T : UIButton
    {
        var rect = Create(text, parent, typeof(Box));
        // The control is added before the skin, so it is already on the object when setting the
        // role dresses the box.
        var button = rect.GameObject.AddComponent<T>();
        AddSkin(rect, role);
        var group = Arrange<HorizontalLayoutGroup>(rect, 1, 0);
        // Replaces the zero padding from Arrange with two units at the sides only; the height
        // comes from the fixed ControlHeight below.
        group.Padding = new Insets(Theme.Unit * 2, 0);
        group.ChildAlignment = alignment;
        group.ExpandWidth = true;
        // A primary button is filled with the accent colour, so its caption needs the text colour
        // made for that background.
        Text(text, rect, role == SkinRole.Primary ? TextRole.OnAccent : TextRole.Button, alignment);
        Sized(button, height: Theme.ControlHeight, flexibleWidth: 0);
        return button;
    }

    // ---- Values ----------------------------------------------------------------------------------------------

    public static Toggle Switch(Transform parent, bool isOn, Action<bool>? changed = null)
    {
        var rect = Create("Switch", parent, typeof(Box));
        var toggle = rect.GameObject.AddComponent<Toggle>();
        // The state is set before the skin and the knob are added. SwitchKnob reads it in OnEnable
        // and so starts at the right end instead of sliding there.
        toggle.IsOn = isOn;
        AddSkin(rect, SkinRole.Switch);
        var knob = Box("Knob", rect, SkinRole.Knob);
        knob.SizeDelta = new Vector2(18);
        // The knob lets the pointer through to the switch, whose own box receives the click.
        knob.GetComponent<Box>()!.RaycastTarget = false;
        knob.GameObject.AddComponent<SwitchKnob>();
        toggle.ValueChanged = changed;
        return Sized(toggle, width: 44, height: 24);
    }

    public static Slider Slider(Transform parent, float value, float min, float max, Action<float>? changed = null)
    {
        var rect = Create("Slider", parent, typeof(Box));
        // The box is invisible but covers the full height of the control, which gives the pointer
        // a larger area than the thin track.
        rect.GetComponent<Box>()!.Color = Color.Clear;
        var slider = rect.GameObject.AddComponent<Slider>();

        var track = Box("Track", rect, SkinRole.Track);
        track.AnchorMin = new Vector2(0, 0.5f);
        track.AnchorMax = new Vector2(1, 0.5f);
        // The track is shorter than the slider by 18, the width of the knob. A knob centred on
        // either end of the track therefore reaches 9 beyond it and stays within the slider.
        track.SizeDelta = new Vector2(-18, 4);
        var fill = Box("Fill", track, SkinRole.TrackFill);
        fill.Stretch();
        var knob = Box("Knob", track, SkinRole.Knob);
        knob.SizeDelta = new Vector2(18);
        knob.AnchoredPosition = Vector2.Zero;

        (slider.Min, slider.Max, slider.Fill, slider.Handle) = (min, max, fill, knob);
        // The range and the parts are assigned first, so the value is applied to the caller's
        // minimum and maximum and not to the slider's defaults.
        slider.Value = value;
        slider.ValueChanged = changed;
        return Sized(slider, height: Theme.ControlHeight, flexibleWidth: 1);
    }

    public static Dropdown Dropdown(Transform parent, IEnumerable<string> options, int value, Action<int>? changed = null)
    {
        var rect = Create("Dropdown", parent, typeof(Box));
        var dropdown = rect.GameObject.AddComponent<Dropdown>();
        AddSkin(rect, SkinRole.Field);
        Arrange<HorizontalLayoutGroup>(rect, 1, 0).Padding = new Insets(Theme.Unit * 1.5f, 0);
        rect.GetComponent<HorizontalLayoutGroup>()!.ChildAlignment = Alignment.MiddleLeft;
        dropdown.Caption = Sized(Text("", rect), flexibleWidth: 1);
        Sized(Create("Arrow", rect, typeof(Chevron)), width: 12, height: 12).GetComponent<Chevron>()!.RaycastTarget = false;

        // The list is built once as a template inside the dropdown, with a single tab as the
        // pattern for its items. It must stay out of the dropdown's own layout group, which
        // arranges only the caption and the arrow.
        var list = Box("Template", rect, SkinRole.Popup);
        list.GameObject.AddComponent<LayoutElement>().IgnoreLayout = true;
        // The anchors span the bottom edge of the dropdown and the pivot is at the top of the
        // list, so it hangs below, as wide as the control, and grows downwards. The offset leaves
        // a gap of half a unit, 4 by default.
        list.AnchorMin = new Vector2(0, 0);
        list.AnchorMax = new Vector2(1, 0);
        list.Pivot = new Vector2(0.5f, 1);
        list.AnchoredPosition = new Vector2(0, -Theme.Unit / 2);
        list.SizeDelta = Vector2.Zero;
        Arrange<VerticalLayoutGroup>(list, 0.25f, 0.5f).ExpandWidth = true;
        list.GameObject.AddComponent<SizeFitter>().Vertical = SizeFit.Preferred;
        list.GameObject.AddComponent<Arrival>();
        var item = Tab("Item", list);
        // Sized reuses the LayoutElement that the tab already has, so 34 replaces ControlHeight.
        // The tab's flexible width stays 0; the list's ExpandWidth stretches it.
        Sized(item, height: 34);
        // Deactivated only when complete, so the template itself isn't shown under the control.
        list.GameObject.SetActive(false);

        (dropdown.Template, dropdown.ItemTemplate) = (list, item);
        dropdown.Options = [.. options];
        // The value selects one of the options, so they have to be assigned before it.
        dropdown.Value = value;
        dropdown.actionClick = changed;
        return Sized(dropdown, height: Theme.ControlHeight, flexibleWidth: 1);
    }

    public static InputField Input(Transform parent, string text, string hint, Action<string>? ended = null)
    {
        var rect = Create("Input", parent, typeof(Box));
        var field = rect.GameObject.AddComponent<InputField>();
        AddSkin(rect, SkinRole.Field);
        // The mask cuts off text that is longer than the field. The placeholder and the label both
        // fill this view, so the hint appears exactly where the typed text will be.
        var view = Create("View", rect, typeof(Mask));
        view.Stretch(Theme.Unit * 1.5f, 0, Theme.Unit * 1.5f, 0);
        var placeholder = Text(hint, view, TextRole.Hint);
        placeholder.RectTransform.Stretch();
        var label = Text("", view);
        label.RectTransform.Stretch();

        (field.TextLabel, field.Placeholder) = (label, placeholder);
        field.CaretColor = Theme.Accent;
        field.SelectionColor = Theme.Accent.WithAlpha(0.3f);
        // Set after the label and the placeholder are assigned, so the field already has the parts
        // that display the text.
        field.Text = text;
        if (ended is not null) field.EndEdit += ended;
        return Sized(field, height: Theme.ControlHeight, flexibleWidth: 1);
    }

    // ---- Lists and modal panels ------------------------------------------------------------------------------

    /// <summary>Creates a scrollable list: its content is a column that grows with the rows.</summary>
    /// <param name="gap">The space between the rows, in multiples of <see cref="Theme.Unit"/>.</param>
    public static ScrollView List(Transform parent, float gap = 0.25f)
    {
        var rect = Create("List", parent, typeof(Box), typeof(Mask));
        rect.GetComponent<Box>()!.Color = Color.Clear;
        var content = Column("Content", rect, gap);
        // Anchored and pivoted at the top edge, the content keeps its first row in place and grows
        // downwards as the SizeFitter follows the rows.
        content.AnchorMin = new Vector2(0, 1);
        content.AnchorMax = new Vector2(1, 1);
        content.Pivot = new Vector2(0.5f, 1);
        // Two units less width and a shift of one unit to the left keep the left edge in place and
        // free a strip on the right. By default that is 16 wide: 12 for the bar and 4 as a gap.
        content.SizeDelta = new Vector2(-Theme.Unit * 2, 0);
        content.AnchoredPosition = new Vector2(-Theme.Unit, 0);
        content.GameObject.AddComponent<SizeFitter>().Vertical = SizeFit.Preferred;

        var bar = Create("Bar", rect, typeof(Box), typeof(ScrollBar));
        bar.GetComponent<Box>()!.Color = Color.Clear;
        bar.AnchorMin = new Vector2(1, 0);
        bar.AnchorMax = new Vector2(1, 1);
        bar.Pivot = new Vector2(1, 0.5f);
        bar.SizeDelta = new Vector2(12, 0);
        bar.AnchoredPosition = Vector2.Zero;
        var handle = Box("Handle", bar, SkinRole.Bar);
        // The insets of 4 and 2 leave a handle 6 wide in a bar of 12, so the area of the bar is
        // wider than what is drawn.
        handle.Stretch(4, 0, 2, 0);
        bar.GetComponent<ScrollBar>()!.Handle = handle;

        var view = rect.GameObject.AddComponent<ScrollView>();
        (view.Content, view.Horizontal, view.VerticalBar) = (content, false, bar.GetComponent<ScrollBar>());
        // Passes the bar's value on as the vertical position and keeps X as it is. The lambda
        // captures the view, so it can be attached only once the view exists.
        bar.GetComponent<ScrollBar>()!.ValueChanged = value => view.NormalizedPosition = view.NormalizedPosition with { Y = value };
        return view;
    }

    /// <summary>Creates a clickable row of a list, to be filled from left to right.</summary>
    public static UIButton ListRow(Transform parent, Action? clicked = null)
    {
        var rect = Create("Row", parent, typeof(Box));
        var row = rect.GameObject.AddComponent<UIButton>();
        row.actionClick = clicked;
        AddSkin(rect, SkinRole.Row);
        var group = Arrange<HorizontalLayoutGroup>(rect, 2, 0);
        group.Padding = new Insets(Theme.Unit * 1.5f, 0);
        group.ChildAlignment = Alignment.MiddleLeft;
        // No width is requested here, because the column of a list stretches its rows. In another
        // parent, the width depends on that parent's group.
        return Sized(row, height: Theme.ControlHeight);
    }

    /// <summary>Creates a modal panel in the centre. It blocks the pointer for everything behind it.</summary>
    /// <returns>The column for the content. To close the panel, destroy the game object of the column's <see cref="Transform.Parent"/>.</returns>
    public static RectTransform Dialogue(Transform parent, string title, float width)
    {
        var veil = Box(title, parent, SkinRole.Veil);
        // The veil fills the parent and its box still receives the pointer, which is how it blocks
        // what lies behind.
        veil.Stretch();
        veil.GameObject.AddComponent<Arrival>().Rise = 0;
        var panel = Box("Panel", veil, SkinRole.Panel);
        // Only the width is fixed. The height of 0 is a starting value that the SizeFitter
        // replaces with the preferred height of the content.
        panel.SizeDelta = new Vector2(width, 0);
        panel.AnchoredPosition = Vector2.Zero;
        var column = Arrange<VerticalLayoutGroup>(panel, 2, 3.5f);
        column.ExpandWidth = true;
        panel.GameObject.AddComponent<SizeFitter>().Vertical = SizeFit.Preferred;
        panel.GameObject.AddComponent<Arrival>();
        // The title is the first child of the returned column, so content added by the caller
        // follows below it.
        Text(title, panel, TextRole.Title);
        return panel;
    }

    private static void AddSkin(RectTransform rect, SkinRole role)
    {
        var skin = rect.GameObject.AddComponent<Skin>();
        // Setting the role runs Dress, even for the default Panel. The object should have its Box
        // by then, since Skin skips the styling when it finds none.
        skin.Role = role;
    }
}
