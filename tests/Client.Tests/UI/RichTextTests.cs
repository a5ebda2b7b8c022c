/*
 * Tests rich text with inline images and links, and the effects that recolour a text mesh. The
 * constructor puts one text on a canvas and gives it atlas, sprite and click callbacks that write
 * to two lists, so the tests can compare which calls came in which order. Sprites are requested as
 * soon as the text is set, while the tests run frames by hand to advance layout and animation.
 */
using Engine.Graphics;
using Engine.UI;
using Engine.UI.Events;
using KX.Utility;

namespace Client.Tests.UI;

public sealed class RichTextTests : IDisposable
{
    /// <summary>
    /// Logs "+atlas" for an added atlas, "-atlas" for a cleared one and "atlas/name" for a
    /// requested sprite.
    /// </summary>
    private readonly List<string> asked = [];
    private readonly List<string> clicked = [];
    private readonly RichText text;

    public RichTextTests()
    {
        var canvas = new GameObject("canvas", typeof(RectTransform), typeof(Canvas));
        text = new GameObject("text", typeof(RectTransform)).AddComponent<RichText>();
        text.Transform.SetParent(canvas.Transform, keepWorldPlacement: false);
        text.RectTransform.SizeDelta = new Vector2(400, 100);
        text.customAddAtlas = atlas => asked.Add($"+{atlas}");
        text.customClearAtlas = atlas => asked.Add($"-{atlas}");
        text.customGetSprite = (name, atlas) =>
        {
            asked.Add($"{atlas}/{name}");
            return name == "none" ? null : new Sprite(new Texture2D(1, 1) { Name = name }, new Rect(0, 0, 1, 1), default);
        };
        text.onHrefClick = clicked.Add;
    }

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// The size defaults to the 24 passed to Read and the width to 1; "^30^1.5" sets both. A link
    /// whose target has a space, or which is never closed, stays in the text as written.
    /// </summary>
    [Theory]
    [InlineData("<#smile>", "<quad name=smile size=24 width=1 />", "")]
    [InlineData("<#Icons/coin:4^30^1.5>", "<quad name=Icons/coin:4 size=30 width=1.5 />", "")]
    [InlineData("<uline>old</uline> <a=ada>Ada <uline color=red>is</uline></a> here", "old Ada is here", "ada:Ada is")]
    [InlineData("<a=two words>no</a> <a=one>1\n2</a><a=open>", "<a=two words>no</a> 1\n2<a=open>", "one:1\n2")]
    public void Markup_is_parsed_into_the_text_to_lay_out_and_the_ranges_of_its_links(string given, string shown, string links)
    {
        var markup = new Markup();
        Assert.Equal(shown, markup.Read(given, 24));
        // From and To index the parsed text, not the given one, and To is exclusive: "Ada is" is 4
        // to 10 in "old Ada is here".
        Assert.Equal(links, string.Join(' ', markup.Links.Select(link => $"{link.Name}:{shown[link.From..link.To]}")));
    }

    /// <summary>
    /// A negative red stands for a rejected colour. "#FF00" has no blue and alpha, which become
    /// 255.
    /// </summary>
    [Theory]
    [InlineData("red", 255, 0, 0, 255)]
    [InlineData("#FF00", 255, 0, 255, 255)]
    [InlineData("#01020304", 1, 2, 3, 4)]
    [InlineData("#F", -1, 0, 0, 0)]
    [InlineData("#GG0000", -1, 0, 0, 0)]
    public void Colour_parser_accepts_missing_channels_and_rejects_invalid_ones(string written, int red, int green, int blue, int alpha) =>
        Assert.Equal(red < 0 ? null : new Color32((byte)red, (byte)green, (byte)blue, (byte)alpha), Markup.ReadColor(written));

    [Fact]
    public void Inline_images_are_positioned_and_animated_and_their_objects_reused_for_new_text()
    {
        // "7:3" stands for three frames, 7 to 9, and "^20" for the size. The name "none" has no
        // atlas, so an empty atlas name is added.
        text.Text = "a<#Icons/7:3^20>b<#none>";
        Assert.Equal(["+Icons", "Icons/7", "Icons/8", "Icons/9", "+", "/none"], asked);
        GameLoop.RunFrame(0.01);
        var first = text.Transform.GetChild(0).GetComponent<Image>()!;
        Assert.Equal((new Vector2(20), "7"), (first.RectTransform.SizeDelta, first.Sprite!.Name));
        Assert.InRange(first.RectTransform.LocalPosition.X, -200, -170);
        GameLoop.RunFrame(0.11);
        text.Color = Color.Red;
        // The second frame is still shown after the change of colour, so a redraw doesn't restart
        // the animation.
        Assert.Equal("8", first.Sprite.Name);

        text.Text = "<quad name=coin size=50% width=1 />";
        GameLoop.RunFrame(0.01);
        // The one image of the new text takes over the first child. The second, no longer needed,
        // is kept at scale zero.
        Assert.Equal(("coin", Vector3.One, Vector3.Zero), (first.Sprite.Name, first.RectTransform.LocalScale, text.Transform.GetChild(1).LocalScale));
        asked.Clear();
        text.Text = "<#Icons/coin>";
        // Icons was added for the first text and isn't added again, though the text in between
        // didn't use it.
        Assert.Equal(["Icons/coin"], asked);
        asked.Clear();
        EngineObject.DestroyNow(text.GameObject);
        Assert.Equal(["-Icons", "-"], asked);
    }

    [Fact]
    public void Images_in_truncated_lines_are_hidden()
    {
        (text.Truncate, text.RectTransform.SizeDelta) = (true, new Vector2(400, 30));
        // A height of 30 has room for the first line, so the image in the third is scaled to zero.
        text.Text = "<#one>\nsecond\nthird <#two>";
        GameLoop.RunFrame(0.01);
        Assert.Equal((Vector3.One, Vector3.Zero), (text.Transform.GetChild(0).LocalScale, text.Transform.GetChild(1).LocalScale));
    }

    [Fact]
    public void The_callbacks_for_atlases_and_sprites_may_refresh_and_change_the_text()
    {
        text.customAddAtlas = atlas =>
        {
            asked.Add($"+{atlas}");
            text.SetVerticesDirty();
        };
        var getSprite = text.customGetSprite!;
        text.customGetSprite = (name, atlas) =>
        {
            if (name == "old") text.Text = "<#Icons/1:2><#Icons/new>";
            return getSprite(name, atlas);
        };
        text.Text = "<#Icons/old>";
        // The text set inside the callback is processed after it returns. Processed at once, it
        // would request Icons/1 before Icons/old is logged.
        Assert.Equal(["+Icons", "Icons/old", "Icons/1", "Icons/2", "Icons/new"], asked);
        for (int i = 0; i < 2; i++) GameLoop.RunFrame(0.11);
        Assert.Equal(("1", "new"), (ImageAt(0).Sprite!.Name, ImageAt(1).Sprite!.Name));

        // A callback that changes the text each time doesn't block the game.
        int calls = 0;
        text.customGetSprite = (_, _) =>
        {
            text.Text = $"<#{++calls}>";
            return null;
        };
        text.Text = "<#first>";
        Assert.InRange(calls, 2, 100);

        Image ImageAt(int index) => text.Transform.GetChild(index).GetComponent<Image>()!;
    }

    [Fact]
    public void Click_on_any_line_of_a_link_reports_its_target()
    {
        text.Text = "from <a=green>the green\nto the</a> mill";
        GameLoop.RunFrame(0.01);
        var boxes = new List<Rect>();
        text.FindBoxes(5, 14, boxes);
        // The link covers "the green" at 5 to 14 and "to the" at 15 to 21; 14 is the line break.
        text.FindBoxes(15, 21, boxes);
        foreach (var box in boxes) Click(box.Center);
        Click(new Vector2(boxes[1].XMax + 20, boxes[1].Center.Y));
        Assert.Equal(["green", "green", ""], clicked);
        Assert.True(boxes[0].X > boxes[1].X && boxes[0].Y >= boxes[1].YMax);

        void Click(Vector2 point)
        {
            var at = text.RectTransform.TransformPoint(new Vector3(point, 0));
            text.OnPointerClick(new PointerEvent { Position = new Vector2(at.X, at.Y) });
        }
    }

    [Fact]
    public void A_text_colour_gradient_begins_at_the_pivot_even_if_all_letters_are_to_the_right_of_it()
    {
        var mesh = MeshOfTwoLetters();
        var gradient = text.GameObject.AddComponent<GradientText>();
        (gradient.UseHorizontal, gradient.rightColor) = (true, new Color32(240, 0, 0));
        gradient.ModifyMesh(mesh);
        // The gradient spans x 0 to 30, or 8 per unit: 80 at 10, 160 at 20 and 240 at 30. Begun at
        // the first letter, it would give 0 at 10.
        Assert.Equal((80, 160, 160, 240), (mesh.Vertices[0].Color.R, mesh.Vertices[1].Color.R, mesh.Vertices[4].Color.R, mesh.Vertices[5].Color.R));
    }

    [Fact]
    public void Burning_text_disappears_from_left_to_right()
    {
        var mesh = MeshOfTwoLetters();
        var burning = text.GameObject.AddComponent<TextBurning>();
        burning.PlayBurning();
        for (int i = 0; i < 5; i++) GameLoop.RunFrame(0.1);
        burning.ModifyMesh(mesh);
        // After 0.5 seconds the first letter is transparent and the end of the second still
        // opaque; after 1.1 seconds the end is gone, too.
        Assert.Equal((0, 255), (mesh.Vertices[3].Color.A, mesh.Vertices[^1].Color.A));
        for (int i = 0; i < 6; i++) GameLoop.RunFrame(0.1);
        burning.ModifyMesh(mesh);
        Assert.Equal(0, mesh.Vertices[^1].Color.A);
    }

    private static UIMesh MeshOfTwoLetters()
    {
        var mesh = new UIMesh();
        for (int i = 0; i < 2; i++) mesh.AddQuad(new Rect(10 + (i * 10), 0, 10, 10), default, new Color32(9, 9, 9));
        return mesh;
    }
}
