/*
 * Names a step, lets the detector check the main thread with a span of 10 ms while no frame runs,
 * and expects that step at the end of the file.
 */
using KX.Utility;

namespace Client.Tests.Core;

public sealed class WatchdogTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_hang_of_the_main_thread_is_recorded_with_the_current_step_of_the_scripts()
    {
        MainThreadDeadDetector.OnMethod("counting sheep");
        MainThreadDeadDetector.CheckFrame(TimeSpan.FromMilliseconds(10));
        Assert.EndsWith("counting sheep\n", game.Read("MainThreadDeadDetector.txt"));
    }
}
