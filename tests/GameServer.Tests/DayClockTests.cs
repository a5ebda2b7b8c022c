/*
 * Drives the clock of the evening with times passed as arguments, so that phases of several
 * seconds need no waiting.
 */
using GameServer.Evenings;

namespace GameServer.Tests;

public sealed class DayClockTests
{
    [Fact]
    public void The_day_clock_stands_still_at_night_until_the_night_is_ended()
    {
        var hours = new DayClock(EveningConfig.Load() with { StartHour = 18, Phases = [new(26, 10), new(26, 0), new(30, 4)] }, TimeProvider.System);
        Assert.True(hours.Update(10));
        Assert.Equal(2, hours.At(15).Hour);

        Assert.True(hours.EndNight(20));
        // The last phase takes 4 seconds from hour 26 to 30. Two seconds after its start it is 28,
        // which is 4 o'clock, and 24 hours would take 24 seconds.
        Assert.Equal((4, 24), (hours.At(22).Hour, hours.At(22).DayLength));
    }

    [Fact]
    public void An_evening_keeps_its_date_past_midnight_until_the_next_one_begins()
    {
        var calendar = new Calendar { Today = 20000 };
        var hours = new DayClock(EveningConfig.Load() with { StartHour = 18, Phases = [new(26, 10), new(42, 10)] }, calendar);
        calendar.Today++;
        Assert.True(hours.Update(10));
        Assert.Equal(20000u, hours.At(15).EveningDate);
        Assert.True(hours.Update(20));
        // Hour 42 is 18 o'clock of the next day, where the new evening starts.
        Assert.Equal(20001u, hours.At(25).EveningDate);
    }

    private sealed class Calendar : TimeProvider
    {
        public int Today { get; set; }

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddDays(Today);
    }
}
