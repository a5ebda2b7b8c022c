/*
 * Tests components that create many copies of one piece: a swarm that flies to a point and a
 * school of fish. TemporaryGame supplies the managers and is disposed after each test. The swarm
 * tests look at the children of the effect, where flying copies are active and landed ones
 * inactive, while the school test reads the list yuqun and gets its configuration from a Lua table
 * defined in the test.
 */
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Effects;

/// <summary>Projectiles and fish that move in groups.</summary>
public sealed class MeshParticleTests : IDisposable
{
    private readonly TemporaryGame game = new();
    private readonly GameObject piece = new("piece");

    public void Dispose() => game.Dispose();

    [Fact]
    public void Each_time_a_swarm_effect_is_enabled_its_objects_fly_to_a_common_point()
    {
        var effect = new GameObject("effect");
        effect.SetActive(false);
        effect.Transform.Position = new Vector3(100, 0, 0);
        effect.Transform.EulerAngles = new Vector3(0, 90, 0);
        var swarm = effect.AddComponent<EffectXifengciHelper>();
        (swarm.effectObj, swarm.radius, swarm.angle, swarm.totalCount, swarm.initPerFrame, swarm.flyTime) = (piece, 2, 45, 12, 3, 0.4f);
        swarm.xifengciDatas = [new() { minAngle = 0, maxAngle = 80, yHeight = 9 }, new() { minAngle = 80, maxAngle = 100, yHeight = 1 }];
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            GameLoop.RunFrame(0.05);
            // A yaw of 90 turns forward to +X, so a radius of 2 leads from x = 100 to 102. The
            // height of 1 is that of the second entry, whose range of 80 to 100 contains the yaw;
            // the first would give 9.
            var (goal, first) = (new Vector3(102, 1, 0), Flying());
            float[] away = [.. first.Select(blade => Vector3.Distance(blade.Position, goal))];
            Assert.Equal(3, first.Length);
            GameLoop.RunFrame(0.05);
            GameLoop.RunFrame(0.05);
            // Later frames launch more objects, so the three from the first frame are kept in an
            // array and each is compared with its own earlier distance.
            Assert.All(first.Zip(away), pair => Assert.Equal(pair.Second / 2, Vector3.Distance(pair.First.Position, goal), 0.01f));
            for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.05);
            Assert.Empty(Flying());
            // Landed objects stay as inactive children. After the second round there may still be
            // no more than totalCount, so that round has to reuse them.
            Assert.InRange(effect.Transform.ChildCount, 1, 12);
            effect.SetActive(false);
        }

        Transform[] Flying() => [.. Enumerable.Range(0, effect.Transform.ChildCount).Select(effect.Transform.GetChild).Where(static blade => blade.GameObject.ActiveSelf)];
    }

    [Theory]
    [InlineData(20)]
    [InlineData(75)]
    [InlineData(144)]
    public void Objects_of_a_swarm_effect_start_equally_often_at_every_frame_rate(int rate)
    {
        var effect = new GameObject("effect");
        effect.SetActive(false);
        var swarm = effect.AddComponent<EffectXifengciHelper>();
        (swarm.effectObj, swarm.totalCount, swarm.intervalFrame, swarm.flyTime) = (piece, 100, 2, 100);
        effect.SetActive(true);
        for (int i = 0; i < rate; i++) GameLoop.RunFrame(1.0 / rate);
        // An intervalFrame of 2 counts sixtieths of a second, not real frames: 60 / 2 = 30 starts
        // in one second. Counting real frames would give 10 at a rate of 20 and 72 at 144. Neither
        // totalCount nor flyTime, both 100, limits the result.
        Assert.InRange(effect.Transform.ChildCount, 29, 31);
    }

    [Fact]
    public void The_fish_of_a_school_stay_together_without_touching()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        LuaResManager.SignLuaScriptAsInited();
        Facade.GetManager<LuaManager>().DoString("""
            kx = { ClientAnimalsManager = { getFishConfig = function(kind) return kind == 3 and {
              fishNum = 8, scale = 1, range = 3, findFriendDis = 5, toFriendsCenterWeight = 1, keepFriendDis = 0.6, keepFriendDisWeight = 4, keepCreaterWeight = 2,
              randWeight = 2, maxSpeed = 0.8, maxTurnSpeed = 3, maxAcceleration = 1, minCD = 0.1, maxCD = 0.3 } or nil end } }
            """);
        // The Lua function returns nil for kind 4, so that school has to stay empty without
        // failing.
        var (school, empty) = (School(3), School(4));
        for (int i = 0; i < 5; i++) GameLoop.RunFrame(0.05);
        // Fish appear one per frame, hence 5 of the 8 so far.
        Assert.Equal((5, 0), (school.yuqun.Count, empty.yuqun.Count));
        float[] heights = [.. school.yuqun.Select(static fish => fish.Transform.Position.Y)];
        for (int i = 0; i < 1200; i++) GameLoop.RunFrame(0.05);
        Assert.Equal(8, school.yuqun.Count);
        // After 60 s the first five fish have their old heights, so they swim only horizontally.
        // Take(5) relies on new fish being appended to the list.
        Assert.Equal(heights, school.yuqun.Take(5).Select(static fish => fish.Transform.Position.Y));
        Assert.All(school.yuqun, fish => Assert.True(fish.Transform.Position.Length() < 8, $"{fish.Transform.Position} is far out."));
        float nearest = school.yuqun.Min(fish => school.yuqun.Where(other => other != fish).Min(other => Vector3.Distance(fish.Transform.Position, other.Transform.Position)));
        Assert.True(nearest > 0.05f, $"Two fish are {nearest} apart.");
    }

    private YuQun School(int kind)
    {
        var school = new GameObject("school").AddComponent<YuQun>();
        (school.fishType, school.fishPre) = (kind, piece);
        return school;
    }
}
