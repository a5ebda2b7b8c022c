/*
 * Steps one swarm monster through the behaviour tree by hand, setting its distance to the hero
 * before each update. It checks that closing in at the end of an attack does not cancel the
 * retreat that follows.
 */
using Engine.Graphics;
using KX;
using KX.Entites;
using Scripting;

namespace Client.Tests.Entities;

public sealed class MonsterTreeTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_swarm_monster_backs_off_after_its_attack_even_if_the_hero_came_too_near_at_its_end()
    {
        using var lua = new LuaState();
        // With equal limits no random value can vary the result: the 10 here becomes the backTime
        // of 1 asserted below.
        var attr = new MowAttr((LuaTable)lua.DoString("return { fightDisMin = 30, fightDisMax = 30, backTimeMin = 10, backTimeMax = 10 }")!.First()!);
        var model = new GameObject("monster");
        var look = model.AddComponent<MAnimatorData>();
        look.baseMesh = new Mesh { Vertices = new Vector3[3] };
        look.animations = [new MAnimationData { Name = "skill1", length = 3, frameCount = 3, vs = new Vector3[9] }];
        var monster = new MonsterData(1, attr, model.AddComponent<MAnimator>()) { wasBorn = true, targetted = true };

        Step(2.5f);
        // Moves the animator past the end of the clip of length 3.
        monster.animator.UpdateTick(Time.GameTime + 10);
        Step(2.5f);
        Assert.False(monster.attacked);
        Step(1);
        Assert.True(monster.attacked);
        Assert.Equal(1, monster.backTime);

        void Step(float distance)
        {
            monster.distance = distance;
            MonsterTree.Root.Update(monster);
        }
    }
}
