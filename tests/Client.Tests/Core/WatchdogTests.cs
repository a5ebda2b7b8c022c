using KX.Utility;

namespace Client.Tests.Core;

public sealed class WatchdogTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_main_thread_that_stands_still_is_noted_with_what_the_scripts_did_last()
    {
        MainThreadDeadDetector.OnMethod("counting sheep");
        MainThreadDeadDetector.CheckFrame(TimeSpan.FromMilliseconds(10));
        Assert.EndsWith("counting sheep\n", game.Read("MainThreadDeadDetector.txt"));
    }
}
