using Engine.Animation;
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Game;
using KX.Utility;

namespace Client.Tests.Characters;

/// <summary>Characters assembled from parts, as the sample game's scripts and templates create them.</summary>
[Collection(typeof(PackedGames))]
public sealed class AvatarTests : IDisposable
{
    /// <summary>A script that changes one of four characters at random, also to missing models, without waiting for the last change.</summary>
    private const string RandomModelChanges = """
        local actor, wardrobe = require 'game.actor', require 'game.wardrobe'
        math.randomseed(7)
        local places, made = wardrobe.slots, 0
        function change()
          local id = 20 + math.random(4)
          local body, way = actor.all[id], math.random(12)
          if not body then
            made = made + 1
            body = { id = id, position = { 152, 0, 118, 90 } }
            wardrobe.dress(body, { 401 })
            actor.create('Player', body)
          elseif way <= 6 then
            wardrobe.dress(body, wardrobe.step(body.wears, places[math.random(#places)], math.random(3)))
          elseif way == 7 then
            body.modelInfo.head, body.modelInfo.eyeball, body.weaponsInfo[1].modelId = 99, 99, 499
            body.entity:ChangeModel(body)
          elseif way == 8 then
            body.entity.modelView:SetModelVisible(math.random(2) == 1)
          elseif way == 9 then
            body.entity:ChangeEquipState(0, math.random(2) == 1)
          elseif way == 10 then
            require('core.messages').send('HIGHLIGHT_MODEL', { id = id, duration = 0.1 })
          elseif way == 11 then
            body.modelInfo, body.modelId = nil, 301
            body.entity:ChangeModel(body)
            body.modelId = nil
          elseif math.random(4) == 1 then
            body:destroy()
          end
        end
        """;

    /// <summary>
    /// A script that makes random calls on an entity, also from its callbacks. For comparison, it then creates a second entity with only the last
    /// requests.
    /// </summary>
    private const string RandomRequests = """
        local actor, locomotion, wardrobe = require 'game.actor', require 'game.locomotion', require 'game.wardrobe'
        local materials, keys = { 'Procedural/vaults/stone', 'ui/bar' }, { 'aura', 'spark' }
        local body, request, isReacting, ended, played

        local function createBody(id)
          local made = { id = id, position = { 152, 0, 118, 90 } }
          wardrobe.dress(made, { 111 })
          return made
        end

        --- Shows the requested model: one in parts, one in one piece, or none.
        local function show(what, entity)
          what.modelId, what.hideModel = request.modelId, request.isHidden
          if what == body then hasBody, hasChanged = request.isHidden, request.isHidden end
          entity:ChangeModel(what)
        end

        local calls = {
          function() -- Changes the table that is shown already.
            body.modelInfo.physique = 110 + math.random(2)
            body.modelInfo.body, body.modelInfo.head = math.random(3), math.random(0, 3)
            body.weaponsInfo[1].modelId = 400 + math.random(3)
            request.modelId, request.isHidden = nil, nil
            show(body, body.entity)
          end,
          function() request.modelId, request.isHidden = 300 + math.random(3), nil show(body, body.entity) end,
          function() request.isHidden = math.random(3) == 1 or nil show(body, body.entity) end,
          function()
            local material = materials[math.random(#materials)]
            if request.isHidden or request.modelId then request.materials.whole[material] = true end
            if request.isHidden or not request.modelId then request.materials.parts[material] = true end
            body.entity:AddOtherMat(material, 0)
          end,
          function()
            local material = materials[math.random(#materials)]
            request.materials.whole[material], request.materials.parts[material] = nil, nil
            body.entity:RemoveOtherMat(material, 0)
          end,
          function() request.isVisible = math.random(2) == 1 body.entity:SetModelVisible(request.isVisible) end,
          function() body.entity.GameObject:SetActive(math.random(3) > 1) end,
          function()
            played = played + 1
            local weapon = math.random(2) == 1
            body.entity:PlayEffect(keys[math.random(#keys)], {
              effect = 'spark', path = 'skills/shared_light_hit', instanceId = played, isAsync = math.random(2) == 1, mountType = weapon and 8 or 1,
              bone = 'HP_right_hand', equipId = 0, duration = math.random(3) * 0.1 })
          end,
          function() body.entity:StopEffect(keys[math.random(#keys)]) end,
          function() require('core.messages').send('SLOWDOWN_MODEL', { id = 17, duration = 0.1 }) end,
          function() require('core.messages').send('HIGHLIGHT_MODEL', { id = 17, duration = 0.1 }) end,
          function() request.throughWalls = math.random(2) == 1 body.entity:EnableXRay(request.throughWalls) end,
          function() body.entity:SetFacialInfo(math.random(2) == 1 and body.face or nil) end,
          function() body.entity:ChangeEquips(body.weaponsInfo) end,
          function() body.entity:ChangeEquipState(0, math.random(2) == 1) end,
          function() body.entity:SkillChangeEquipInfo(0, math.random(2) == 1) end,
          function()
            body.weaponsInfo[2] = { modelId = 400 + math.random(3), hangData = { attachHp = 'HP_left_hand', hangHp = 'HP_hang_back' } }
            body.entity:ChangeEquips(body.weaponsInfo)
          end,
          function() locomotion.setGait(body, math.random(2) == 1 and 'RIDING' or 'ON_FOOT') end,
          function() if body.horse then body.horse.modelId = math.random(2) == 1 and 501 or 301 body.horse.entity:ChangeModel(body.horse) end end,
        }

        local function react() if isReacting and math.random(2) == 1 then calls[math.random(#calls)]() end end

        function start(seed)
          math.randomseed(seed)
          request, ended, played, isReacting = { materials = { whole = {}, parts = {} }, isVisible = true, throughWalls = false }, {}, 0, true
          body = createBody(17)
          body.onLoadedEffect = react
          function body:onModelLoaded() hasBody = true getmetatable(self).__index.onModelLoaded(self) react() end
          function body:onModelChangeLoaded() hasChanged = true react() end
          function body:onDestroyEffect(_, id) ended[id] = (ended[id] or 0) + 1 react() end
          actor.create('Player', body)
          body.entity.modelView.eventSkeletonUnload, body.entity.modelView.eventStartTask = react, react
        end

        function call() calls[math.random(#calls)]() end

        function finish()
          isReacting = false
          body.entity.GameObject:SetActive(true)
          locomotion.setGait(body, 'ON_FOOT')
          body.entity:DestroyAllEffect()
          for id = 1, played do if ended[id] ~= 1 then return ('effect %d ended %s times'):format(id, ended[id]) end end
          local same = createBody(18)
          actor.create('Player', same)
          same.modelInfo, same.weaponsInfo = body.modelInfo, body.weaponsInfo
          show(same, same.entity)
          for material in pairs(request.materials[request.modelId and 'whole' or 'parts']) do same.entity:AddOtherMat(material, 0) end
          same.entity:SetModelVisible(request.isVisible)
          same.entity:EnableXRay(request.throughWalls)
          for _, one in ipairs { body, same } do one.entity:SetFacialInfo(body.face) end
          body.entity:ChangeEquipState(0, false)
          body.entity:SkillChangeEquipInfo(0, false)
          return ''
        end
        """;

    private readonly TemporaryGame game = new(hasManagerObject: false);

    public AvatarTests(PackedGame packed)
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        Ask("actor = require('game.actor') actor.clear()");
        GameLoop.RunFrame(0.02);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_customized_face_can_be_reset_and_its_shape_and_touch_highlight_appear_on_no_other_character()
    {
        var player = Create("{ 1501, 2002, 2104, 3205 }");
        var head = HeadOf(player);
        Assert.Equal((100, 0), (Shape(head, "nose"), Shape(head, "chin")));
        Assert.Equal("RV/Standard/Face", head.SharedMaterial!.Shader.Name);
        // The server assigns another id to the player.
        Ask("local body = actor.all[17] body.id = 18 body.entity:RefreshTriggerView() require('core.messages').send('CHANGE_FACIAL_INFO', { id = 18, morphs = { nose = 60 } })");
        Assert.Equal(60, Shape(head, "nose"));
        player.modelView!.CreateFacialView().SetFacialInfo(null);
        Assert.Equal((0, "RV/Standard/SimplePBR"), (Shape(head, "nose"), head.SharedMaterial.Shader.Name));

        // In the face editor, this head shows the touch mask. Models that others wear don't.
        player.modelView.BindFacialTouch(new GameObject("touch").AddComponent<FacialTouch>());
        player.modelView.CreateFacialView().SetFacialInfo(null);
        Assert.Equal([head], FindGlowing(player));
        Ask("require('game.wardrobe').dress(actor.all[17], { 112 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView.IsAllTaskFinished()));
        Assert.Empty(FindGlowing(Create("{ 1501 }", id: 19)));
        Assert.Equal([HeadOf(player)], FindGlowing(player));

        Ask("require('game.wardrobe').dress(actor.all[17], { 3205 })");
        Ask("actor.clear()");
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
        var player = (EntityPlayer)Ask("body = { id = 17, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 111 }) return actor.create('Player', body).entity")!;
        for (int i = 0; !player.modelView!.IsAllTaskFinished(); i++)
        {
            if (i == 3) Ask("require('game.wardrobe').dress(body, { 1002, 1102, 1202, 1302, 1402 })");
            GameLoop.RunFrame(0.02);
            var skins = new List<SkinnedMeshRenderer>();
            player.GetComponentsInChildren(skins);
            var seen = skins.Select(static skin => skin.Transform.Parent!.Name).Where(static name => name.StartsWith("111_")).Distinct();
            Assert.Contains(seen.Count(), (int[])[0, 5]);
        }
    }

    [Fact]
    public void A_weapon_still_loading_when_its_effect_ends_is_not_shown_by_the_next_effect_that_reuses_the_object()
    {
        var player = Create("{ 111 }");
        var template = new GameObject("whirl");
        template.AddComponent<PilihuixuanzhanCtrl>();
        AppFacade.spawnPool.CreatePool("effect/prefabs/whirl.prefab", template);
        // No other test loads this weapon: a cached one would be there at once.
        Ask("actor.all[17].entity:PlayEffect('whirl', { effect = 'whirl', path = 'whirl', pilihuixuanzhanInfo = { modelId = 416, path = 'Item/416/prefabs/416.prefab' } })");
        Ask("actor.all[17].entity:StopEffect 'whirl' actor.all[17].entity:PlayEffect('next', { effect = 'whirl', path = 'whirl' })");
        for (int i = 0; i < 50; i++) GameLoop.RunFrame(0.02);
        Assert.False(player.effectView!.GetEffectByKey("next")!.GetComponent<PilihuixuanzhanCtrl>()!.weaponGo);
    }

    /// <summary>Link effects are attached to bones, and fire effects to a skin, so the next entity must not get the same objects.</summary>
    [Fact]
    public void The_old_skeleton_of_a_player_who_turns_into_a_creature_is_destroyed()
    {
        var body = new List<Component>();
        Create("{ 111, 1003 }").skeletonView!.GetComponentsInChildren(body, includeInactive: true);
        body.RemoveAll(static part => part.GameObject.Name == "ModelRoot");
        Assert.True(body.Count > 50);
        Ask("local body = actor.all[17] body.modelInfo, body.modelId = nil, 301 body.entity:ChangeModel(body)");
        Assert.DoesNotContain(body, static part => part);
    }

    /// <summary>The pooled effect was played on another entity before, whose model then changes.</summary>
    [Fact]
    public void A_reused_skin_effect_stays_on_its_new_entity_when_the_previous_entity_changes_its_model()
    {
        Create("{ 111 }");
        var second = Create("{ 111 }", id: 18);
        Ask("function turn(id, into) local body = actor.all[id] body.modelInfo, body.modelId = nil, into body.entity:ChangeModel(body) end turn(17, 301) turn(18, 301)");
        Ask("function burn(id) actor.all[id].entity:PlayEffect('sparks', { effect = 'sparks', path = 'skills/live_wire_hit', mountType = 3 }) end");
        Assert.True(TemporaryGame.RunUntil(() => second.modelView!.IsAllTaskFinished()));
        Ask("burn(17) actor.all[17].entity:StopEffect('sparks') burn(18) turn(17, 302)");
        var sparks = second.effectView!.GetEffectByKey("sparks")!.GetComponent<Xifengci_Lei>()!;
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
        foreach (bool isSeen in (bool[])[false, true])
        {
            AppFacade.cutsceneManager.SetEntityVisible(other, isSeen);
            GameLoop.RunFrame(0.02);
            Assert.Equal(isSeen, thread.Enabled);
        }

        Ask("actor.all[18]:destroy()");
        Create("{ 111 }", id: 19);
        Assert.False(thread.Enabled);
    }

    [Fact]
    public void Only_the_spring_bones_of_the_current_parts_are_active()
    {
        SpringBoneContainer.maxBoneCount = 48;
        var player = Create("{ 1003, 1102 }");
        var container = player.modelView!.GetComponent<SpringBoneContainer>()!;
        container.EnableSpringBones(true);
        Assert.Equal(1, container.GetActiveSpringBonesCount());
        Ask("require('game.wardrobe').dress(actor.all[17], { 1001, 1101 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView.IsAllTaskFinished()));
        container.EnableSpringBones(true);
        Assert.Equal(3, container.GetActiveSpringBonesCount());
        Assert.False(player.GetBone("Hair")!.GetComponent<SpringBoneEx>()!.Enabled);
    }

    [Fact]
    public void Replacing_a_model_ends_its_effects_and_they_can_be_played_again_on_the_new_one()
    {
        var player = Create("{ 111 }");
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
        Assert.Equal("aura spark changed", Ask("return told()"));
        Assert.Null(Create("{ 111 }", id: 18).GetComponentInChildren<Framework.PoolReturnListener>(includeInactive: true));

        // The keys can be used again, and the change of equipment is reported while other loads are still queued behind it.
        Ask("play 'aura' require('game.wardrobe').dress(actor.all[17], { 112, 1102 }) play('spark', true)");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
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
        float stands = Create("{ 111 }").GetHitHeight(true);
        foreach (string does in (string[])["entity:UpdateEntityDeadState(true) body.entity:SetAnimatorTrigger('die', true)", "entity:ServerMoveTo(352, 0, 118, 90)"])
        {
            Ask($"local body = actor.all[17] body.{does}");
            for (int i = 0; i < 100; i++) GameLoop.RunFrame(0.02);
            Ask("actor.clear()");
            var next = Create("{ 111 }");
            GameLoop.RunFrame(0.02);
            var moves = next.GetComponentInChildren<AnimatorView>()!;
            Assert.Equal(stands, next.GetHitHeight(true), 0.05f);
            Assert.False(moves.entityDead || moves.isRunning || moves.GetComponent<Animator>()!.GetBool("moving"));
        }
    }

    [Fact]
    public void A_player_created_in_water_swims()
    {
        var swimmer = Create("{ 111 }", id: 18, place: "112, -0.4, 127, 90");
        // Otherwise, the pose is only updated while the camera of the title scene sees the player.
        swimmer.animator!.MovesUnseen = true;
        for (int i = 0; i < 100; i++) GameLoop.RunFrame(0.02);
        Assert.InRange(swimmer.GetHitHeight(true), 0.3f, 1.2f);
    }

    [Fact]
    public void A_player_whose_model_is_replaced_during_a_jump_still_lands()
    {
        var player = Create("{ 111 }");
        float ground = player.GetClientPos().Y;
        foreach (string change in (string[])["require('game.wardrobe').dress(body, { 112 })", "body.modelInfo, body.modelId = nil, 301 body.entity:ChangeModel(body)"])
        {
            Ask("actor.all[17]:jump()");
            for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.02);
            Assert.True(player.GetClientPos().Y > ground + 0.3f);
            Ask($"local body = actor.all[17] {change}");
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
            Assert.Equal(1, player.animator.GetLayerWeight(haste));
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
        Ask("""
            local hang = { attachHp = 'HP_right_hand', hangHp = 'HP_hang_back', attachHp1 = 'HP_left_hand', hangHp1 = 'HP_hang_shirt', attachHp2 = 'HP_left_hand' }
            local pair = setmetatable({ type = 1 }, { __index = hang })
            for key, value in pairs(hang) do pair[key] = value end
            function carry(first) actor.all[17].entity:ChangeEquips { { modelId = first, primary = true, hangData = pair }, { modelId = 402, hangData = hang } } end
            carry(401)
            """);
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        player.SkillChangeEquipInfo(0, true);
        player.SetModelVisible(false);
        player.SetModelVisible(true);
        Assert.Equal("HP_left_hand", HeldBy(0));
        for (int place = 0; place < 2; place++)
        {
            player.SkillChangeEquipInfo(place, true);
            player.ChangeEquipState(place, true);
        }

        Ask("carry(403)");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        Assert.Equal("HP_right_hand", HeldBy(0));
        for (int place = 0; place < 2; place++) player.SkillChangeEquipInfo(place, false);
        Assert.Equal(("HP_right_hand", "HP_left_hand"), (HeldBy(0), HeldBy(1)));

        string? HeldBy(int place) => player.GetEquipWeaponObj(place) is { ActiveInHierarchy: true } weapon ? weapon.Transform.Parent!.GameObject.Name : null;
    }

    [Fact]
    public void X_ray_materials_also_apply_to_parts_loaded_later()
    {
        var player = Create("{ 111 }");
        player.EnableXRay(true);
        Ask("require('game.wardrobe').dress(actor.all[17], { 112, 1102 })");
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        var body = player.modelView!.GetPartObjs(2)![0]!.GetComponentInChildren<SkinnedMeshRenderer>()!;
        Assert.EndsWith("_XRay", body.SharedMaterial!.Shader.Name);
        player.EnableXRay(false);
        Assert.Equal("RV/Standard/SimplePBR", body.SharedMaterial.Shader.Name);
    }

    [Fact]
    public void Scripts_can_set_animator_parameters_dismount_a_player_and_scale_its_model()
    {
        var player = Create("{ 111 }");
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => player.mount));
        var horse = player.mount!;
        horse.StartMoveAnim(5);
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
        Assert.Equal(1.5f, player.positionAgent!.LocalScale.X);
    }

    /// <summary>The player has equipment and rides a mount.</summary>
    [Fact]
    public void The_copy_of_a_player_for_a_cutscene_is_complete_even_if_the_player_is_still_loading()
    {
        var player = Create("{ 1003 }");
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => player.mount));
        AppFacade.cutsceneManager.StartCutscene("dawn");
        var copy = (Transform)Ask("copy = KX.AppFacade.cutsceneManager:CopyNpcModel(1, actor.all[17].entity) return copy")!;
        var (skins, others) = (new List<SkinnedMeshRenderer>(), new List<SkinnedMeshRenderer>());
        copy.GetComponentsInChildren(skins);
        player.GetComponentsInChildren(others);
        Assert.Equal(others.Select(static skin => skin.Mesh), skins.Select(static skin => skin.Mesh));
        Assert.All(skins.SelectMany(static skin => skin.Bones), bone => Assert.True(bone!.IsChildOf(copy)));
        Assert.Null(copy.GetComponentInChildren<Entity>(includeInactive: true));
        Ask("KX.AppFacade.cutsceneManager:PlayEffect(copy.GameObject, 'spark', { effect = 'spark', path = 'skills/shared_light_hit', mountType = 1, bone = 'HP_right_hand', isNoNeedNewCreate = true })");
        Assert.Equal("HP_right_hand", copy.GetComponent<EffectView>()!.GetEffectByKey("spark")!.Parent!.GameObject.Name);

        // Copies entities that are still loading. One of them is the hero, whose copy was preloaded.
        foreach (string way in (string[])["CopyNpcModel(2, body.entity)", "CloneMainPlayer { cutsceneName = 'dawn', id = 2, pos = { 152, 0, 118 } }"])
        {
            var late = (Transform)Ask($$"""
                body = { id = 18, isMainPlayer = {{(way.StartsWith("Clone") ? "true" : "false")}}, position = { 152, 0, 118, 90 } }
                require('game.wardrobe').dress(body, { 1501, 2002, 2104, 3205 })
                actor.create('Player', body)
                body.entity:SetFacialInfo(body.face)
                local cutscenes = KX.AppFacade.cutsceneManager
                cutscenes:StartPreLoad 'dawn'
                cutscenes:CloneMainPlayer { cutsceneName = 'dawn', isPreLoad = true, id = 2 }
                return cutscenes:{{way}}
                """)!;
            Assert.Equal(152, AppFacade.cutsceneManager.GetCurrentPos(2)[0]);
            var entity = (Entity)Ask("return body.entity")!;
            Assert.True(TemporaryGame.RunUntil(() => entity.modelView!.IsAllTaskFinished() && late.GetComponent<ModelView>()!.IsAllTaskFinished()));
            late.GetComponentsInChildren(skins);
            entity.GetComponentsInChildren(others);
            Assert.Equal(others.Select(static skin => skin.Mesh!.Name).Order(), skins.Select(static skin => skin.Mesh!.Name).Order());
            Assert.Equal((100, 100), (Shape(HeadOf(entity.modelView!), "nose"), Shape(HeadOf(late.GetComponent<ModelView>()!), "nose")));
            AppFacade.cutsceneManager.MoveModelStart(2, [0, 0, 0]);
            Assert.True(late.GetComponentInChildren<Animator>()!.GetBool("moving"));
        }

        AppFacade.cutsceneManager.EndCutscene("dawn");
        AppFacade.cutsceneManager.EndPreLoad("dawn");
    }

    [Fact]
    public void An_effect_that_a_cutscene_actor_plays_at_the_camera_ends_with_the_cutscene()
    {
        Create("{ 111 }");
        AppFacade.cutsceneManager.StartCutscene("dawn");
        var copy = (Transform)Ask("copy = KX.AppFacade.cutsceneManager:CopyNpcModel(1, actor.all[17].entity) return copy")!;
        Ask("KX.AppFacade.cutsceneManager:PlayEffect(copy.GameObject, 'rain', { effect = 'rain', path = 'skills/shared_light_hit', mountType = 5 })");
        var effect = copy.GetComponent<EffectView>()!.GetEffectByKey("rain")!.GameObject;
        Assert.True(effect.ActiveSelf);
        AppFacade.cutsceneManager.EndCutscene("dawn");
        GameLoop.RunFrame(0.02);
        Assert.False(effect.ActiveSelf);
    }

    [Fact]
    public void A_mount_passed_to_a_second_rider_ignores_a_late_dismount_of_the_first_and_survives_the_removal_of_the_second()
    {
        var (first, second) = (Create("{ 111 }"), Create("{ 111 }", id: 18));
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => first.mount));
        Ask("local horse = actor.all[17].horse actor.all[18].isRide = true actor.all[18].entity:HangMount(horse) actor.all[17].entity:UnHangMount(horse)");
        var horse = (Entity)Ask("return actor.all[17].horse.entity")!;
        Assert.True(horse.Transform.IsChildOf(second.Transform));

        // A late call to dismount the first player must not stop the second one, whose removal must not destroy the first one's horse.
        second.StartMoveAnim();
        first.UnHangMount(null);
        Assert.True(second.mount!.getIsRunning());
        second.OnDestroyEntity();
        GameLoop.RunFrame(0.02);
        Assert.True(horse);
    }

    [Fact]
    public void The_camera_follows_a_hero_held_in_jaws_and_returns_when_the_attacker_despawns()
    {
        var hero = CreateHero();
        // The creature's last effect outlives it for a while, and must not keep the hero attached.
        var creature = (EntityMonster)Ask("return actor.create('Monster', { id = 17, modelId = 303, position = { 152, 0, 118, 90 } }).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => creature.modelView!.IsAllTaskFinished()));
        Ask("actor.all[17].entity:PlayEffect('spark', { effect = 'spark', path = 'skills/shared_light_hit', duration = 3, mountType = 1, bone = 'HP_right_hand', isNoNeedNewCreate = true })");
        // The hero faces another direction, with a raised hand.
        hero.positionAgent!.Rotation = Mathx.Euler(new Vector3(0, 90, 0));
        hero.GetBone("HP_right_hand")!.Position += Vector3.UnitY;
        hero.StartBitten(creature, "HP_right_hand");
        var (hand, view) = (creature.GetBone("HP_right_hand")!, hero.cameraView!.Target);
        GameLoop.RunFrame(0.02);
        Assert.True(view.lookAtTransform!.IsChildOf(hand));
        Assert.InRange(Vector3.Distance(hand.Position, view.lookAtTransform.Parent.FindDescendant("HP_right_hand")!.Position), 0, 0.05f);
        Assert.InRange(Vector3.Distance(hand.Position + Vector3.UnitY, view.lookAtTransform.Position), 0, 0.01f);
        Ask("actor.all[17]:destroy()");
        GameLoop.RunFrame(0.02);
        Assert.True(creature);
        Assert.Equal(hero.cameraTarget, view.lookAtTransform);
        Assert.Null(Create("{ 111 }").GetComponentInChildren<Framework.PoolReturnListener>(includeInactive: true));
        Assert.Equal(152, hero.StopBitten()[0], 3f);
    }

    [Fact]
    public void Exactly_one_model_of_the_hero_is_visible_while_a_cutscene_and_being_held_in_jaws_overlap()
    {
        var hero = CreateHero();
        var other = Create("{ 111 }");
        var cutscenes = AppFacade.cutsceneManager;
        cutscenes.cameraMode = KX.Manager.CutsceneCameraMode.PRESET;
        var steps = new Dictionary<string, Action>
        {
            ["film"] = () => cutscenes.StartCutscene("dawn"),
            ["end"] = () => cutscenes.EndCutscene("dawn"),
            ["bite"] = () => hero.StartBitten(other, "HP_right_hand"),
            ["free"] = () => hero.StopBitten(),
        };
        foreach (string order in (string[])["bite film free end", "film bite end free", "bite film end free", "film bite free end", "bite free film end", "bite bite free"])
        {
            foreach (string step in order.Split(' '))
            {
                steps[step]();
                GameLoop.RunFrame(0.02);
                Assert.Equal((order, step, 2), (order, step, CountHeads()));
            }
        }

        // Counts the visible heads, including that of the other player.
        int CountHeads()
        {
            var mask = hero.cameraView!.targetCamera!.CullingMask;
            var skins = new List<SkinnedMeshRenderer>();
            hero.GetComponentsInChildren(skins);
            other.GetComponentsInChildren(skins);
            return skins.Count(skin => skin.Mesh!.FindBlendShape("nose") >= 0 && (mask & (1 << skin.GameObject.Layer)) != 0);
        }
    }

    [Fact]
    public void Time_scale_camera_and_interface_are_restored_after_the_slow_motion_of_a_boss_defeat_even_if_interrupted()
    {
        var hero = CreateHero();
        Create("{ 111 }");
        // The camera shake is a clip for the whole camera rig, which animates objects by their name.
        var shaken = new GameObject("MainCamera").Transform;
        shaken.SetParent(hero.cameraView!.targetCamera!.Transform, keepWorldPlacement: false);
        foreach (var end in (Action[])[() => hero.GameObject.SetActive(false), hero.StopRoutines, static () => { }])
        {
            Ask("actor.all[5].entity:SetCameraShow(actor.all[17].entity, { y = 9, anim = 'Adapter/Ani/CameraShake/roar.anim', darkTime1 = 0, darkTime2 = 0, darkTime3 = 0 })");
            Assert.True(Time.TimeScale < 1 && !AppFacade.uiManager.uiRootCanvas.GameObject.ActiveSelf && !hero.cameraView.Enabled);
            Assert.True(TemporaryGame.RunUntil(() => shaken.LocalPosition != default));
            end();
            hero.GameObject.SetActive(true);
            Assert.True(TemporaryGame.RunUntil(static () => Time.TimeScale == 1));
            Assert.True(AppFacade.uiManager.uiRootCanvas.GameObject.ActiveSelf && hero.cameraView.Enabled);
            shaken.LocalPosition = default;
        }
    }

    [Fact]
    public void Random_model_changes_leave_no_renderers_after_the_characters_are_removed()
    {
        int before = RenderWorld.Count;
        Ask(RandomModelChanges);
        for (int i = 0; i < 3000; i++)
        {
            Ask("change()");
            if (i % 3 == 0) GameLoop.RunFrame(0.02);
        }

        Ask("actor.clear()");
        for (int i = 0; i < 200; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(before, RenderWorld.Count);
    }

    [Fact]
    public void An_entity_has_its_last_requested_appearance_after_random_calls_some_made_in_callbacks()
    {
        Ask(RandomRequests);
        int before = RenderWorld.Count;
        var exceptions = new List<string>();
        Log.Written += Hear;
        for (int seed = 1; seed <= 100; seed++)
        {
            Ask($"start({seed})");
            for (int i = 0; i < 40; i++)
            {
                Ask("call()");
                for (int frames = i * seed % 4; frames > 0; frames--) GameLoop.RunFrame(0.02);
            }

            Assert.Equal((seed, ""), (seed, Ask("return finish()")));
            var (changed, plain) = ((EntityPlayer)Ask("return actor.all[17].entity")!, (EntityPlayer)Ask("return actor.all[18].entity")!);
            Assert.True(TemporaryGame.RunUntil(() => changed.modelView!.IsAllTaskFinished() && plain.modelView!.IsAllTaskFinished()));
            Assert.Equal((seed, true), (seed, Ask("return hasBody and hasChanged")));
            // Tints and highlights end.
            for (int i = 0; i < 12; i++) GameLoop.RunFrame(0.02);
            Assert.Equal($"seed {seed}\n{Describe(plain)}", $"seed {seed}\n{Describe(changed)}");
            Ask("actor.clear()");
            for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.02);
            Assert.Equal((seed, before), (seed, RenderWorld.Count));
        }

        Log.Written -= Hear;
        Assert.Empty(exceptions);

        void Hear(LogEntry entry)
        {
            if (entry.Level == LogLevel.Exception) exceptions.Add(entry.Message);
        }

        // One line for each visible mesh, with the shaders of its materials.
        static string Describe(EntityPlayer player)
        {
            var renderers = new List<Renderer>();
            player.modelView!.GetComponentsInChildren(renderers);
            return string.Join('\n', renderers.Where(static renderer => renderer.Enabled).Select(static renderer =>
                $"{renderer.GameObject.Name} on {renderer.Transform.Parent!.Name}: {string.Join(", ", renderer.SharedMaterials.Select(static material => material!.Shader.Name).Order())}").Order());
        }
    }

    private static EntityMainPlayer CreateHero()
    {
        var hero = (EntityMainPlayer)Ask("local body = { id = 5, isMainPlayer = true, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 111 }) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => hero.modelView!.IsAllTaskFinished()));
        return hero;
    }

    private static EntityPlayer Create(string wears, int id = 17, string place = "152, 0, 118, 90")
    {
        var player = (EntityPlayer)Ask($"local body = {{ id = {id}, position = {{ {place} }} }} require('game.wardrobe').dress(body, {wears}) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        return player;
    }

    private static SkinnedMeshRenderer HeadOf(EntityPlayer player) => HeadOf(player.modelView!);

    private static SkinnedMeshRenderer HeadOf(ModelView model) => model.GetPartObjs(1)![0]!.GetComponentInChildren<SkinnedMeshRenderer>()!;

    private static float Shape(SkinnedMeshRenderer head, string name) => head.GetBlendShapeWeight(head.Mesh!.FindBlendShape(name));

    private static object? Ask(string script) => AppFacade.luaManager.DoString(script) is [var first, ..] ? first : null;
}
