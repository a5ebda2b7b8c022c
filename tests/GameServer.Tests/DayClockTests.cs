using GameServer.Evenings;

namespace GameServer.Tests;

public sealed class DayClockTests
{
    [Fact]
    public void The_day_clock_stands_still_at_night_until_the_night_is_ended()
    {
        var hours = new DayClock(EveningConfig.Load() with { StartHour = 18, Phases = [new(26, 10), new(26, 0), new(30, 4)] });
        Assert.True(hours.Update(10));
        Assert.Equal(2, hours.At(15).Hour);

        Assert.True(hours.EndNight(20));
        Assert.Equal((4, 24), (hours.At(22).Hour, hours.At(22).DayLength));
    }
}
