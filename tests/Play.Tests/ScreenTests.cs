namespace Play.Tests;

/// <summary>The panels of the interface, by pointer and by keys.</summary>
public sealed class ScreenTests(SampleGame game) : IClassFixture<SampleGame>
{
    private const string Bag = "Common/bag_panel/Panel", Book = "Common/book_panel/Panel", Bread = "require('game.bag').count 'honey_bread'";

    /// <summary>
    /// Lua: "words" returns all texts within an element; with "isCopied" without the content of lists, since a copied list is empty. "listOf"
    /// returns the first list within an element, or nil. "fits" tells whether a panel fits into the window.
    /// </summary>
    private const string Reader = """
        function words(part, isCopied)
          if not part.GameObject.ActiveSelf or part.LocalScale.X == 0 then return '' end
          local label = part:GetComponent(Label)
          local all = label and label.Text or ''
          if isCopied and (part:GetComponent(ScrollView) or part:GetComponent(KX.Utility.UIScrollSelect)) then return all end
          for i = 0, part.ChildCount - 1 do all = all .. '|' .. words(part:GetChild(i), isCopied) end
          return all
        end
        function listOf(part)
          local list = part.GameObject.ActiveSelf and part:GetComponent(ScrollView)
          for i = 0, part.ChildCount - 1 do list = list or listOf(part:GetChild(i)) end
          return list or nil
        end
        function fits(panel)
          local part = panel:Find 'Panel'
          local rect, screen = (part or panel):RectIn(panel), panel.Rect
          return rect.X >= screen.X and rect.Y >= screen.Y and rect.XMax <= screen.XMax and rect.YMax <= screen.YMax
        end
        """;

    /// <summary>
    /// Lua: "covered" finds a HUD button whose centre is covered by another one. Returns "none" if there isn't any, or "too few" if buttons are
    /// missing.
    /// </summary>
    private const string Covered = """
        function covered()
          local buttons = {}
          local function collect(from)
            for i = 0, from.ChildCount - 1 do
              local part = from:GetChild(i)
              if part.GameObject.ActiveInHierarchy then
                if part:GetComponent(UIButton) then buttons[#buttons + 1] = part end
                collect(part)
              end
            end
          end
          collect(GameObject.Find('UICanvas').Transform:Find 'World')
          for _, part in ipairs(buttons) do
            local middle = KX.AppFacade.uiManager.uiCamera:WorldToScreenPoint(part:TransformPoint(Vector3(part.Rect.X + part.Rect.Width / 2, part.Rect.Y + part.Rect.Height / 2, 0)))
            for _, other in ipairs(buttons) do
              if not part:IsChildOf(other) and other:ContainsScreenPoint(Vector2(middle.X, middle.Y)) then return part.Name .. ' under ' .. other.Name end
            end
          end
          return #buttons > 8 and 'none' or 'too few'
        end
        """;

    [Fact]
    public void No_button_of_the_HUD_covers_another()
    {
        using var una = new RunningClient(game, "una");
        GameFlowTests.ReachTitle(una);
        GameFlowTests.Enter(una, "Una");
        una.Ask(Covered.ReplaceLineEndings(" "));
        foreach (string shape in (ReadOnlySpan<string>)["667, 375", "640, 400", "640, 480", "375, 667"])
        {
            una.Ask($"Screen.SetSize({shape}, false)");
            foreach (string hand in (ReadOnlySpan<string>)["InputFeed.TouchDown(1, Vector2(300, 200)) InputFeed.TouchUp(1)", "InputFeed.MoveMouse(Mouse.Position + Vector2(3, 0))"])
            {
                una.Ask(hand);
                una.WaitFrames(5);
                una.WaitUntil("covered() == 'none'");
            }
        }

        una.Quit();
    }

    [Fact]
    public void Players_can_drop_items_assign_skills_and_change_weapons_and_reopened_panels_show_the_same_texts()
    {
        using var ada = new RunningClient(game, "ada");
        GameFlowTests.ReachTitle(ada);
        GameFlowTests.Enter(ada, "Ada");
        ada.Press("B");
        ada.Read($"{Bag}/Chosen/Name", "Honey Bread");
        ada.SaveScreenshot("14 bag");
        ada.Click($"{Bag}/Chosen/LayDown");
        ada.Click("Common/count_panel/Panel/Amount/Less");
        ada.SaveScreenshot("15 count");
        ada.Click("Common/count_panel/Panel/Done");
        ada.WaitUntil($"{Bread} == 1");
        ada.Press("B");
        ada.Miss(Bag);

        // A skill that is dragged to a quick slot is swapped with the one there, and used by that key from then on.
        // After a won fight, the tutorial points at the book.
        ada.Ask("require('core.settings').set('learned', 'bag bread fight')");
        ada.See("World/guide_panel/Ring");
        ada.SaveScreenshot("16 guide");
        ada.Press("K");
        ada.Drag($"{Book}/Skills/Content/moths/Picture", $"{Book}/Chosen/Slots/Slot6");
        ada.WaitUntil("require('game.skills').equipped[6] == 'moths' and require('game.skills').equipped[2] == 'heron'");
        ada.SaveScreenshot("17 book");
        ada.Press("Escape");
        ada.Press("Digit6");
        ada.WaitUntil("require('game.fight').remainingCooldown(require('game.combat_config').skills.moths) > 0");

        // He can pick up the items that he has laid down, after going away.
        ada.Ask("loaf = require('game.hero').place()");
        ada.HoldKeyUntil("S", $"{Bread} == 1 and Vector3.Distance(require('game.hero').place(), loaf) > 4");
        ada.WalkTo("loaf");
        ada.WaitUntil($"{Bread} == 3");

        // The smith's preview. The axe is chosen by keys alone.
        ada.Ask("require('ui.panels').open 'smith_panel'");
        ada.See("Common/smith_panel");
        ada.Press("Right");
        ada.Read("Common/smith_panel/Choice/Take/Text", "Take the axe");
        ada.SaveScreenshot("18 smith");
        ada.Press("Return");
        ada.WaitUntil("require('game.hero').body.weaponsInfo[1].modelId == 402");
        ada.Miss("Common/smith_panel");

        ada.Ask("Screen.SetSize(375, 667, false)");
        foreach (string panel in (ReadOnlySpan<string>)["bag", "book", "smith", "menu", "settings", "keys", "paint"]) OpenAgain(ada, $"require('ui.panels').open '{panel}_panel'");
        OpenAgain(ada, "require('ui.count_panel').ask('Honey Bread', 3, print)");
        OpenAgain(ada, "require('ui.lock_panel').ask({ 4, 0, 7 }, print)");
        Assert.DoesNotContain("LuaException", ada.Log);
        ada.Quit();
    }

    /// <summary>
    /// Closes a panel during a drag of its list and opens it again. Asserts that the panel and a copy of it show the same texts as before.
    /// </summary>
    /// <param name="open">Lua that opens the panel.</param>
    private static void OpenAgain(RunningClient player, string open)
    {
        player.Ask(Reader.ReplaceLineEndings(" "));
        // Panels name keys unless the last input was by touch, as it is after the first drag.
        player.Ask("InputFeed.TouchDown(1, Vector2(5, 5)) InputFeed.TouchUp(1)");
        player.WaitFrames(2);
        for (int life = 0; life < 2; life++)
        {
            player.Ask(open);
            player.WaitFrames(life == 0 ? 20 : 2);
            player.Ask("panel = KX.AppFacade.uiManager:GetNormalListLast().Transform");
            if (life == 0) player.Ask("first = words(panel)");
            player.WaitUntil("words(panel) == first and fits(panel)");

            player.Ask("copy = KX.AppFacade.uiManager:InsObj(panel.GameObject).Transform; copy:SetParent(panel.Parent, false)");
            player.WaitFrames(2);
            player.WaitUntil("words(copy, true) == words(panel, true)");
            player.Ask("GameObject.Destroy(copy.GameObject)");

            player.Ask("list = listOf(panel)");
            if (player.Ask("list ~= nil") == "true")
            {
                player.Ask("point = KX.AppFacade.uiManager.uiCamera:WorldToScreenPoint(list.Transform.Position); InputFeed.TouchDown(1, Vector2(point.X, point.Y))");
                player.WaitFrames(2);
                player.Ask("InputFeed.TouchMove(1, Vector2(point.X, point.Y + 40))");
                player.WaitFrames(2);
            }

            player.Ask("require('ui.panels').close(panel:GetComponent(KX.Core.LuaUIView))");
            player.WaitUntil("not alive(panel)");
            player.Ask("if list then InputFeed.TouchUp(1) end");
            player.WaitFrames(2);
        }
    }
}
