namespace Play.Tests;

/// <summary>The screens that one opens in the valley, by pointer and by keys.</summary>
public sealed class ScreenTests(SampleGame game) : IClassFixture<SampleGame>
{
    private const string Bag = "Common/bag_panel/Panel", Book = "Common/book_panel/Panel", Bread = "require('game.bag').count 'honey_bread'";

    [Fact]
    public void What_lies_in_bag_and_book_is_given_away_and_put_at_hand()
    {
        using var ada = new Player(game, "ada");
        RoadTests.ReachTitle(ada);
        RoadTests.Enter(ada, "Ada");
        ada.Press("B");
        ada.Read($"{Bag}/Chosen/Name", "Honey Bread");
        ada.Picture("14 bag");
        ada.Click($"{Bag}/Chosen/LayDown");
        ada.Click("Common/count_panel/Panel/Amount/Less");
        ada.Picture("15 count");
        ada.Click("Common/count_panel/Panel/Done");
        ada.WaitUntil($"{Bread} == 1");
        ada.Press("B");
        ada.Miss(Bag);

        // A dragged skill changes places with the one that was there, and is used by that key from now on.
        // Who has won a fight is shown the book.
        ada.Ask("require('core.settings').set('learned', 'bag bread fight')");
        ada.See("World/guide_panel/Ring");
        ada.Picture("16 guide");
        ada.Press("K");
        ada.Drag($"{Book}/Skills/Content/moths/Picture", $"{Book}/Chosen/Slots/Slot6");
        ada.WaitUntil("require('game.skills').worn[6] == 'moths' and require('game.skills').worn[2] == 'heron'");
        ada.Picture("17 book");
        ada.Press("Escape");
        ada.Press("Digit6");
        ada.WaitUntil("require('game.fight').wait(require('game.numbers').skills.moths) > 0");

        // Whoever goes away and comes back may take up what he has laid down.
        ada.Ask("loaf = require('game.hero').place()");
        ada.Walk("S", $"{Bread} == 1 and Vector3.Distance(require('game.hero').place(), loaf) > 4");
        ada.Walk("W", $"{Bread} == 3");

        // The smith shows his blades in a smaller picture. The axe is taken by keys alone.
        ada.Ask("require('ui.panels').open 'smith_panel'");
        ada.Press("Right");
        ada.Read("Common/smith_panel/Choice/Take/Text", "Take the axe");
        ada.Picture("18 smith");
        ada.Press("Return");
        ada.WaitUntil("require('game.hero').body.weaponsInfo[1].modelId == 402");
        ada.Miss("Common/smith_panel");
        ada.Quit();
    }
}
