using KX.Utility;

namespace Client.Tests.Core;

public sealed class WatchdogTests : IDisposable
{
    private readonly GameInFolder game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_main_thread_that_stands_still_is_noted_with_what_the_scripts_did_last()
    {
        var patience = MainThreadDeadDetector.Patience;
        MainThreadDeadDetector.Patience = TimeSpan.FromMilliseconds(100);
        MainThreadDeadDetector.OnMethod("counting sheep");
        Thread.Sleep(350);
        MainThreadDeadDetector.Patience = patience;
        Assert.StartsWith("counting sheep", game.Read("MainThreadDeadDetector.txt"));
    }
}
