/*
 * Checks frame rate statistics and the message that starts their recording. The first test feeds
 * samples straight to a recorder, while the second sends text to the callback component and then
 * looks in the scene for the component that records. Each case gets its own ServedGame, so a
 * component from an earlier case can't be found.
 */
using com.quorlane.tempra;

namespace Client.Tests.Services;

public sealed class PerformanceKitTests : IDisposable
{
    private readonly ServedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Frame_rate_drops_and_samples_with_a_low_frame_rate_are_counted()
    {
        var recorder = new FpsRecorder(-20, [15, 0, 30], spacing: 1);
        int[] rates = [60, 45, 60, 55, 35, -1, 35, 12, 28, 60];
        for (int i = 0; i < rates.Length; i++) recorder.Add(rates[i], now: 1 + i);
        var info = recorder.Info;
        // The drops are 15, 5, 20 and 23; two of them reach the limit of 20.
        Assert.Equal((3, 1, 2), (info.heavyTimes, info.lightTimes, info.cusTimes));
        Assert.Equal((1, -1, 1), (info.lightTimes1, info.lightTimes2, info.lightTimes3));
        // The sample of -1 is left out: the other nine add up to 390, and 390 / 9 gives 43.
        Assert.Equal((43, 60, 12), (info.avg, info.max, info.min));
    }

    [Theory]
    [InlineData("0|ok|20|15|25|30|3000", true)]
    [InlineData("0|ok|20|15|25|30", false)]
    [InlineData("-1|not now|20|15|25|30|3000", false)]
    [InlineData("0|ok|0|15|25|30|3000", false)]
    [InlineData("0|ok|20|15|many|30|3000", false)]
    public void Only_a_valid_start_message_without_an_error_code_starts_the_frame_rate_recording(string message, bool counts)
    {
        new GameObject("kit").AddComponent<TempraCallBackComponent>().TempraStartCallback(message);
        Assert.Equal(counts, Scenes.FindComponent<FpsComponent>() is not null);
    }
}
