/*
 * Checks that a system may remove itself from a phase while that phase runs, without the system
 * after it being skipped.
 */
namespace Engine.Tests.Loop;

public sealed class GameLoopTests
{
    [Fact]
    public void When_a_system_removes_itself_the_next_one_still_runs_in_the_same_frame()
    {
        var calls = new List<string>();
        GameLoop.Add(FramePhase.Layout, Once);
        GameLoop.Add(FramePhase.Layout, Always);
        GameLoop.RunFrame(0.01);
        GameLoop.RunFrame(0.01);
        GameLoop.Remove(FramePhase.Layout, Always);
        GameLoop.RunFrame(0.01);
        // Frame one runs both, frame two only Always, frame three neither.
        Assert.Equal(["once", "always", "always"], calls);

        void Once()
        {
            calls.Add("once");
            GameLoop.Remove(FramePhase.Layout, Once);
        }

        void Always() => calls.Add("always");
    }
}
