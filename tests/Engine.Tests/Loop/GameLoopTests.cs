namespace Engine.Tests.Loop;

public sealed class GameLoopTests
{
    [Fact]
    public void A_system_that_removes_itself_does_not_delay_the_next_one()
    {
        var calls = new List<string>();
        GameLoop.Add(FramePhase.Layout, Once);
        GameLoop.Add(FramePhase.Layout, Always);
        GameLoop.RunFrame(0.01);
        GameLoop.RunFrame(0.01);
        GameLoop.Remove(FramePhase.Layout, Always);
        GameLoop.RunFrame(0.01);
        Assert.Equal(["once", "always", "always"], calls);

        void Once()
        {
            calls.Add("once");
            GameLoop.Remove(FramePhase.Layout, Once);
        }

        void Always() => calls.Add("always");
    }
}
