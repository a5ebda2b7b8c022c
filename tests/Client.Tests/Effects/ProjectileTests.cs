/*
 * Drives projectile and other skill effect components through whole plays in steps of Frame and
 * checks where their parts are and which are visible. All components sit on or below the shared
 * object effect, which the constructor leaves inactive so that a test can fill in the fields
 * before enabling it. Traveller and Piece build the moving part and the explosion as inactive
 * children, which the component under test has to show and hide. Tests that disable and enable
 * effect again imitate reuse.
 */
using Engine.Rendering;
using KX.Game;

namespace Client.Tests.Effects;

/// <summary>Projectiles with a target at (0, 0, 10).</summary>
public sealed class ProjectileTests : IDisposable
{
    private const float Frame = 0.05f;

    private readonly GameObject effect = new("effect");
    private readonly Transform target = new GameObject("target").Transform;

    public ProjectileTests()
    {
        effect.SetActive(false);
        target.Position = new Vector3(0, 0, 10);
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_projectile_stays_visible_until_it_explodes_at_the_end_of_its_curve_even_if_thrown_again_in_flight()
    {
        var thrown = effect.AddComponent<BezierPathCtrl>();
        (thrown.flyEffect, thrown.bombEffect, thrown.isAutoFly) = (Piece().Transform, Piece(), false);
        (thrown.flyTime, thrown.avgHeight, thrown.delayHideFlyEffectTime) = (1, 4, 0.2f);
        effect.SetActive(true);
        thrown.target = target;
        thrown.SetFly();
        Run(0.5f);
        // Halfway along the curve the height is half of avgHeight: 4 / 2 = 2, as for a quadratic
        // Bezier curve whose middle control point is at 4.
        AssertNear(new Vector3(0, 2, 5), thrown.flyEffect.Position);
        Assert.False(thrown.bombEffect.ActiveSelf);

        // A second throw keeps it visible until the end of the new path.
        thrown.flyEffect.LocalPosition = default;
        // The second throw comes 0.5 s after the first, whose flight would end at 1 s and whose
        // hiding would follow at 1.2 s.
        thrown.SetFly();
        Run(0.9f);
        // This is 1.4 s after the first throw but only 0.9 s into the second, so a timer left over
        // from the first would already have hidden the projectile or shown the explosion.
        Assert.Equal((true, false), (thrown.flyEffect.GameObject.ActiveSelf, thrown.bombEffect.ActiveSelf));
        Run(0.2f);
        AssertNear(target.Position, thrown.bombEffect.Transform.Position);
        // The flight ended 1 s after the second throw; at 1.3 s the extra 0.2 s of
        // delayHideFlyEffectTime are over too.
        Run(0.2f);
        Assert.Equal((false, true), (thrown.flyEffect.GameObject.ActiveSelf, thrown.bombEffect.ActiveSelf));
    }

    [Theory]
    [InlineData(true, false, true)]
    [InlineData(false, true, true)]
    [InlineData(false, false, false)]
    public void A_projectile_explodes_once_at_its_target_and_on_a_timeout_only_if_configured(bool arrives, bool isAutoBomb, bool bursts)
    {
        var traveller = Traveller<EffectSelfMoveBase>();
        (traveller.durationTime, traveller.isAutoBomb) = (0.3f, isAutoBomb);
        effect.SetActive(true);
        traveller.target = target;
        traveller.effectTra!.Position = arrives ? new Vector3(0, 0, 9) : default;
        // 0.4 s exceeds durationTime, so a projectile that hasn't arrived has timed out by now.
        Run(0.4f);
        Assert.Equal((false, bursts), (traveller.effectTra.GameObject.ActiveSelf, traveller.bombObj!.ActiveSelf));
        if (!bursts) return;
        // An arriving projectile starts at z = 9 and bursts around 9.5, short of the target at 10.
        // One that times out bursts where it is, at the origin.
        AssertNear(new Vector3(0, 0, arrives ? 9.5f : 0), traveller.bombObj.Transform.Position);
        // A further call after the explosion has to be ignored, so the explosion must not jump to
        // the new place.
        traveller.Bomb(new Vector3(5, 5, 5));
        Assert.NotEqual(5, traveller.bombObj.Transform.Position.X);
    }

    [Fact]
    public void A_projectile_that_is_restarted_by_its_end_callback_does_not_explode_at_once()
    {
        var traveller = Traveller<EffectSelfMoveBase>();
        (traveller.durationTime, traveller.bombDurationTime, traveller.isAutoBomb) = (0.3f, 0, true);
        effect.SetActive(true);
        // The callback runs inside the component's own ending step. Whatever that step still does
        // afterwards must not touch the play that has just begun, or the new projectile would be
        // hidden or explode.
        traveller.overCallback = () =>
        {
            effect.SetActive(false);
            effect.SetActive(true);
        };
        while (traveller.overCallback is not null) Run(Frame);
        // The loop above ends only because the component clears overCallback when it finishes;
        // without that the test would never return.
        Assert.Equal((true, false), (traveller.effectTra!.GameObject.ActiveSelf, traveller.bombObj!.ActiveSelf));
    }

    [Fact]
    public void A_reused_group_of_projectiles_hits_the_target_again()
    {
        // Equal minimum and maximum counts take the chance out of the group's size.
        var swarm = Traveller<DubuyaoCtrl>();
        (swarm.effectMinCount, swarm.effectMaxCount, swarm.durationTime) = (4, 4, 5);
        (swarm.flyToUpTime, swarm.flyToTargetTime, swarm.bombDis) = (0.2f, 0.2f, 0.1f);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            swarm.target = target;
            Run(Frame);
            // The group releases its members one after another, so a single one is visible after
            // the first frame.
            Assert.Equal(1, swarm.effectDatas.Count(piece => piece.effectTra.GameObject.ActiveSelf));
            Run(1);
            Assert.All(swarm.effectDatas, piece => AssertNear(target.Position, piece.bombObj!.Transform.Position, 0.2f));
            effect.SetActive(false);
        }

        // Two plays of four projectiles leave four entries, so the second play took over those of
        // the first.
        Assert.Equal(4, swarm.effectDatas.Count);
    }

    [Fact]
    public void Projectiles_that_wait_for_longer_than_their_group_lasts_never_appear()
    {
        var swarm = Traveller<DubuyaoCtrl>();
        (swarm.effectMinCount, swarm.effectMaxCount, swarm.createInterval, swarm.durationTime) = (4, 4, 0.2f, 0.3f);
        effect.SetActive(true);
        swarm.target = target;
        // Starts are 0.2 s apart, so later members are due after the group has ended at 0.3 s.
        // After 1 s all four would have had their turn, and one released too late would still be
        // visible.
        Run(1);
        Assert.All(swarm.effectDatas, static piece => Assert.False(piece.effectTra.GameObject.ActiveSelf));
    }

    [Fact]
    public void A_reused_soul_projectile_starts_from_its_original_position_in_the_effect()
    {
        var soul = Piece().AddComponent<YouhunCtrl>();
        soul.Transform.LocalPosition = new Vector3(1, 0, 0);
        // The parent is still inactive, so this only marks the soul as active; it is really
        // enabled together with effect, once its local position is set.
        soul.GameObject.SetActive(true);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            // The effect is at the origin, so world and local position agree. In the second round
            // the soul was last at the target and must be back.
            AssertNear(new Vector3(1, 0, 0), soul.Transform.Position);
            (soul.target, soul.isOpen) = (target, true);
            Run(0.5f);
            AssertNear(target.Position, soul.Transform.Position);
            effect.SetActive(false);
        }
    }

    [Fact]
    public void Lightning_with_a_detail_of_0_has_a_limited_number_of_bends()
    {
        var lightning = effect.AddComponent<ZhangXinLei>();
        lightning.detail = 0;
        // The subdivision has to stop although a detail of 0 gives no smallest length, and still
        // yield enough points for a jagged line.
        lightning.CollectLinPos();
        Assert.InRange(lightning._linePosList.Count, 100, 2000);
    }

    [Fact]
    public void An_effect_that_fades_out_hides_the_mesh_on_its_own_object_until_it_is_reused()
    {
        var (mesh, closing) = (effect.AddComponent<MeshRenderer>(), effect.AddComponent<DelayCloseEffect>());
        effect.SetActive(true);
        closing.CloseMesh();
        // The renderer shares its object with the component, so only the renderer is disabled. The
        // object stays active, and IsSetDelay stays true until the object is disabled and enabled
        // again.
        Assert.Equal((true, true, false), (effect.ActiveSelf, closing.IsSetDelay, mesh.Enabled));
        effect.SetActive(false);
        effect.SetActive(true);
        Assert.Equal((false, true), (closing.IsSetDelay, mesh.Enabled));
    }

    [Fact]
    public void Each_bounce_of_a_projectile_is_lower_than_the_previous_one()
    {
        var stone = Traveller<WendiniCtrl>();
        (stone.durationTime, stone.isNeedTargetBomb, stone.isAutoCloseEff) = (9, false, false);
        effect.SetActive(true);
        stone.getMapHeightFunc = static (_, _, _) => 0;
        var tops = new List<float>();
        // Equal start values keep the first sample from counting as a top, because a top needs a
        // rise before it.
        float before = 1, last = 1;
        for (int i = 0; i < 400; i++)
        {
            GameLoop.RunFrame(0.01);
            float height = stone.effectTra!.Position.Y;
            // A top is a sample higher than both neighbours: from 0.2, 0.5, 0.4 the 0.5 is taken.
            if (last > before && last > height) tops.Add(last);
            (before, last) = (last, height);
            Assert.InRange(height, 0, 1);
        }

        Assert.True(tops.Count > 1 && tops.SequenceEqual(tops.OrderDescending()), string.Join(' ', tops));
        Assert.InRange(stone.effectTra!.Position.Z, 5, 17);
    }

    /// <param name="frame">The duration of a frame, in seconds. In the longest, the projectile would fall through the ground.</param>
    [Theory]
    [InlineData(0.03f)]
    [InlineData(0.5f)]
    public void A_bouncing_projectile_runs_up_a_slope(float frame)
    {
        const float slope = 0.5f;
        var stone = Traveller<WendiniCtrl>();
        (stone.durationTime, stone.isNeedTargetBomb, stone.isAutoCloseEff) = (9, false, false);
        // The effect looks along the slope, so the projectile sets off parallel to the ground, not
        // into it.
        effect.Transform.Rotation = Mathx.LookRotation(new Vector3(0, slope, 1));
        effect.SetActive(true);
        stone.getMapHeightFunc = static (_, _, z) => z * slope;
        for (float time = 0; time < 2; time += frame)
        {
            GameLoop.RunFrame(frame);
            // The ground at z is at z * slope, so the difference is the height above it. This
            // holds for 67 short frames as well as for 4 long ones.
            Assert.InRange(stone.effectTra!.Position.Y - (stone.effectTra.Position.Z * slope), -0.01f, 1.2f);
        }

        Assert.InRange(stone.effectTra!.Position.Z, 8, 15);
    }

    [Fact]
    public void Arrows_fly_in_a_random_number_of_directions_and_never_in_one_whose_weight_is_0()
    {
        var fan = effect.AddComponent<MultipleArrowsCtrl>();
        fan.effectObjs = [.. Enumerable.Range(0, 6).Select(_ => Piece())];
        fan.pathDatas = [.. Enumerable.Range(0, 9).Select(id => new MultipleArrowsPathData { id = id, offsetAngle = id * 10, weightRatio = id == 3 ? 0 : 1 })];
        // Number and choice of directions are random, so one play would prove little.
        for (int time = 0; time < 20; time++)
        {
            effect.SetActive(true);
            var ways = fan.newPathDatas.Select(arrow => arrow.pathId).ToArray();
            // The paths are assigned during enabling, before any frame runs. As many different
            // ones must occur as arrowPathNum says, so no chosen direction is left without an
            // arrow.
            Assert.Equal(fan.arrowPathNum, ways.Distinct().Count());
            Assert.DoesNotContain(3, ways);
            Run(0.5f);
            Assert.All(fan.effectObjs, arrow => Assert.InRange(arrow.Transform.Position.Length(), 3, 8));
            effect.SetActive(false);
        }
    }

    [Fact]
    public void The_configured_number_of_parts_of_a_wave_effect_have_an_animal_head()
    {
        var wave = effect.AddComponent<HeiLongBoCtrl>();
        (wave.longtouGoList, wave.noLongTouGoList, wave.showCount) = ([Piece(), Piece(), Piece()], [Piece(), Piece(), Piece()], 2);
        effect.SetActive(true);
        Run(Frame);
        Assert.Equal(1, wave.showGoList.Count(piece => piece.ActiveSelf));
        Run(1);
        // Three parts appear in the end, one by one: showCount of them come from the list with
        // heads and the remaining one from the other list.
        Assert.Equal((2, 1), (wave.longtouGoList.Count(piece => piece.ActiveSelf), wave.noLongTouGoList.Count(piece => piece.ActiveSelf)));
    }

    /// <summary>Uses frames that are so long that the sideways movement takes only two of them.</summary>
    [Theory]
    [InlineData(14.5f, 17)]
    [InlineData(14.4f, 12)]
    public void A_defeated_creature_flies_over_the_nearer_edge_of_its_arena_and_falls(float x, float end)
    {
        var fling = effect.AddComponent<XueSeChengBaoMonsterDieCtrl>();
        int heard = 0;
        (fling.action, fling.actionTime) = (() => heard++, 0.3f);
        effect.Transform.Position = new Vector3(x, 4, 2);
        effect.SetActive(true);
        // Called once the creature is in place, since the flight depends on its position and Reset
        // has to lead back there.
        fling.SetFlyInfo();
        for (int i = 0; i < 15; i++) GameLoop.RunFrame(0.11);
        // The edges are at x = 12 and 17, with their middle at 14.5. From 14.4 the way to 12 is
        // shorter, 2.4 against 2.6; at exactly 14.5 the creature goes to 17.
        AssertNear(new Vector3(end, -11, 2), effect.Transform.Position);
        Assert.Equal(1, heard);
        fling.Reset();
        AssertNear(new Vector3(x, 4, 2), effect.Transform.Position);
    }

    private T Traveller<T>() where T : EffectSelfMoveBase, new()
    {
        // Added while effect is inactive, so the parts assigned next are there when the component
        // is first enabled.
        var traveller = effect.AddComponent<T>();
        (traveller.effectTra, traveller.bombObj) = (Piece().Transform, Piece());
        return traveller;
    }

    private GameObject Piece()
    {
        var piece = new GameObject("piece");
        piece.Transform.SetParent(effect.Transform);
        piece.SetActive(false);
        return piece;
    }

    private static void AssertNear(Vector3 expected, Vector3 place, float most = 0.15f) => Assert.True(Vector3.Distance(expected, place) < most, $"expected {expected}, got {place}");

    private static void Run(float seconds)
    {
        // Stopping at half a frame rounds to the nearest number of frames, so float errors in the
        // subtraction can't add or drop one: 0.2 s gives 4 frames.
        for (float left = seconds; left > Frame / 2; left -= Frame) GameLoop.RunFrame(Frame);
    }
}
