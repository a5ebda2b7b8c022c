/*
 * Tests the UI manager together with Lua scripts, bundled panel templates and message boxes in a
 * temporary game. The constructor registers the templates and then starts the game with scripts
 * whose callbacks write each event to a Lua table. Tests send requests to the manager, run frames
 * so that they take effect, and compare the stack, the recorded events or the callback counters
 * with what they expect. Reading the events also empties the table, so each check covers only what
 * happened since the previous one.
 */
using Client.Tests.Resources;
using Engine.Animation;
using Engine.Input;
using Engine.Tests.Assets;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Tweens;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace Client.Tests.UI;

/// <summary>Opens and closes panels whose scripts record the events that they get.</summary>
public sealed class PanelTests : IDisposable
{
    /// <summary>
    /// The function note builds a callback that appends, for example, "map shown" to said. Hiding
    /// and destroying are not recorded, but their callbacks must do the work themselves: a view
    /// stays visible or alive if they do not call Hide or DestroyUIView. "Common" is the layer that
    /// the tests open panels on.
    /// </summary>
    private const string Scripts = """
        UIConst = { UI_LAYERS = { { "Common", 1, 100 }, { "Loading", 2, 900 } } }
        said = {}
        local function note(word)
          return function(view) said[#said + 1] = view.Name .. " " .. word end
        end
        kx = { configs = {}, UIAdapter = { onCreate = note "made", onShow = note "shown", onEscape = note "escape" } }
        function kx.UIAdapter.onHide(view) view:Hide() end
        function kx.UIAdapter.onDestroy(view) KX.AppFacade.uiManager:DestroyUIView(view) end
        """;

    /// <summary>Opens and closes panels at random, also within the callbacks of other panels.</summary>
    private const string RandomRequests = """
        local manager = KX.AppFacade.uiManager
        local names = { "map", "bag", "shop", "kept" }
        local isCalm, depth = false, 0
        manager:InitNoClosedList { "kept" }

        function act()
          depth = depth + 1
          local choice, panels = math.random(15), manager:GetNormalList()
          if choice <= 8 then manager:OpenUIPanel(names[math.random(#names)], math.random(3), math.random(2), "Common")
          elseif choice <= 10 then manager:CloseTopPanel()
          elseif choice == 11 and #panels > 0 then manager:CloseUIPanel(panels[math.random(#panels)], false)
          elseif choice == 12 then manager:HideAllUI()
          elseif choice == 13 then manager:RestoreAllUI()
          elseif choice == 14 then manager:DestroyUIView(panels[math.random(#panels + 1)])
          elseif math.random(4) == 1 then manager:CloseAllUIPanel()
          end
          depth = depth - 1
        end

        function calm(wanted) isCalm = wanted end

        local function actSometimes()
          if not isCalm and depth < 3 and math.random(12) == 1 then act() end
        end

        local adapter = kx.UIAdapter
        adapter.onCreate, adapter.onShow = actSometimes, actSometimes
        function adapter.onHide(view)
          view:Hide()
          actSometimes()
        end
        function adapter.onDestroy(view)
          if math.random(2) == 1 then actSometimes() end
          manager:DestroyUIView(view)
          actSometimes()
        end
        """;

    private readonly BundledGame game = new();

    /// <summary>
    /// Registers the templates before StartPanels runs the scripts. The message box is needed
    /// twice, as a bundled prefab like the panels and as a built-in asset under its own path, and
    /// each registration gets a separate object.
    /// </summary>
    public PanelTests()
    {
        foreach (string name in (ReadOnlySpan<string>)["map", "bag", "shop", "kept", "hud"]) AddPanel(new GameObject(name, new RectTransform()));
        AddPanel(CreateBox());
        game.WithBuiltIn(TestBundles.Template(CreateBox()) with { Name = "InitScene/Prefabs/MessageBox" });
        game.StartPanels(Scripts);
    }

    private static UIManager Panels => AppFacade.uiManager;

    /// <summary>The stack from the bottom up, with hidden panels in brackets.</summary>
    private static string Stack => string.Join(' ', Panels.GetNormalList().Select(static view => view.Transform.LocalScale == Vector3.One ? view.Name : $"({view.Name})"));

    public void Dispose() => game.Dispose();

    [Fact]
    public void Opening_a_panel_can_hide_or_close_the_one_below_and_closing_it_shows_a_hidden_one_again()
    {
        Open("map", GameConst.UI_OPEN_DONOTHING);
        Open("bag", GameConst.UI_OPEN_HIDE);
        Assert.Equal("(map) bag", Stack);
        // The bag is already on top, so this request adds no event to the record below.
        Open("bag", GameConst.UI_OPEN_HIDE);
        Assert.Equal("map made, map shown, bag made, bag shown", Said());

        // The panel that the bag has hidden is closed with it.
        Open("shop", GameConst.UI_OPEN_DESTROY);
        Assert.Equal("shop", Stack);
        Open("map", GameConst.UI_OPEN_HIDE);
        Panels.CloseTopPanel();
        Assert.Equal("shop", Stack);
        // Starts after the events read above. The last "shop shown" comes from closing the map,
        // which had hidden the shop.
        Assert.Equal("shop made, shop shown, map made, map shown, shop shown", Said());

        // The shop is still open here. Requesting it again moves it from below the map to the top
        // instead of adding a second one.
        Open("map", GameConst.UI_OPEN_DONOTHING);
        Open("shop", GameConst.UI_OPEN_DONOTHING);
        Assert.Equal("map shop", Stack);
        Panels.CloseAllUIPanel();
        Assert.Equal("", Stack);
    }

    /// <summary>
    /// The shop is requested while the bag is still being opened, because opening the bag is what
    /// hides or closes the map. The later request has to win, so the shop ends above the bag in
    /// both cases.
    /// </summary>
    [Theory]
    [InlineData(GameConst.UI_OPEN_HIDE, "(map) bag shop")]
    [InlineData(GameConst.UI_OPEN_DESTROY, "bag shop")]
    public void Panel_opened_by_the_hide_or_close_callback_of_another_panel_is_on_top(int openType, string stack)
    {
        // Wraps the callbacks from Scripts. Calling finish first means that the map is already
        // hidden or destroyed when the shop is requested.
        AppFacade.luaManager.DoString("""
            local function replace(finish)
              return function(view)
                finish(view)
                if view.Name == "map" then KX.AppFacade.uiManager:OpenUIPanel("shop", 1, 1, "Common") end
              end
            end
            local adapter = kx.UIAdapter
            adapter.onHide, adapter.onDestroy = replace(adapter.onHide), replace(adapter.onDestroy)
            """);
        Open("map", GameConst.UI_OPEN_DONOTHING);
        Open("bag", openType);
        Assert.Equal(stack, Stack);
    }

    [Fact]
    public void Visible_panels_match_the_stack_after_any_sequence_of_script_requests()
    {
        // Templates that are already loaded always need the same number of frames to open.
        foreach (string name in (ReadOnlySpan<string>)["map", "bag", "shop", "kept"]) Panels.LoadUIItem(GameObject.Find("UICanvas")!.GetOrAddComponent<UIView>(), name);
        var lua = AppFacade.luaManager;
        // Seeds Lua's own generator, which makes the random choices in the script, so that a
        // failing step can be repeated.
        lua.DoString("math.randomseed(1)");
        // Replaces the create, show, hide and destroy callbacks with ones that sometimes send
        // another request. The depth counter lets at most three calls of act nest, which keeps
        // callbacks from triggering each other without end. The script may also pass nil to
        // DestroyUIView, when its random index is one past the end of the list.
        lua.DoString(RandomRequests);
        for (int step = 0; step < 500; step++)
        {
            lua.DoString("calm(false) act()");
            // Every third step runs no frame, so its request and the next one fall into the same
            // frame.
            if (step % 3 > 0) BundledGame.Run();
            if (step % 5 > 0) continue;

            // Brings the game to rest before the checks: calm stops the callbacks from sending
            // requests, RestoreAllUI undoes a HideAllUI that may still be in force, and the frames
            // below let pending requests finish. Without this, a hidden top panel would not be an
            // error.
            lua.DoString("calm(true) KX.AppFacade.uiManager:RestoreAllUI()");
            BundledGame.Run(8);
            var panels = Panels.GetNormalList();
            string state = $"step {step}: {Stack}";
            // A destroyed panel converts to false, so this finds dead entries as well as two
            // panels with the same name.
            Assert.True(panels.TrueForAll(static panel => panel) && panels.DistinctBy(static panel => panel.Name).Count() == panels.Count, state);
            Assert.True(panels.Count == 0 || panels[^1].IsVisible, state);
            var layer = GameObject.Find("UICanvas/Common")?.Transform;
            // Collects what a player would see, from the scene instead of the manager's list:
            // active children of the layer at full scale. A missing layer counts as having no
            // children.
            var seen = Enumerable.Range(0, layer?.ChildCount ?? 0).Select(i => layer!.GetChild(i).GameObject).Where(static part => part.ActiveSelf && part.Transform.LocalScale == Vector3.One).ToArray();
            Assert.True(seen.ToHashSet().SetEquals(panels.Where(static panel => panel.IsVisible).Select(static panel => panel.GameObject)), $"{state}, seen are {string.Join(' ', seen.Select(static part => part.Name))}");
            // Of the visible siblings, the last one has to be the top panel, so the order in the
            // scene must agree with the order in the list.
            Assert.True(panels.Count == 0 || seen[^1] == panels[^1].GameObject, $"{state}: another one lies over the top");
            // Only multiples of 5 get this far, so the stack is emptied at every twentieth step.
            if (step % 4 > 0) continue;

            // A panel shows the one that it hid, even if scripts remove it without closing it.
            while (panels.Count > 0)
            {
                // Steps 20 and 60 close the panels, while steps 0 and 40 destroy them directly.
                // The loop does not fetch the list again, so it ends only because the manager
                // removes panels from this same list.
                if (step % 8 > 0) Panels.CloseTopPanel();
                else Panels.DestroyUIView(panels[^1]);
                Assert.True(panels.Count == 0 || panels[^1].IsVisible, $"{state}, then {Stack}");
            }
        }
    }

    [Fact]
    public void Fixed_panel_requested_twice_opens_once_and_gets_the_escape_key_before_other_panels()
    {
        // The three asynchronous requests are sent without running a frame in between, so the
        // second one for the hud arrives before the test has let the first one finish.
        Panels.OpenUIPanel("map", GameConst.UI_OPEN_DONOTHING, GameConst.UI_LOAD_ASYNC, "Common");
        Panels.OpenUIPanel("hud", GameConst.UI_OPEN_FIXED, GameConst.UI_LOAD_ASYNC, "Common");
        Panels.OpenUIPanel("hud", GameConst.UI_OPEN_FIXED, GameConst.UI_LOAD_ASYNC, "Common");
        Assert.True(TemporaryGame.RunUntil(static () => GameObject.Find("UICanvas/Common/hud") && GameObject.Find("UICanvas/Common/map")));
        // Regardless of which was loaded first.
        Assert.Equal(["hud made", "hud shown", "map made", "map shown"], Said().Split(", ").Order());

        Press(Key.Escape);
        // With the fixed panel gone, the next escape key has to reach the map.
        Panels.CloseUIPanel(GameObject.Find("UICanvas/Common/hud")!.GetComponent<UIView>(), false);
        Press(Key.Escape);
        Assert.Equal("hud escape, map escape", Said());
    }

    [Fact]
    public void Panel_configured_to_stay_loaded_is_deactivated_when_closed_and_reused_when_reopened()
    {
        AppFacade.luaManager.DoString("KX.AppFacade.uiManager:InitNoClosedList { 'bag' }");
        Open("bag", GameConst.UI_OPEN_DONOTHING);
        var bag = Panels.GetNormalListLast();
        Panels.CloseTopPanel();
        BundledGame.Run();
        // The closed panel still exists but is inactive, which is what allows the same view to be
        // returned below.
        Assert.False(bag!.GameObject.ActiveInHierarchy);

        Open("bag", GameConst.UI_OPEN_DONOTHING);
        Assert.Same(bag, Panels.GetNormalListLast());
        Open("map", GameConst.UI_OPEN_DONOTHING);
        Open("bag", GameConst.UI_OPEN_DONOTHING);
        Assert.Equal("map bag", Stack);
        // Reopening the closed bag reports "made" and "shown" again although the view is reused.
        // Raising it from below the map, while it is still open, reports only "shown".
        Assert.Equal("bag made, bag shown, bag made, bag shown, map made, map shown, bag shown", Said());
    }

    [Fact]
    public void Panel_brought_to_front_covers_a_reopened_one_that_was_closed_when_the_sorting_orders_were_renumbered()
    {
        AppFacade.luaManager.DoString("KX.AppFacade.uiManager:InitNoClosedList { 'bag' }");
        var bag = OpenWithCanvas("bag");
        var map = OpenWithCanvas("map");
        while (bag.SortingOrder < GameConst.HIGHEST_PANEL_DEPTH - 5) Panels.AdjustUIPanelDepth("bag");
        // At this point the bag's sorting order is within five of the highest. Closing it takes it
        // out of the list, so raising the map next renumbers the orders without it. The reopened
        // bag must not cover the map because of its earlier, high order.
        Panels.CloseUIPanel(bag.GetComponent<UIView>(), false);
        Panels.AdjustUIPanelDepth("map");
        Open("bag", GameConst.UI_OPEN_DONOTHING);
        Panels.AdjustUIPanelDepth("map");
        Assert.True(map.SortingOrder > bag.SortingOrder, $"{map.SortingOrder}, {bag.SortingOrder}");

        static Canvas OpenWithCanvas(string name)
        {
            Open(name, GameConst.UI_OPEN_DONOTHING);
            return Panels.GetNormalListLast()!.GameObject.AddComponent<Canvas>();
        }
    }

    [Fact]
    public void Panel_that_can_not_be_opened_is_reported_and_blocks_no_other()
    {
        // Four requests fail for different reasons: the hud is already open as a fixed panel, the
        // layer "Nowhere" is not in UI_LAYERS, and "nothing" has no template, first on opening and
        // then on the retry. The bag is requested between them to show that the manager still
        // works.
        Open("hud", GameConst.UI_OPEN_FIXED);
        Open("hud", GameConst.UI_OPEN_DONOTHING);
        Panels.OpenUIPanel("map", GameConst.UI_OPEN_DONOTHING, GameConst.UI_LOAD_SYNC, "Nowhere");
        Open("bag", GameConst.UI_OPEN_DONOTHING);
        Open("nothing", GameConst.UI_OPEN_HIDE);
        // The bag has no brackets: the failed request would have hidden it, but must leave it
        // visible.
        Assert.Equal("bag", Stack);

        // Another try fails in the same way.
        Click(Boxes().Last(), "RButton");
        BundledGame.Run();
        // The first word of each text is the panel's name. The failed retry puts up a new box in
        // place of the answered one, so there are still two. The hud gets no box, only a logged
        // error.
        Assert.Equal(["map", "nothing"], Boxes().Select(static box => box.msgBoxInfo.content.Split(' ')[0]));
        Assert.Contains("fixedList contain this panel hud", game.Errors);
        Assert.Contains(game.Errors, static error => error.Contains("no panel nothing"));
        Assert.Contains(game.Errors, static error => error.Contains("no layer Nowhere"));
    }

    /// <summary>
    /// The expression nameof yields only the last part, such as "PathAnimation", so the manager has
    /// to find the type without its namespace.
    /// </summary>
    [Theory]
    [InlineData(nameof(View))]
    [InlineData(nameof(global::Addons.Tweens.PathAnimation))]
    [InlineData(nameof(Engine.Rendering.Camera))]
    public void Scripts_can_add_components_of_client_add_ons_and_engine_by_name(string name)
    {
        var owner = new GameObject("owner");
        AppFacade.uiManager.AddComponent(name, owner);
        Assert.Contains(owner.Components, component => component.GetType().Name == name);
    }

    [Fact]
    public void Each_of_several_message_boxes_completes_its_own_request()
    {
        var first = Panels.WaitMessageBox("", "Leave?", "Stay", "Leave");
        var second = Panels.WaitMessageBox("", "Sure?", "Yes");
        Assert.True(TemporaryGame.RunUntil(static () => Boxes().Count == 2));
        var boxes = Boxes();
        // Answers the second box first, to show that the first request stays open. The second box
        // has a single button, which is RButton, and a click on it completes the request with both
        // flags false.
        Click(boxes[1], "RButton");
        Assert.Equal((false, true, false, false), (first.isDone, second.isDone, second.isLeftButtonClicked, second.isRightButtonClicked));
        Click(boxes[0], "LButton");
        Assert.Equal((true, true, false), (first.isDone, first.isLeftButtonClicked, first.isRightButtonClicked));
        BundledGame.Run();
        // An answered box is gone only after another frame has run, hence the call above.
        Assert.Empty(Boxes());
    }

    [Fact]
    public void Message_box_that_is_closed_without_an_answer_completes_its_request()
    {
        var request = Panels.WaitMessageBox("", "Leave?", "Stay", "Leave");
        Assert.True(TemporaryGame.RunUntil(static () => Boxes().Count == 1));
        Panels.CloseAllUIPanel();
        BundledGame.Run();
        // Both flags stay false, so a script that waits for isDone continues without mistaking the
        // closing for a choice.
        Assert.Equal((true, false, false), (request.isDone, request.isLeftButtonClicked, request.isRightButtonClicked));
    }

    [Fact]
    public void Message_box_countdown_triggers_its_button_once_and_pauses_while_hidden()
    {
        int pressed = 0, escaped = 0;
        var info = MessageBoxInfo.GetMessageInfo("", "", "OK", _ => pressed++, _ => escaped++);
        info.autoDelayTimes = 2;
        Panels.ShowMessageBox(info);
        Assert.True(TemporaryGame.RunUntil(static () => Boxes().Count == 1));
        var box = Boxes()[0];
        // Sets the content again so that the countdown starts afresh. Otherwise the frames spent
        // on waiting for the box could already have changed the number in the label.
        box.SetMessageBoxInfo(info);
        Assert.Equal("OK(2)", box.Transform.Find("Panel/Grid/RButton/RLabel")!.GetComponent<Label>()!.Text);
        Press(Key.Escape);
        // The countdown pauses while the box is hidden.
        Panels.HideAllUI();
        // Thirty frames of 0.1 seconds make 3 seconds, more than the countdown of 2, so a
        // countdown that went on while hidden would have pressed the button.
        BundledGame.Run(30, seconds: 0.1);
        Assert.Equal((0, 1), (pressed, escaped));
        Panels.RestoreAllUI();
        BundledGame.Run(30, seconds: 0.1);
        // The button's callback leaves the box open, so this also shows that an expired countdown
        // does not fire again in the remaining second.
        Assert.Equal((1, 1), (pressed, escaped));

        // When the content is set again, the countdown restarts.
        box.SetMessageBoxInfo(info);
        BundledGame.Run(30, seconds: 0.1);
        Assert.Equal(2, pressed);
    }

    [Fact]
    public void Reused_damage_number_plays_its_animation_again()
    {
        var part = new GameObject("number", typeof(RectTransform)).Transform;
        part.SetParent(GameObject.Find("UICanvas")!.Transform, keepWorldPlacement: false);
        var clip = part.GameObject.AddComponent<ClipPlayer>();
        clip.DefaultClip = new AnimationClip(0.2f, [], []) { Name = "rise" };
        var number = part.GameObject.AddComponent<DamageNumberItem>();
        using var info = (LuaTable)AppFacade.luaManager.DoString("return { damageStr = '7' }")![0]!;
        // The second round starts after the clip has run out, which is the state of a reused
        // number. Play returns the length of the clip, 0.2 seconds.
        for (int i = 0; i < 2; i++)
        {
            Assert.Equal(0.2f, number.Play(info));
            Assert.True(clip.IsPlaying);
            BundledGame.Run(20);
            Assert.False(clip.IsPlaying);
        }
    }

    [Fact]
    public void Message_box_ignores_a_key_pressed_right_after_it_appears()
    {
        new GameObject("Events").AddComponent<EventSystem>();
        int pressed = 0;
        var box = MessageBox.Open(MessageBoxInfo.GetMessageInfo("", "", "Quit", null, "Try again", _ => pressed++, null));
        // Three frames are too short for the box to accept keys, so the press must neither run the
        // callback nor close the box.
        BundledGame.Run(3);
        Press(Key.Space);
        Assert.Equal((true, 0), (MessageBox.IsAnyOpen, pressed));
        EngineObject.DestroyNow(box.GameObject);
    }

    /// <summary><see cref="MessageBox.Open"/> adds a box to the root canvas, not to a layer, for example to report a damaged panel.</summary>
    [Fact]
    public void Message_box_on_the_root_canvas_gets_key_presses_instead_of_the_open_panel()
    {
        new GameObject("Events").AddComponent<EventSystem>();
        Open("bag", GameConst.UI_OPEN_DONOTHING);
        int pressed = 0, escaped = 0;
        var box = MessageBox.Open(MessageBoxInfo.GetMessageInfo("", "", "Quit", null, "Try again", _ => pressed++, _ => escaped++));
        // Waits in real time until the box accepts keys, since it ignores those pressed right
        // after it appears.
        for (double end = Time.RealTime + 0.6; Time.RealTime < end;) BundledGame.Run();
        Press(Key.Return);
        Press(Key.Escape);
        // Return triggers the right button and escape the last callback. The record has no "bag
        // escape", which proves that the panel below did not get the key.
        Assert.Equal((1, 1, "bag made, bag shown"), (pressed, escaped, Said()));
        EngineObject.DestroyNow(box.GameObject);
        // In this frame, the key that closed the box still belongs to it.
        Assert.True(MessageBox.IsAnyOpen);
        BundledGame.Run();
        Assert.False(MessageBox.IsAnyOpen);
    }

    /// <summary>
    /// Loads synchronously and runs one frame, so that callers can check the stack or the events
    /// right away.
    /// </summary>
    private static void Open(string name, int openType)
    {
        Panels.OpenUIPanel(name, openType, GameConst.UI_LOAD_SYNC, "Common");
        BundledGame.Run();
    }

    /// <summary>
    /// Joins the events in the order in which they came and replaces the table with an empty one.
    /// With no events, the result is an empty string.
    /// </summary>
    private static string Said() => (string)AppFacade.luaManager.DoString("local all = table.concat(said, ', ') said = {} return all")![0]!;

    /// <summary>
    /// Runs a frame after the press and another after the release, so the game sees the two as
    /// separate changes. A call therefore takes two frames.
    /// </summary>
    private static void Press(Key key)
    {
        InputFeed.Press(key);
        BundledGame.Run();
        InputFeed.Release(key);
        BundledGame.Run();
    }

    [Fact]
    public void Pooled_part_keeps_nothing_of_its_previous_user()
    {
        _ = new GameObject(GameConst.ROOT_3D_CANVAS_NAME, typeof(RectTransform), typeof(Canvas));
        Panels.InitUIPool();
        var template = new GameObject("plate", new RectTransform());
        template.AddComponent<TopLogo>();
        // Keeps the tween from starting when a part is spawned, so that it runs only after the
        // call of Play below.
        template.AddComponent<ScaleTween>().playOnEnable = false;
        Panels.CacheItem("plate", template, 1);
        int finished = 0;
        for (int use = 0; use < 2; use++)
        {
            var part = Panels.SpawnItem("plate", Panels.ui3DRoot.Transform)!;
            // These 6 seconds matter in the second round: a tween or callback left over from the
            // first use would have time to finish and raise the counter.
            BundledGame.Run(60, seconds: 0.1);
            Assert.Equal(0, finished);
            var (plate, tween) = (part.GetComponent<TopLogo>()!, part.GetComponent<ScaleTween>()!);
            plate.Init(null, false);
            tween.actionFinished = () => finished++;
            tween.Play();
            // Two frames leave the tween unfinished, so the part returns to the pool in the middle
            // of its animation.
            BundledGame.Run(2);
            Panels.DespawnItem(part);
            // Despawning must also take the part off this shared list, or an unused part would
            // still be sorted.
            Assert.DoesNotContain(plate, TopLogoDepthSort.instance.topLogoList);
        }
    }

    [Fact]
    public void Input_field_selected_by_the_answer_to_a_message_box_keeps_the_focus_until_it_is_disabled()
    {
        var events = new GameObject("Events").AddComponent<EventSystem>();
        var field = new GameObject("field", typeof(RectTransform)).AddComponent<UIInputField>();
        int deselected = 0;
        field.actionDeselect = () => deselected++;
        // The callback selects the field while the box is still there, because Destroy takes
        // effect only later. The removal of the box must not clear this newer selection.
        var box = MessageBox.Open(MessageBoxInfo.GetMessageInfo("", "This name is taken", "OK", view =>
        {
            EngineObject.Destroy(view.GameObject);
            events.Select(field.GameObject);
        }));
        // Something is selected once the box takes the focus, and only then can Return answer it.
        Assert.True(TemporaryGame.RunUntil(() => events.Selected));
        Press(Key.Return);
        BundledGame.Run(2);
        Assert.Equal((false, field.GameObject), ((bool)box, events.Selected));

        field.GameObject.SetActive(false);
        // A count of exactly one shows that the field was not deselected earlier, when the box
        // went away.
        Assert.Equal((1, null), (deselected, events.Selected));
    }

    /// <summary>
    /// Searches the whole canvas, so it finds boxes on layers as well as those directly on the
    /// root. Callers rely on the order of the result when they pick a box by index.
    /// </summary>
    private static List<MessageBox> Boxes()
    {
        var boxes = new List<MessageBox>();
        GameObject.Find("UICanvas")!.GetComponentsInChildren(boxes);
        return boxes;
    }

    /// <summary>
    /// Calls the button's handler directly, without input, focus or a frame. It throws if the
    /// button is missing or has no handler yet.
    /// </summary>
    private static void Click(MessageBox box, string button) => box.Transform.Find($"Panel/Grid/{button}")!.GetComponent<UIButton>()!.actionClick!();

    private static GameObject CreateBox()
    {
        var box = new GameObject("MessageBox", new RectTransform());
        foreach (string path in (ReadOnlySpan<string>)["Panel/Title/TitleBG/TitleLabel", "Panel/ContentLabel", "Panel/Grid/LButton/LLabel", "Panel/Grid/RButton/RLabel", "Mask"])
        {
            var at = box.Transform;
            // Reuses parts that an earlier path has made. The path to RLabel, for example, finds
            // Panel and Grid and adds only RButton and RLabel.
            foreach (string name in path.Split('/')) at = at.Find(name) ?? AddPart(name, at);
        }

        return box;
    }

    private static Transform AddPart(string name, Transform parent)
    {
        var part = new GameObject(name, new RectTransform());
        part.Transform.AttachInactive(parent);
        // The name decides the component: "LLabel" gets a label, while everything else gets a
        // button, even plain containers such as Grid.
        if (name.EndsWith("Label", StringComparison.Ordinal)) part.AddComponent<Label>();
        else part.AddComponent<UIButton>();
        return part.Transform;
    }

    /// <summary>
    /// The template's name becomes part of the asset path, so a request for "map" finds
    /// "GUI/prefabs/map.prefab". A new panel for a test needs a template registered here.
    /// </summary>
    private void AddPanel(GameObject template) => game.With($"GUI/prefabs/{template.Name}.prefab", null, TestBundles.Template(template));
}
