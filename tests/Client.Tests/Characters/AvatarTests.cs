/*
 * Checks how characters built from parts behave when their model, effects, weapons, mount or state
 * change, above all when objects are reused or still loading. Tests create players through Lua,
 * change them with scripts run by Ask, and then inspect the resulting engine objects from C#. Most
 * changes load in the background, so a test either waits until the model view reports its tasks
 * finished or deliberately acts before that. Frames advance only when a test runs them, so
 * statements in one script happen with no frame between them. Lua globals such as actor carry
 * state from one script to the next.
 */
using Engine.Animation;
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Characters;

/// <summary>Characters assembled from parts, as the sample game's scripts and templates create them.</summary>
public sealed class AvatarTests(PackedGame packed) : CharacterTest(packed)
{
    [Fact]
    public void A_customized_face_can_be_reset_and_its_shape_and_touch_highlight_appear_on_no_other_character()
    {
        var player = Create("{ 1501, 2002, 2104, 3205 }");
        var head = HeadOf(player);
        // The weights 100 and 0 show that the face from the script reached the mesh. The later
        // values of 60 and 0 can thus only come from the changes made below.
        Assert.Equal((100, 0), (Shape(head, "nose"), Shape(head, "chin")));
        Assert.Equal("RV/Standard/Face", head.SharedMaterial!.Shader.Name);
        // The server assigns another id to the player.
        Ask("local body = actor.all[17] body.id = 18 body.entity:RefreshTriggerView() require('core.messages').send('CHANGE_FACIAL_INFO', { id = 18, morphs = { nose = 60 } })");
        Assert.Equal(60, Shape(head, "nose"));
        // Null resets the face: the weight returns to 0 and the head gets the ordinary shader back
        // instead of the face shader.
        player.modelView!.CreateFacialView().SetFacialInfo(null);
        Assert.Equal((0, "RV/Standard/SimplePBR"), (Shape(head, "nose"), head.SharedMaterial.Shader.Name));

        // In the face editor, this head shows the touch mask. Models that others wear don't.
        player.modelView.BindFacialTouch(new GameObject("touch").AddComponent<FacialTouch>());
        player.modelView.CreateFacialView().SetFacialInfo(null);
        Assert.Equal([head], FindGlowing(player));
        // The player gives up its first head here, so that character 19, created with the same
        // part 1501, would reveal a touch mask left on anything shared or reused.
        Ask("require('game.wardrobe').dress(actor.all[17], { 112 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView.IsAllTaskFinished()));
        Assert.Empty(FindGlowing(Create("{ 1501 }", id: 19)));
        // The head has to be looked up again, because the change of clothes replaced the one held
        // in the variable above.
        Assert.Equal([HeadOf(player)], FindGlowing(player));

        Ask("require('game.wardrobe').dress(actor.all[17], { 3205 })");
        Ask("actor.clear()");
        // A character without any listed parts gets a default head, which must not have inherited
        // a nose from the player just cleared.
        Assert.Equal(0, Shape(HeadOf(Create("{}")), "nose"));

        static IEnumerable<SkinnedMeshRenderer> FindGlowing(EntityPlayer player)
        {
            var skins = new List<SkinnedMeshRenderer>();
            player.GetComponentsInChildren(skins);
            return skins.Where(static skin => skin.SharedMaterials.Any(static material => material!.IsKeywordEnabled("_FACIALTOUCHMASK_ON")));
        }
    }

    [Fact]
    public void A_character_that_changes_while_loading_shows_all_of_its_parts_or_none()
    {
        // Unlike Create, this does not wait for the parts, and it keeps body as a Lua global so
        // that the script inside the loop can dress the same character again.
        var player = (EntityPlayer)Ask("body = { id = 17, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 111 }) return actor.create('Player', body).entity")!;
        for (int i = 0; !player.modelView!.IsAllTaskFinished(); i++)
        {
            // The fourth pass replaces outfit 111 by five separate parts while the first request
            // may still be loading.
            if (i == 3) Ask("require('game.wardrobe').dress(body, { 1002, 1102, 1202, 1302, 1402 })");
            GameLoop.RunFrame(0.02);
            var skins = new List<SkinnedMeshRenderer>();
            player.GetComponentsInChildren(skins);
            var seen = skins.Select(static skin => skin.Transform.Parent!.Name).Where(static name => name.StartsWith("111_")).Distinct();
            // Outfit 111 consists of five objects whose names start with 111_. A count from 1 to 4
            // in any frame would mean that a half-loaded character was visible.
            Assert.Contains(seen.Count(), (int[])[0, 5]);
        }
    }

    [Fact]
    public void A_weapon_still_loading_when_its_effect_ends_is_not_shown_by_the_next_effect_that_reuses_the_object()
    {
        var player = Create("{ 111 }");
        var template = new GameObject("whirl");
        template.AddComponent<PilihuixuanzhanCtrl>();
        // The pool's key is the path that an effect table with path 'whirl' leads to, so the
        // effect comes from this template and needs no asset.
        AppFacade.spawnPool.CreatePool("effect/prefabs/whirl.prefab", template);
        // No other test loads this weapon: a cached one would be there at once.
        Ask("actor.all[17].entity:PlayEffect('whirl', { effect = 'whirl', path = 'whirl', pilihuixuanzhanInfo = { modelId = 416, path = 'Item/416/prefabs/416.prefab' } })");
        // Stopping and playing again in one script leaves no frame for the weapon to arrive, so
        // the second effect takes over the pooled object with the load still pending.
        Ask("actor.all[17].entity:StopEffect 'whirl' actor.all[17].entity:PlayEffect('next', { effect = 'whirl', path = 'whirl' })");
        // 50 frames are one second, which gives the late weapon time to arrive and be attached
        // wrongly.
        for (int i = 0; i < 50; i++) GameLoop.RunFrame(0.02);
        Assert.False(player.effectView!.GetEffectByKey("next")!.GetComponent<PilihuixuanzhanCtrl>()!.weaponGo);
    }

    /// <summary>Link effects are attached to bones, and fire effects to a skin, so the next entity must not get the same objects.</summary>
    [Fact]
    public void The_old_skeleton_of_a_player_who_turns_into_a_creature_is_destroyed()
    {
        var body = new List<Component>();
        // Inactive components are included, since hidden parts of the old skeleton have to go as
        // well.
        Create("{ 111, 1003 }").skeletonView!.GetComponentsInChildren(body, includeInactive: true);
        body.RemoveAll(static part => part.GameObject.Name == "ModelRoot");
        // Without this guard, the last assertion would also pass for an empty list.
        Assert.True(body.Count > 50);
        Ask("local body = actor.all[17] body.modelInfo, body.modelId = nil, 301 body.entity:ChangeModel(body)");
        // An engine object converts to false once it is destroyed, so the predicate finds
        // survivors. No frame runs in between: the destruction has to be immediate.
        Assert.DoesNotContain(body, static part => part);
    }

    /// <summary>The pooled effect was played on another entity before, whose model then changes.</summary>
    [Fact]
    public void A_reused_skin_effect_stays_on_its_new_entity_when_the_previous_entity_changes_its_model()
    {
        Create("{ 111 }");
        var second = Create("{ 111 }", id: 18);
        // Clearing modelInfo along with setting modelId makes ChangeModel build the creature
        // instead of the dressed player. The function stays global for the script further down.
        Ask("function turn(id, into) local body = actor.all[id] body.modelInfo, body.modelId = nil, into body.entity:ChangeModel(body) end turn(17, 301) turn(18, 301)");
        Ask("function burn(id) actor.all[id].entity:PlayEffect('sparks', { effect = 'sparks', path = 'skills/live_wire_hit', mountType = 3 }) end");
        Assert.True(TemporaryGame.RunUntil(() => second.modelView!.IsAllTaskFinished()));
        // One script moves the pooled effect from entity 17 to 18 and then changes the model of
        // 17. If 17 still held on to the effect, its model change would pull it off 18.
        Ask("burn(17) actor.all[17].entity:StopEffect('sparks') burn(18) turn(17, 302)");
        var sparks = second.effectView!.GetEffectByKey("sparks")!.GetComponent<Xifengci_Lei>()!;
        // The 0.4 seconds let the model change of entity 17 take effect before the parent is
        // checked.
        for (int i = 0; i < 20; i++) GameLoop.RunFrame(0.02);
        Assert.True(sparks.skinnedMeshRenderer!.Transform.IsChildOf(second.Transform));
    }

    [Fact]
    public void A_link_effect_is_visible_only_while_both_entities_are()
    {
        var player = Create("{ 111 }");
        var other = Create("{ 111 }", id: 18);
        Ask("actor.all[17].entity:PlayEffect('thread', { effect = 'thread', path = 'skills/live_wire', zhangxinleiInfo = { start = actor.all[17].entity, target = actor.all[18].entity } })");
        var thread = player.effectView!.GetEffectByKey("thread")!.GetComponentInChildren<LineRenderer>()!;
        GameLoop.RunFrame(0.02);
        Assert.True(thread.Enabled);
        // Hiding comes first, so that the second pass proves that the line returns and not merely
        // that it was never switched off.
        foreach (bool isSeen in (bool[])[false, true])
        {
            AppFacade.cutsceneManager.SetEntityVisible(other, isSeen);
            GameLoop.RunFrame(0.02);
            Assert.Equal(isSeen, thread.Enabled);
        }

        Ask("actor.all[18]:destroy()");
        // The new entity may receive the pooled objects of the destroyed one. The link must not
        // take it for its old target and light up again.
        Create("{ 111 }", id: 19);
        Assert.False(thread.Enabled);
    }

    [Fact]
    public void Only_the_spring_bones_of_the_current_parts_are_active()
    {
        // The limit is static. 48 is far above the counts of 1 and 3 expected below, so it does
        // not cut them off.
        SpringBoneContainer.maxBoneCount = 48;
        var player = Create("{ 1003, 1102 }");
        var container = player.modelView!.GetComponent<SpringBoneContainer>()!;
        container.EnableSpringBones(true);
        Assert.Equal(1, container.GetActiveSpringBonesCount());
        Ask("require('game.wardrobe').dress(actor.all[17], { 1001, 1101 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView.IsAllTaskFinished()));
        // Bones are enabled again after the change, because the container has to work from the
        // parts worn now.
        container.EnableSpringBones(true);
        Assert.Equal(3, container.GetActiveSpringBonesCount());
        // The component remains on the skeleton's bone after the first hair is taken off, so it
        // must be disabled rather than just left out of the count.
        Assert.False(player.GetBone("Hair")!.GetComponent<SpringBoneEx>()!.Enabled);
    }

    [Fact]
    public void Replacing_a_model_ends_its_effects_and_they_can_be_played_again_on_the_new_one()
    {
        var player = Create("{ 111 }");
        // The script logs the ends of effects and the model change in the order in which they are
        // reported; told returns the log and empties it. The second effect is asynchronous, so the
        // replacement may begin before it has loaded.
        Ask("""
            local body, heard = actor.all[17], {}
            function body:onDestroyEffect(key) heard[#heard + 1] = key end
            function body:onModelChangeLoaded() heard[#heard + 1] = 'changed' end
            function play(key, isAsync)
              body.entity:PlayEffect(key, { effect = key, path = 'skills/shared_light_hit', mountType = 1, bone = 'HP_right_hand', isNoNeedNewCreate = true, isAsync = isAsync })
            end
            function told() local all = table.concat(heard, ' ') heard = {} return all end
            body.entity:refreshEffectView()
            play 'aura'
            play('spark', true)
            """);
        Assert.True(player.effectView!.GetEffectByKey("aura"));
        Dress("{ 112 }");
        // The order matters: both effects have ended by the time the change is reported, so a
        // script can play them again from that callback.
        Assert.Equal("aura spark changed", Ask("return told()"));
        // Parts that return to the pool must not carry the listener to the next character that
        // uses them.
        Assert.Null(Create("{ 111 }", id: 18).GetComponentInChildren<Framework.PoolReturnListener>(includeInactive: true));

        // The keys can be used again, and the change of equipment is reported while other loads are still queued behind it.
        Ask("play 'aura' require('game.wardrobe').dress(actor.all[17], { 112, 1102 }) play('spark', true)");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        // Adding part 1102 to outfit 112 does not replace the model, so no end is reported for
        // either effect.
        Assert.Equal("changed", Ask("return told()"));
        Assert.True(player.effectView.GetEffectByKey("aura") && player.effectView.GetEffectByKey("spark"));

        void Dress(string wears)
        {
            Ask($"require('game.wardrobe').dress(actor.all[17], {wears})");
            Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        }
    }

    [Fact]
    public void A_skeleton_reused_after_a_defeat_or_a_run_is_in_its_idle_pose()
    {
        // The height of the hit point depends on the pose, so the value of a fresh standing player
        // serves as the reference.
        float stands = Create("{ 111 }").GetHitHeight(true);
        // Each string completes a script that begins with body, and leaves the skeleton either
        // lying defeated or running.
        foreach (string does in (string[])["entity:UpdateEntityDeadState(true) body.entity:SetAnimatorTrigger('die', true)", "entity:ServerMoveTo(352, 0, 118, 90)"])
        {
            Ask($"local body = actor.all[17] body.{does}");
            for (int i = 0; i < 100; i++) GameLoop.RunFrame(0.02);
            Ask("actor.clear()");
            var next = Create("{ 111 }");
            // One frame lets the animator apply its pose before the height is measured.
            GameLoop.RunFrame(0.02);
            var moves = next.GetComponentInChildren<AnimatorView>()!;
            Assert.Equal(stands, next.GetHitHeight(true), 0.05f);
            Assert.False(moves.entityDead || moves.isRunning || moves.GetComponent<Animator>()!.GetBool("moving"));
        }
    }

    [Fact]
    public void A_player_created_in_water_swims()
    {
        // This place lies in water, with a height of -0.4 instead of the usual 0.
        var swimmer = Create("{ 111 }", id: 18, place: "112, -0.4, 127, 90");
        // Otherwise, the pose is only updated while the camera of the title scene sees the player.
        swimmer.animator!.MovesUnseen = true;
        for (int i = 0; i < 100; i++) GameLoop.RunFrame(0.02);
        // The hit point moves with the pose, so a height within this range tells swimming from
        // other poses after two seconds.
        Assert.InRange(swimmer.GetHitHeight(true), 0.3f, 1.2f);
    }

    [Fact]
    public void A_player_whose_model_is_replaced_during_a_jump_still_lands()
    {
        var player = Create("{ 111 }");
        float ground = player.GetClientPos().Y;
        // The first change only swaps equipment, while the second replaces the whole player by a
        // creature.
        foreach (string change in (string[])["require('game.wardrobe').dress(body, { 112 })", "body.modelInfo, body.modelId = nil, 301 body.entity:ChangeModel(body)"])
        {
            Ask("actor.all[17]:jump()");
            for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.02);
            // After 0.2 seconds the player must clearly be in the air, otherwise the replacement
            // would not happen during the jump.
            Assert.True(player.GetClientPos().Y > ground + 0.3f);
            Ask($"local body = actor.all[17] {change}");
            // Loading may take longer than the jump or the other way round, so both have to be
            // over before the height is compared.
            Assert.True(TemporaryGame.RunUntil(() => !player.IsJumping() && player.modelView!.IsAllTaskFinished()));
            Assert.Equal(ground, player.GetClientPos().Y, 0.01f);
        }
    }

    [Fact]
    public void Landing_ends_the_flight_boost_animation_even_if_the_players_game_object_is_inactive()
    {
        var player = Create("{ 111 }");
        int haste = player.animator!.GetLayerIndex("FlyBoostLayer");
        foreach (bool isSeen in (bool[])[true, false])
        {
            player.ChangeFlyState(true);
            player.ChangeBoostState(true);
            for (int i = 0; i < 20; i++) GameLoop.RunFrame(0.02);
            // The weight must have reached 1 first, or the 0 after landing would prove nothing.
            Assert.Equal(1, player.animator.GetLayerWeight(haste));
            // In the second pass the object is inactive just while the flight ends. It is active
            // again before the frames run, so the animation has to be ended by state and not by
            // something that needed the object to be active at that moment.
            player.GameObject.SetActive(isSeen);
            player.ChangeFlyState(false);
            player.GameObject.SetActive(true);
            for (int i = 0; i < 20; i++) GameLoop.RunFrame(0.02);
            Assert.Equal(0, player.animator.GetLayerWeight(haste));
        }
    }

    /// <summary>A pair of weapons in slot 0 and a single one in slot 1. The sample game has no skill that moves weapons between bones.</summary>
    [Fact]
    public void Weapons_return_to_their_bones_after_a_skill_also_when_replaced_meanwhile()
    {
        var player = Create("{ 111 }");
        // Type 1 marks the pair. The loop copies the fields of hang into it, so they are found by
        // direct iteration as well as by lookup. Since carry is global, the later script can swap
        // the first weapon and keep the second.
        Ask("""
            local hang = { attachHp = 'HP_right_hand', hangHp = 'HP_hang_back', attachHp1 = 'HP_left_hand', hangHp1 = 'HP_hang_shirt', attachHp2 = 'HP_left_hand' }
            local pair = setmetatable({ type = 1 }, { __index = hang })
            for key, value in pairs(hang) do pair[key] = value end
            function carry(first) actor.all[17].entity:ChangeEquips { { modelId = first, primary = true, hangData = pair }, { modelId = 402, hangData = hang } } end
            carry(401)
            """);
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        player.SkillChangeEquipInfo(0, true);
        // Hiding and showing the model must not put the weapon back on its usual bone while the
        // skill holds it at attachHp2.
        player.SetModelVisible(false);
        player.SetModelVisible(true);
        Assert.Equal("HP_left_hand", HeldBy(0));
        for (int place = 0; place < 2; place++)
        {
            player.SkillChangeEquipInfo(place, true);
            player.ChangeEquipState(place, true);
        }

        // Only the first weapon changes, from 401 to 403, while the skill's setting for both slots
        // is still on.
        Ask("carry(403)");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        // The new weapon starts at attachHp, so the skill's bone applied only to the weapon it
        // replaced.
        Assert.Equal("HP_right_hand", HeldBy(0));
        for (int place = 0; place < 2; place++) player.SkillChangeEquipInfo(place, false);
        Assert.Equal(("HP_right_hand", "HP_left_hand"), (HeldBy(0), HeldBy(1)));

        // A missing or inactive weapon gives null, so comparing with a bone name also checks that
        // the weapon is visible.
        string? HeldBy(int place) => player.GetEquipWeaponObj(place) is { ActiveInHierarchy: true } weapon ? weapon.Transform.Parent!.GameObject.Name : null;
    }

    [Fact]
    public void X_ray_materials_also_apply_to_parts_loaded_later()
    {
        var player = Create("{ 111 }");
        // X-ray is switched on before the new parts are requested, so they can only get the
        // material when they arrive.
        player.EnableXRay(true);
        Ask("require('game.wardrobe').dress(actor.all[17], { 112, 1102 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        var body = player.modelView!.GetPartObjs(2)![0]!.GetComponentInChildren<SkinnedMeshRenderer>()!;
        Assert.EndsWith("_XRay", body.SharedMaterial!.Shader.Name);
        player.EnableXRay(false);
        // Switching it off must restore the shader on the part that never showed it before.
        Assert.Equal("RV/Standard/SimplePBR", body.SharedMaterial.Shader.Name);
    }

    [Fact]
    public void Scripts_can_set_animator_parameters_dismount_a_player_and_scale_its_model()
    {
        var player = Create("{ 111 }");
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => player.mount));
        var horse = player.mount!;
        // The horse runs when it is dismounted, so the check below can tell whether dismounting
        // stops it.
        horse.StartMoveAnim(5);
        // The comparison with false is exact: nil would not pass. HangMount with nil is the way a
        // script dismounts a player.
        Ask("""
            local body, entity = actor.all[17], actor.all[17].entity
            assert(entity:ClientAnimMove() == false)
            entity:SetAnimatorBool(Animator.HashOf 'moving', true)
            assert(entity.skeletonView:GetNearestHitPosition(0, 0, 0))
            entity:HangMount(nil)
            body.modelScale = 1.5
            entity:ChangeModel(body)
            """);
        Assert.True(player.animator!.GetBool("moving"));
        Assert.False(horse.getIsRunning() || player.mount || horse.Transform.IsChildOf(player.Transform));
        // The scale is applied to the positionAgent, not to the entity's own transform.
        Assert.Equal(1.5f, player.positionAgent!.LocalScale.X);
    }

    /// <summary>The player has equipment and rides a mount.</summary>
    [Fact]
    public void A_mount_passed_to_a_second_rider_ignores_a_late_dismount_of_the_first_and_survives_the_removal_of_the_second()
    {
        var (first, second) = (Create("{ 111 }"), Create("{ 111 }", id: 18));
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => first.mount));
        // The second rider gets the horse before the first lets go of it, which is the order that
        // could make the first take it away again.
        Ask("local horse = actor.all[17].horse actor.all[18].isRide = true actor.all[18].entity:HangMount(horse) actor.all[17].entity:UnHangMount(horse)");
        var horse = (Entity)Ask("return actor.all[17].horse.entity")!;
        Assert.True(horse.Transform.IsChildOf(second.Transform));

        // A late call to dismount the first player must not stop the second one, whose removal must not destroy the first one's horse.
        second.StartMoveAnim();
        first.UnHangMount(null);
        Assert.True(second.mount!.getIsRunning());
        second.OnDestroyEntity();
        // Destruction may be deferred to the end of the frame, so one frame has to pass before the
        // horse's survival means anything.
        GameLoop.RunFrame(0.02);
        Assert.True(horse);
    }
}
