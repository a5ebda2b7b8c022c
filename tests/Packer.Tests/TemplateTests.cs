/*
 * Packs a prefab that names another as its template, and checks the merged object after loading.
 * Children of the two prefabs are matched by name: a match overrides only the values it states,
 * and an unmatched name adds a child. Only the derived prefab's bundle is opened, so the
 * assertions see inherited and changed values together.
 */
using Engine.UI;

namespace Packer.Tests;

public sealed class TemplateTests
{
    [Fact]
    public void A_template_based_on_another_can_change_and_add_children()
    {
        using var game = new PackedGame(
            ("button.prefab", """
                {
                  "components": { "RectTransform": { "SizeDelta": [160, 40] } },
                  "children": [{ "name": "Text", "components": { "RectTransform": {}, "Label": { "Text": "OK", "FontSize": 20 } } }, { "name": "Icon" }]
                }
                """),
            ("enter.prefab", """
                {
                  "template": "button.prefab",
                  "children": [
                    { "name": "Text", "components": { "Label": { "Text": "Enter" } } },
                    { "name": "Icon", "active": false },
                    { "name": "Mark", "rotation": [0, 0, 45], "components": { "RectTransform": {} } }
                  ]
                }
                """));
        Assert.Empty(game.Pack());
        var button = game.Open("enter.prefab.bundle").Load<GameObject>("enter")!;

        // Two children come from the template and "Mark" is new, which makes 3. Duplicating "Text"
        // and "Icon" instead of merging them would give 5.
        Assert.Equal(("enter", 3), (button.Name, button.Transform.ChildCount));
        // The derived prefab states no size, so this one is inherited. The cast also requires the
        // root to have kept its RectTransform.
        Assert.Equal(new Vector2(160, 40), ((RectTransform)button.Transform).SizeDelta);
        var label = button.Transform.Find("Text")!.GetComponent<Label>()!;
        // The text is overridden, while the font size of 20 has to survive from the template's
        // Label.
        Assert.Equal(("Enter", 20), (label.Text, label.FontSize));
        Assert.False(button.Transform.Find("Icon")!.GameObject.ActiveSelf);
        Assert.Equal(45, button.Transform.Find("Mark")!.LocalEulerAngles.Z, 1e-3);
    }
}
