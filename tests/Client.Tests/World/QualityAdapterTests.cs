/*
 * Checks which objects a GraphicQualityAdapter hides at a quality level, once through SetQuality
 * over several frames and once through an immediate refresh of all adapters. The three game
 * objects serve as the contents of the hide lists. Dispose also sets the global quality level
 * back, because it is static and outlives the test.
 */
using KX;
using KX.Manager;

namespace Client.Tests.World;

public sealed class QualityAdapterTests : IDisposable
{
    private readonly GameObject middle = new("middle"), low = new("low"), lowest = new("lowest");

    public void Dispose()
    {
        Scenes.DestroyAll();
        RenderQuality.GlobalQualityLevel = RenderQuality.High;
    }

    /// <summary>
    /// A list applies at its own level and below: Low hides the middle and low objects, but not the
    /// lowest one.
    /// </summary>
    [Theory]
    [InlineData(RenderQuality.Middle, false, true, true)]
    [InlineData(RenderQuality.Low, false, false, true)]
    [InlineData(RenderQuality.Lowest, false, false, false)]
    [InlineData(RenderQuality.High, true, true, true)]
    public void Decorative_objects_are_hidden_and_shown_by_quality_level(int level, bool isMiddle, bool isLow, bool isLowest)
    {
        var adapter = new GameObject("adapter", typeof(GraphicQualityAdapter)).GetComponent<GraphicQualityAdapter>()!;
        (adapter.middleHideGoList, adapter.lowHideGoList, adapter.lowestHideGoList) = ([middle], [low], [lowest]);
        // Starts with everything hidden, so that each row also proves that objects are shown
        // again.
        foreach (int now in (ReadOnlySpan<int>)[RenderQuality.Lowest, level])
        {
            adapter.SetQuality(now);
            for (int i = 0; i < 4; i++) GameLoop.RunFrame(0.02);
        }

        Assert.Equal((isMiddle, isLow, isLowest), (middle.ActiveSelf, low.ActiveSelf, lowest.ActiveSelf));
    }

    [Fact]
    public void A_quality_adapter_can_show_an_object_that_contains_another_adapter()
    {
        lowest.SetActive(false);
        Follower("outer", null).lowestHideGoList = [lowest];
        Follower("inner", lowest.Transform).middleHideGoList = [middle];
        // Showing `lowest` activates the inner adapter while the refresh is still under way.
        GraphicQualityAdapter.RefreshAllImmediatelyAdapter();
        Assert.True(lowest.ActiveSelf);

        static GraphicQualityAdapter Follower(string name, Transform? parent)
        {
            var thing = new GameObject(name);
            // Stays inactive until its parent and `immediately` are set, so that the adapter is
            // first enabled with both.
            thing.SetActive(false);
            thing.Transform.SetParent(parent);
            var adapter = thing.AddComponent<GraphicQualityAdapter>();
            adapter.immediately = true;
            thing.SetActive(true);
            return adapter;
        }
    }
}
