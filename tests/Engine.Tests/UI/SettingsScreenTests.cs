/*
 * Opens the settings screen at two landscape sizes and one portrait size and visits pages 0 to 3,
 * running a few frames after each choice so that text and meshes are updated before they are
 * measured.
 */
using Engine.Graphics;
using Engine.Tests.Graphics;
using Engine.UI;

namespace Engine.Tests.UI;

public sealed class SettingsScreenTests : GraphicsTest
{
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(2560, 1440)]
    [InlineData(480, 800)]
    public void Every_page_of_the_settings_screen_fits_its_text_and_needs_at_most_ten_draw_calls(int width, int height)
    {
        GraphicsDevice.SetScreenSize(width, height);
        var screen = SettingsScreen.Open();
        Run(20);
        for (int page = 0; page < 4; page++)
        {
            screen.Choose(page);
            Run(3);
            var labels = new List<Label>();
            screen.GetComponentsInChildren(labels);
            foreach (var label in labels)
                Assert.True(label.PreferredHeight <= label.RectTransform.Rect.Height + 1, $"\"{label.Text}\" needs more room on page {page}.");
            // The lower bound of 1 makes a page that draws nothing fail as well.
            Assert.InRange(screen.GetComponent<Canvas>()!.Content.Mesh.BatchCount, 1, 10);
        }

        Assert.Empty(Errors);
    }

    private static void Run(int frames)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.02);
    }
}
