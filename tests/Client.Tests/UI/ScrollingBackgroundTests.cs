/*
 * Runs a background of two adjoining pictures for 200 frames and checks after each that they still
 * lie one width apart around the origin.
 */
using Engine.UI;
using KX.Utility;

namespace Client.Tests.UI;

public sealed class ScrollingBackgroundTests
{
    [Fact]
    public void Images_of_a_scrolling_background_leave_no_gap()
    {
        const float width = 100;
        var banks = new GameObject("banks");
        var pictures = new List<RectTransform>();
        for (int i = 0; i < 2; i++)
        {
            var picture = new GameObject("picture").AddComponent<RectTransform>();
            picture.SetParent(banks.Transform, false);
            (picture.SizeDelta, picture.AnchoredPosition) = (new Vector2(width), new Vector2(i * width, 7));
            pictures.Add(picture);
        }

        banks.AddComponent<LoopMoveBg>().moveSpeed = 150;
        for (int i = 0; i < 200; i++)
        {
            GameLoop.RunFrame(0.02);
            float[] places = [.. pictures.Select(static picture => picture.AnchoredPosition.X).Order()];
            // A step is 150 * 0.02 = 3 units, so a picture may pass its turning point by less than
            // the 4 allowed.
            Assert.True(places[0] is > -width - 4 and <= 4 && MathF.Abs(places[1] - places[0] - width) < 0.01f, string.Join(' ', places));
        }

        // The pictures began at a height of 7, which the component sets to 0.
        Assert.All(pictures, static picture => Assert.Equal(0, picture.AnchoredPosition.Y));
        EngineObject.DestroyNow(banks);
    }
}
