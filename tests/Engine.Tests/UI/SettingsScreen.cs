/*
 * Builds the screen in code and rebuilds it whenever the window crosses the width limit. Open
 * makes the canvas, and the first OnFrame calls Build, which creates the panel, the tabs, an empty
 * page and the footer. Turning a tab on calls Show, which replaces the content of the page. The
 * fields shownPage and isNarrow outlive the panel: the first restores the tab after a rebuild, the
 * second tells the row builders which form to use.
 */
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Theming;

namespace Engine.Tests.UI;

/// <summary>A settings screen with every control of the theme, in front of a landscape.</summary>
/// <remarks>In a narrow window, the tabs are above the page instead of beside it.</remarks>
public sealed class SettingsScreen : Behaviour
{
    private const float NarrowWidth = 760;

    private static readonly string[] pages = ["Picture", "Sound", "Play", "Friends"];

    private RectTransform? panel;
    /// <summary>
    /// Belongs to the current panel and is replaced in each Build. Show fills it, so it must be set
    /// before a tab is turned on.
    /// </summary>
    private RectTransform? page;
    private int shownPage;
    /// <summary>
    /// Null until the first frame, so that the first comparison in OnFrame differs for either width
    /// and the screen is built.
    /// </summary>
    private bool? isNarrow;

    /// <summary>
    /// Empty until the first OnFrame and refilled by each Build, so a tab taken from it is of no
    /// use after a change between wide and narrow.
    /// </summary>
    public List<UITab> Tabs { get; } = [];

    /// <summary>
    /// The landscape is a child of the canvas and not of the panel, so it stays when Build destroys
    /// the panel. The panel itself appears with the first frame.
    /// </summary>
    public static SettingsScreen Open()
    {
        var root = Widgets.Create("Canvas", null, typeof(Canvas), typeof(CanvasScaler));
        Widgets.Create("Landscape", root, typeof(Landscape)).Stretch();
        return root.GameObject.AddComponent<SettingsScreen>();
    }

    /// <summary>
    /// Takes an index into pages, 0 to 3, and works only once the first frame has built the tabs.
    /// The page changes through the tab's own callback, so tab and page stay in step.
    /// </summary>
    public void Choose(int number) => Tabs[number].isOn = true;

    public void AskForReset()
    {
        var dialogue = Widgets.Dialogue(Transform, "Begin afresh?", 440);
        var text = Widgets.Text("All settings go back to how they were when you first set foot in Velmora. Your heroes and friends stay as they are.", dialogue);
        text.Alignment = Alignment.UpperLeft;
        var buttons = Widgets.Row("Buttons", dialogue, 1.5f);
        buttons.GetComponent<HorizontalLayoutGroup>()!.Padding = new Insets(0, 0, 8, 0);
        Widgets.Sized(Widgets.Create("Space", buttons), flexibleWidth: 1);
        // The veil is the dialogue's parent, so destroying it in either button's callback removes
        // the dialogue as well.
        var veil = dialogue.Parent!.GameObject;
        Widgets.Button("Keep them", buttons, () => Destroy(veil), SkinRole.Quiet);
        var primary = Widgets.Sized(Widgets.Button("Begin afresh", buttons, () => Destroy(veil), SkinRole.Primary), width: 140);
        // Selects the primary button at once. Without an event system the dialogue still opens,
        // with nothing selected.
        if (EventSystem.Current.OrNull() is { } system) system.Select(primary.GameObject);
    }

    protected internal override void OnFrame()
    {
        bool narrow = ((RectTransform)Transform).Rect.Width < NarrowWidth;
        if (narrow == isNarrow) return;
        // Must be set before Build, because Setting reads this field while the page is being
        // filled.
        isNarrow = narrow;
        Build(narrow);
    }

    // ---- Page frame ------------------------------------------------------------------------------------------

    private void Build(bool narrow)
    {
        if (panel is not null) DestroyNow(panel.GameObject);
        Tabs.Clear();
        panel = Widgets.Box("Settings", Transform, SkinRole.Panel);
        if (narrow)
        {
            panel.Stretch(12, 12, 12, 12);
        }
        else
        {
            panel.AnchorMin = new Vector2(0.5f, 0);
            panel.AnchorMax = new Vector2(0.5f, 1);
            // The anchors span the full height at the middle of the width, so 960 is the width
            // itself, while -96 is added to the parent's height: a canvas 1000 high gives a panel
            // of 904.
            panel.SizeDelta = new Vector2(960, -96);
            panel.AnchoredPosition = Vector2.Zero;
        }

        panel.GameObject.AddComponent<Arrival>();
        var frame = Widgets.Arrange<VerticalLayoutGroup>(panel, 2, narrow ? 2.5f : 4);
        frame.ExpandWidth = true;
        Widgets.Text("Settings", panel, TextRole.Title);
        var middle = narrow ? Widgets.Column("Middle", panel, 2) : Widgets.Row("Middle", panel, 4);
        // The base class LinearLayoutGroup is asked for because the group is vertical in a narrow
        // window and horizontal in a wide one.
        middle.GetComponent<LinearLayoutGroup>()!.ChildAlignment = Alignment.UpperLeft;
        // Takes all spare height, which keeps the footer at the bottom of the panel.
        Widgets.Sized(middle, flexibleHeight: 1);
        AddTabs(middle, narrow);
        page = Widgets.Column("Page", middle, 1);
        Widgets.Sized(page, flexibleWidth: 1, flexibleHeight: 1);
        AddFooter(panel);
        // Comes last because it leads to Show, which needs page, and because the tab must already
        // be in the list. It brings back the page shown before the rebuild.
        Tabs[shownPage].isOn = true;
    }

    private void AddTabs(RectTransform parent, bool narrow)
    {
        var tabs = narrow ? Widgets.Row("Tabs", parent, 0.5f) : Widgets.Column("Tabs", parent, 0.5f);
        if (!narrow) Widgets.Sized(tabs, width: 188);
        for (int i = 0; i < pages.Length; i++)
        {
            // A copy per turn of the loop. The callbacks would otherwise share i and all see its
            // final value, 4.
            int number = i;
            var tab = Widgets.Tab(pages[i], tabs, isOn => Show(number, isOn));
            // With equal flexible widths the tabs share the row's spare width evenly. In the wide
            // form the column has a fixed width instead.
            if (narrow) Widgets.Sized(tab, flexibleWidth: 1);
            Tabs.Add(tab);
        }
    }

    private void AddFooter(RectTransform parent)
    {
        Widgets.Divider(parent);
        var footer = Widgets.Row("Footer", parent, 1.5f);
        Widgets.Button("Begin afresh", footer, AskForReset, SkinRole.Quiet);
        // An empty, stretching element takes the spare width and pushes the next button to the
        // right edge.
        Widgets.Sized(Widgets.Create("Space", footer), flexibleWidth: 1);
        Widgets.Sized(Widgets.Button("Done", footer, null, SkinRole.Primary), width: 140);
    }

    // ---- The pages -------------------------------------------------------------------------------------------

    private void Show(int number, bool isOn)
    {
        if (!isOn) return;
        shownPage = number;
        while (page!.ChildCount > 0) DestroyNow(page.GetChild(0).GameObject);
        switch (number)
        {
            case 0: AddPicture(page); break;
            case 1: AddSound(page); break;
            case 2: AddPlay(page); break;
            default: AddFriends(page); break;
        }
    }

    private void AddPicture(RectTransform parent)
    {
        // The last argument is an index into the options, so 2 preselects Rich.
        Widgets.Dropdown(Setting(parent, "Quality", "How finely the world is drawn"), ["Light", "Balanced", "Rich", "Painterly"], 2);
        AddSlider(parent, "Brightness", null, 50, 0, 100, "{0:0}");
        AddSlider(parent, "View distance", "How far the land reaches", 320, 80, 500, "{0:0} m");
        AddSwitch(parent, "Soft shadows", null, true);
        AddSwitch(parent, "Swaying grass", null, true);
        var film = AddSwitch(parent, "Film grain", "Needs rich quality", false);
        film.Interactable = false;
    }

    private void AddSound(RectTransform parent)
    {
        AddSlider(parent, "Everything", null, 80, 0, 100, "{0:0}");
        AddSlider(parent, "Music", null, 55, 0, 100, "{0:0}");
        AddSlider(parent, "Voices", null, 90, 0, 100, "{0:0}");
        AddSwitch(parent, "Play on in the background", null, false);
    }

    private void AddPlay(RectTransform parent)
    {
        Widgets.Input(Setting(parent, "Name", "How others see you"), "", "Your hero's name");
        Widgets.Dropdown(Setting(parent, "Language", null), ["English", "简体中文"], 0);
        AddSlider(parent, "Camera speed", null, 5, 1, 10, "{0:0}");
        AddSwitch(parent, "Camera follows the path", "It turns with you while you walk", true);
    }

    private static void AddFriends(RectTransform parent)
    {
        string[] names = ["Aldwin", "林小雨", "Brannoc", "Isolde", "陈夜行", "Maerwynn", "Tobiah", "风清扬", "Ysolt", "Corvin"];
        string[] places = ["Hollowmere", "The Amber Steppe", "云梦泽", "Cinderfall", "Wyrmrest Ford"];
        var list = Widgets.List(parent);
        Widgets.Sized(list, flexibleWidth: 1, flexibleHeight: 1);
        // A thousand rows give the list plenty to scroll. There are ten names and five places, and
        // as 5 divides 10, a name comes with the same place each time: row 10 repeats the name and
        // place of row 0.
        for (int i = 0; i < 1000; i++)
        {
            var row = Widgets.ListRow(list.Content!).Transform;
            Widgets.Sized(Widgets.Text(names[i % names.Length], row), width: 130);
            Widgets.Sized(Widgets.Text(places[i % places.Length], row, TextRole.Caption), flexibleWidth: 1);
            // Gives levels from 1 to 60 in a scattered but fixed order: rows 0, 1 and 2 get 1, 38
            // and 15. As 37 and 60 share no factor, all 60 levels occur before one repeats.
            Widgets.Text($"Level {1 + (i * 37 % 60)}", row, TextRole.Caption, Alignment.MiddleRight);
        }
    }

    // ---- Rows ------------------------------------------------------------------------------------------------

    private RectTransform Setting(RectTransform parent, string name, string? hint, float? width = null)
    {
        var row = Widgets.Box(name, parent, SkinRole.Card);
        var group = Widgets.Arrange<HorizontalLayoutGroup>(row, 2, 0);
        group.Padding = new Insets(16, 16, 8, 8);
        group.ChildAlignment = Alignment.MiddleLeft;
        // A minimum and not a fixed height, so a card with a hint may grow. An existing
        // LayoutElement is reused instead of adding a second one.
        row.GameObject.GetOrAddComponent<LayoutElement>().MinHeight = 60;
        var words = Widgets.Column("Words", row, 0.25f);
        Widgets.Sized(words, flexibleWidth: 1);
        Widgets.Text(name, words);
        // Hints are left out in the narrow form, where the width is needed for the name and the
        // control.
        if (hint is not null && isNarrow == false) Widgets.Text(hint, words, TextRole.Caption);
        var control = Widgets.Row("Control", row, 2);
        control.GetComponent<HorizontalLayoutGroup>()!.ChildAlignment = Alignment.MiddleRight;
        // Without a given width the control gets 200 in the narrow form and 300 in the wide one.
        // Switches pass 44.
        return Widgets.Sized(control, width: width ?? (isNarrow == true ? 200 : 300));
    }

    private void AddSlider(RectTransform parent, string name, string? hint, float value, float min, float max, string form)
    {
        var control = Setting(parent, name, hint);
        var slider = Widgets.Slider(control, value, min, max);
        slider.WholeNumbers = true;
        // The fixed width keeps the slider from changing its length as the number gains or loses
        // digits.
        var number = Widgets.Sized(Widgets.Text("", control, TextRole.Caption, Alignment.MiddleRight), width: 44);
        // The label follows the slider through this callback: with the form "{0:0} m", 320 is
        // shown as "320 m". The invariant culture gives the same text under every system language.
        slider.ValueChanged = now => number.Text = string.Format(System.Globalization.CultureInfo.InvariantCulture, form, now);
        // The callback is attached only after the slider has its value, so it is called once by
        // hand. The label would otherwise stay empty until the first change.
        slider.ValueChanged(value);
    }

    /// <summary>
    /// Passes on the new toggle so that the caller can adjust it, as AddPicture does to make the
    /// film grain switch unresponsive.
    /// </summary>
    private Toggle AddSwitch(RectTransform parent, string name, string? hint, bool isOn) => Widgets.Switch(Setting(parent, name, hint, 44), isOn);
}
