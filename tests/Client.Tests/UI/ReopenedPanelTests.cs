/*
 * Checks that a panel works the same at each of ten openings, whether the UI manager keeps it or
 * creates it again. The constructor packs a panel template and two sprites into the bundles of a
 * test game and then starts the Lua script, whose onCreate wires up the slot, the list and two
 * icon rows. The test opens the panel through the manager, clicks, reads the list and the icons,
 * and closes it. Lua and C# share the global table "said", which records the clicks.
 */
using Client.Tests.Resources;
using Engine.Assets;
using Engine.Graphics;
using Engine.Tests.Assets;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Velmora.Panel;

namespace Client.Tests.UI;

/// <summary>Tests a panel that is opened and closed ten times, and either kept in memory or created again each time.</summary>
public sealed class ReopenedPanelTests : IDisposable
{
    /// <summary>
    /// The loop loads sprites into both images three times and swaps them at each turn. In turn 1
    /// the row gets icons[(1 + 1) % 2 + 1], the sword, and the copy gets the shield; turn 2
    /// exchanges them, and turn 3 ends with sword and shield again. An image left with the result
    /// of turn 2 would fail the test.
    /// </summary>
    private const string Scripts = """
        UIConst = { UI_LAYERS = { { "Common", 1, 100 } } }
        local manager = KX.AppFacade.uiManager
        local icons = { "sword", "shield" }
        said, kx = {}, { configs = {}, UIAdapter = {} }
        function kx.UIAdapter.onCreate(view)
          local slot = view.Transform:Find "Slot":GetComponent(Velmora.Panel.SkillSlot)
          slot:SetSlotInfo(1, true, false)
          slot.actionUseSkill = function() said[#said + 1] = "struck" end
          local list = view.Transform:Find "List/Content":GetComponent(KX.Utility.GridAndLoop)
          list.onInitializeItem = function(cell, _, entry) cell:GetComponent(Label).Text = tostring(entry) end
          list:SetMinMaxIndex(0, 100)
          list:RefreshChildData()
          manager:CacheItem("row", view.Transform:Find "row".GameObject, 1)
          local row = manager:SpawnItem("row", view.Transform).Transform
          local copy = manager:InsObj(row.GameObject).Transform
          copy:SetParent(view.Transform, false)
          for turn = 1, 3 do
            for i, one in ipairs { row, copy } do manager:LoadSprite(one:GetComponent(Image), "icons", icons[(turn + i) % 2 + 1]) end
          end
          row.GameObject.Name, copy.GameObject.Name = "First", "Second"
        end
        function kx.UIAdapter.onShow() end
        function kx.UIAdapter.onDestroy(view) manager:DestroyUIView(view) end
        """;

    private readonly BundledGame game = new();

    /// <summary>
    /// The bundles are registered before StartPanels, and the pool is set up last because Panels
    /// reads the manager of the started game.
    /// </summary>
    public ReopenedPanelTests()
    {
        game.With("GUI/prefabs/bag.prefab", null, TestBundles.Template(CreatePanel()));
        game.With("GUI/atlas/icons", null, CreateSprite("sword"), CreateSprite("shield"));
        game.StartPanels(Scripts);
        Panels.InitUIPool();
    }

    private static UIManager Panels => AppFacade.uiManager;

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_reopened_panel_responds_to_clicks_and_shows_its_list_and_sprites(bool isKept)
    {
        if (isKept) AppFacade.luaManager.DoString("KX.AppFacade.uiManager:InitNoClosedList { 'bag' }");
        for (int life = 0; life < 10; life++)
        {
            Panels.OpenUIPanel("bag", GameConst.UI_OPEN_DONOTHING, GameConst.UI_LOAD_SYNC, "Common");
            BundledGame.Run(2);
            var panel = Panels.GetNormalListLast()!.Transform;
            Assert.True(panel.GameObject.ActiveInHierarchy);
            Assert.Equal((new Vector2(24, 0), Vector2.Zero), (PlaceOf(panel), PlaceOf(panel.Find("Slot")!)));

            var slot = panel.Find("Slot")!.GameObject;
            UIEvents.Send(slot, EventKind.PointerDown, new PointerEvent());
            UIEvents.Send(slot, EventKind.PointerUp, new PointerEvent());
            // Emptying the table after reading it makes each opening count its own clicks. A
            // handler that ran twice would give "struck, struck".
            Assert.Equal("struck", AppFacade.luaManager.DoString("local all = table.concat(said, ', ') said = {} return all")![0]);

            // The field accepts only digits.
            Assert.Equal('\0', panel.Find("Amount")!.GetComponent<UIItemSplitField>()!.ValidateInput?.Invoke("1", 1, 'x'));

            var content = (RectTransform)panel.Find("List/Content")!;
            // A kept list stays where the previous openings scrolled it, three entries further
            // each time, so at life 4 it begins with 12. A new panel begins with 0.
            Assert.Equal($"{(isKept ? life * 3 : 0)}", FindEntry(content));

            Assert.Equal(("sword", "shield"), (IconOf("First"), IconOf("Second")));
            // The sprite of the copy stays loaded when the row is destroyed.
            EngineObject.DestroyNow(panel.Find("First")!.GameObject);
            BundledGame.Sweep();
            Assert.Equal("shield", IconOf("Second"));
            // Both rows are gone before closing, so the next opening of a kept panel must supply
            // new ones, and Find can't return an old copy.
            EngineObject.DestroyNow(panel.Find("Second")!.GameObject);

            Panels.CloseTopPanel();
            BundledGame.Run();
            // Moves the closed list by three cells of 50, which the next opening has to show.
            if (isKept) content.AnchoredPosition += new Vector2(0, 3 * 50);

            static Vector2 PlaceOf(Transform part) => ((RectTransform)part).AnchoredPosition;

            string? IconOf(string row) => panel.Find(row)!.GetComponent<Image>()!.Sprite.OrNull()?.Name;
        }

        static string FindEntry(RectTransform content)
        {
            // The list begins in the middle of the view.
            var place = new Vector2(1, -1);
            // Cells with a scale other than one are skipped. Single also fails if no cell or two
            // overlapping ones lie at the place.
            return Enumerable.Range(0, content.ChildCount).Select(content.GetChild).OfType<RectTransform>()
                .Single(cell => cell.LocalScale == Vector3.One && cell.RectIn(content.Parent!).Contains(place)).GetComponent<Label>()!.Text;
        }
    }

    private static GameObject CreatePanel()
    {
        // The template was saved as inactive.
        var side = new Vector2(0, 0.5f);
        var panel = new GameObject("bag", new RectTransform { AnchorMin = side, AnchorMax = side, AnchoredPosition = new Vector2(24, 0) });
        panel.SetActive(false);
        var slot = (RectTransform)Add(panel, "Slot", typeof(UIButton), typeof(SkillSlot)).Transform;
        (slot.AnchorMin, slot.AnchorMax) = (side, side);
        Add(panel, "row", typeof(Image));
        Add(panel, "Amount", typeof(UIItemSplitField));
        var list = Add(panel, "List", typeof(ScrollView));
        ((RectTransform)list.Transform).SizeDelta = new Vector2(200);
        var content = (RectTransform)Add(list, "Content", typeof(GridAndLoop)).Transform;
        (list.GetComponent<ScrollView>()!.Content, list.GetComponent<ScrollView>()!.MovementType) = (content, MovementType.Unrestricted);
        content.GetComponent<GridAndLoop>()!.cell_y = 50;
        // Eight cells of 50 are 400 high, twice the view, and have to serve all 101 entries from 0
        // to 100.
        for (int i = 0; i < 8; i++) ((RectTransform)Add(content.GameObject, "Cell", typeof(Label)).Transform).SizeDelta = new Vector2(100, 50);
        return panel;
    }

    private static GameObject Add(GameObject parent, string name, params Type[] components)
    {
        var part = new GameObject(name, new RectTransform());
        foreach (var component in components) part.AddComponent(component);
        part.Transform.AttachInactive(parent.Transform);
        return part;
    }

    private static PackedAsset CreateSprite(string name)
    {
        var packed = new AssetWriter();
        // Find gives the codec registered for "sprite", so the kind named here and the one passed
        // to Create must agree.
        AssetKinds.Find("sprite")!.EncodeAny(new Sprite(new Texture2D(4, 4), new Rect(0, 0, 4, 4), default), packed);
        return PackedAsset.Create(name, "sprite", packed.Data.Written);
    }
}
