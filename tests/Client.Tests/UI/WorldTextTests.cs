/*
 * Tests what is drawn in the world rather than on a canvas: labels of one or several lines,
 * progress bars and name plates. Tests of single labels set their fields, run a frame and compare
 * the generated mesh or the measured rows; those of labels with several lines look at the child
 * objects, one for each line. The bars are checked directly after their fill amount is set, and
 * the name plates after one call of the solver.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.UI;

public sealed class WorldTextTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void World_text_is_one_mesh_with_the_outline_behind_the_text()
    {
        var label = new GameObject("name").AddComponent<CSLabel>();
        (label.fontSize, label.text, label.IsoutLine, label.OutlineDelta, label.OutColor) = (32, "<color=#FF8000>ab\\ncde</color>", true, new Vector2(2), Color.Black);
        var mesh = Show(label);
        // Five letters are drawn five times, four times for the outline and once for the text,
        // with four vertices each: 100. The "\\n" is a backslash and an n, which the label takes
        // as a line break.
        Assert.Equal((5 * 5 * 4, 2), (mesh.VertexCount, label.row));
        // The outline comes first in the mesh, so the text is drawn over it.
        Assert.Equal((new Color32(0, 0, 0), new Color32(255, 128, 0)), (mesh.Colors[0], mesh.Colors[^1]));
        // Each line is centred at the position, the second one below the first.
        var text = mesh.Vertices[^12..];
        // The last 12 vertices are those of the letters c, d and e.
        Assert.Equal(0, (text[0].X + text[^1].X) / 2, 3f);
        Assert.True(text[0].Y < mesh.Vertices[1].Y);
    }

    [Fact]
    public void World_text_is_measured_again_when_its_spacing_changes()
    {
        var label = new GameObject("name").AddComponent<CSLabel>();
        (label.fontSize, label.text) = (32, "ab\\ncde");
        Show(label);
        float width = label.rowWidths[0];
        label.SpaceX = 2;
        Show(label);
        // The space counts between letters, so "ab" grows by 2 once, not twice.
        Assert.Equal(width + 2, label.rowWidths[0], 0.01f);
        float height = label.rowHeight;
        label.rowSpace = 5;
        label.Fill();
        Assert.Equal(height + 5, label.rowHeight);
    }

    [Fact]
    public void A_world_text_is_rebuilt_after_its_mesh_and_the_shared_buffers_are_cleared()
    {
        var label = new GameObject("name").AddComponent<CSLabel>();
        (label.fontSize, label.text) = (32, "ab\\ncde");
        var mesh = Show(label);
        CSOutlineLabel.Clear();
        label.ClearShareMesh();
        Assert.NotSame(mesh, Show(label));
    }

    [Fact]
    public void A_world_text_is_hidden_when_its_text_becomes_empty()
    {
        var label = new GameObject("name").AddComponent<CSLabel>();
        (label.fontSize, label.text) = (32, "ab\\ncde");
        Show(label);
        label.text = "";
        GameLoop.RunFrame(0.01);
        Assert.False(label.GetComponent<MeshRenderer>()!.Enabled);
    }

    [Fact]
    public void AnchorY_places_the_middle_or_the_first_line_of_a_world_text_at_its_position()
    {
        var label = CreateMultiLabel("one");
        Assert.Equal([10], HeightsOf("one"));
        Assert.Equal([20, 0, -20], HeightsOf("one\ntwo\nthree"));
        label.anchorY = 1;
        Assert.Equal([0, -20], HeightsOf("two\nlines"));
        // The third line of the previous text is kept as a child and emptied.
        Assert.Equal("", label.Transform.GetChild(2).GetComponent<CSLabel>()!.text);

        float[] HeightsOf(string text)
        {
            label.text = text;
            return [.. Enumerable.Range(0, text.Split('\n').Length).Select(i => label.Transform.GetChild(i).LocalPosition.Y)];
        }
    }

    [Fact]
    public void New_text_in_a_copied_world_text_replaces_all_copied_lines()
    {
        var copy = GameObject.Instantiate(CreateMultiLabel("one\ntwo\nthree"));
        copy.text = "other";
        // Three children in all show that the copy uses the copied lines instead of adding its
        // own.
        Assert.Equal("other,,", string.Join(',', Enumerable.Range(0, copy.Transform.ChildCount).Select(i => copy.Transform.GetChild(i).GetComponent<CSLabel>()!.text)));
    }

    [Fact]
    public void Progress_bars_in_the_world_keep_their_left_edge_when_the_fill_amount_changes()
    {
        var bar = new GameObject("bar").AddComponent<SpriteRenderer>();
        var fill = bar.GameObject.AddComponent<CSSpriteRenderFill>();
        fill.originSize = new Vector2(2, 1);
        fill.fillAmount = 0.5f;
        // The width shrinks from 2 to 1 around the centre, so the bar moves left by half the
        // difference to keep its edge at -1.
        Assert.Equal((new Vector2(1, 1), new Vector3(-0.5f, 0, 0)), (bar.Size, fill.Transform.LocalPosition));

        var picture = new GameObject("picture").AddComponent<CSFillSprite>();
        (picture.mat, picture.Picture, picture.fillAmount) = (new Material(Shader.Find("Engine/Sprite")), new Texture2D(40, 8), 1.5f);
        // The amount of 1.5 is limited to 1, which gives the full width of 40; 0.25 gives 10 and
        // cuts the texture at the same share.
        Assert.Equal(new Vector3(40, 8, 0), picture.GetComponent<MeshRenderer>()!.Mesh!.Vertices[2]);
        picture.fillAmount = 0.25f;
        Assert.Equal((new Vector3(10, 8, 0), new Vector2(0.25f, 1)), (picture.GetComponent<MeshRenderer>()!.Mesh!.Vertices[2], picture.GetComponent<MeshRenderer>()!.Mesh!.Uvs[2]));
    }

    [Fact]
    public void Overlapping_name_plates_are_raised_above_each_other()
    {
        var eye = new GameObject("eye").Transform;
        var names = new List<TopLogo>();
        // The fourth is 150 pixels to the side of the others, and wide enough to overlap them.
        foreach (var (place, width) in (ReadOnlySpan<(Vector3, float)>)[(new(0, 0, 20), 74), (new(0.01f, 0, 10), 74), (new(0, 0.3f, 30), 74), (new(1.65f, 0, 11), 265), (new(5, 0, 10), 74)])
        {
            var name = new GameObject("name").AddComponent<TopLogo>();
            (name.topLogoPosition, name.Width) = (place, width);
            // A pixel of a plate is then 0.001 * z wide: the fourth is 1.65 / 0.011 = 150 pixels
            // to the side, and half the widths, 132.5 + 37, exceed that.
            name.Transform.LocalScale = new Vector3(0.001f * place.Z);
            names.Add(name);
        }

        // The markers above the two nearest need space, too.
        names[1].MarkerHeight = names[3].MarkerHeight = 40;

        new PlateOverlapSolver().Resolve(names, eye, seconds: 2);
        // The nearest plate stays in place, and the last, 500 pixels to the side, touches none.
        Assert.Equal((0, 0), (names[1].Lift, names[4].Lift));
        var heights = names.Take(4).Select(static name => (Y: (name.topLogoPosition.Y / name.Transform.LocalScale.X) + name.Lift, name.MarkerHeight)).Order().ToArray();
        // Each plate must begin more than 25 above the lower one and its marker, in whatever order
        // the solver stacked them.
        Assert.True(heights.Zip(heights.Skip(1), static (below, above) => above.Y - below.Y - below.MarkerHeight).All(static gap => gap > 25), string.Join(", ", heights));
    }

    private static CSMultiLabel CreateMultiLabel(string text)
    {
        var lines = new GameObject("lines");
        lines.SetActive(false);
        var label = lines.AddComponent<CSMultiLabel>();
        (label.template, label.text) = (new GameObject("line").AddComponent<CSLabel>(), text);
        // The object becomes active only now, so the label starts with both its template and its
        // text.
        lines.SetActive(true);
        return label;
    }

    private static Mesh Show(CSLabel label)
    {
        GameLoop.RunFrame(0.01);
        return label.GetComponent<MeshRenderer>()!.Mesh!;
    }
}
