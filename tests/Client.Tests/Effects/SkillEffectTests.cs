/*
 * Plays the packed sample game's effects through EffectView and checks them by comparison, not
 * against fixed values. One test casts the same effect from two places and compares the paths in
 * each caster's own coordinates. The other plays every effect in cfg/looks.lua as two new copies
 * and as a pooled one; Watch records the range of each value over time, and Compare reports ranges
 * that differ. Random numbers are seeded there, so that chance can't cause differences.
 */
using Addons.Pooling;
using Engine.Rendering;
using Engine.Rendering.Particles;
using Framework;
using KX;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace Client.Tests.Effects;

/// <summary>The effects of the sample game, as its skills play them.</summary>
[Collection(typeof(PackedGames))]
public sealed class SkillEffectTests : IDisposable
{
    private const float Frame = 1 / 30f, Step = 0.04f;

    /// <summary>A script that returns all effects in cfg/looks.lua, with the parameters that they are played with.</summary>
    private const string Plays = """
        local all = {}
        local function add(look)
          if look.effect then all[#all + 1] = look end
          for _, part in pairs(look) do
            if type(part) == 'table' then add(part) end
          end
        end
        add(readLooks())
        function all:of(number, me, foe)
          local look = self[number]
          look.__index = look
          return setmetatable({
            delay = 0,
            zhangxinleiInfo = { start = me, target = foe },
            EffectSelfMoveBaseTarget = foe,
            youhunInfo = { target = foe },
            bezierPathInfo = { targetPos = { x = 0, y = 0, z = 8 } },
            flyTarget = foe.positionAgent,
            pilihuixuanzhanInfo = look.wields and { modelId = 401, path = 'item/401/prefabs/401.prefab', weaponScale = 1.2, isAsync = false } or nil,
          }, look)
        end
        return all
        """;

    private readonly TemporaryGame game = new();
    private readonly PackedGame packed;

    public SkillEffectTests(PackedGame packed)
    {
        this.packed = packed;
        // The packed game is selected before the managers are added and the resource manager is
        // initialized.
        packed.Use();
        game.Add<AsyncRequestManager>();
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Add<SpawnPool>();
        game.Add<ResourcesManager>();
        LuaResManager.SignLuaScriptAsInited();
        AppFacade.resManager.handler = new ResourcesManagerHandler();
        AppFacade.resManager.InitResourcesManager();
    }

    public void Dispose() => game.Dispose();

    /// <summary>Compares a caster at the world's origin with a distant one that aims towards the origin.</summary>
    [Theory]
    [InlineData("skills/heron", "mountType = 3")]
    [InlineData("skills/heron", "mountType = 0")]
    [InlineData("skills/heron", "mountType = 4")]
    [InlineData("skills/thrown_lantern", "mountType = 0, position = { 0.3, 1.5, 0.4 }")]
    [InlineData("skills/skipping_stone", "mountType = 0, position = { 0.2, 0, 0.5 }")]
    [InlineData("foes/clod", "mountType = 0, position = { 0.3, 1.8, 0.4 }")]
    public void A_projectile_takes_the_same_path_relative_to_any_caster(string path, string table)
    {
        // Pooled effects have been used elsewhere before.
        foreach (var one in new[] { Cast(path, table, default, 0), Cast(path, table, default, 0) }) one.View.DestroyAllEffect();
        // From (12, 0, -14) a yaw of 320 points along about (-0.64, 0, 0.77), back towards the
        // origin. The two casters thus differ in both position and direction.
        var (here, there) = (Cast(path, table, default, 0), Cast(path, table, new Vector3(12, 0, -14), 320));
        float farthest = 0;
        for (float time = 0; time < 1.1f; time += Frame)
        {
            GameLoop.RunFrame(Frame);
            var (pieces, others) = (here.Pieces(), there.Pieces());
            // The same parts must be active in the same order in each frame, which also makes the
            // pairs below valid.
            Assert.Equal(pieces.Select(static piece => piece.Name), others.Select(static piece => piece.Name));
            foreach (var (piece, other) in pieces.Zip(others))
            {
                Assert.True(Vector3.Distance(piece.Place, other.Place) < 0.01f, $"{piece.Name} is at {piece.Place} after {time:0.00} s, and at {other.Place}.");
                farthest = MathF.Max(farthest, piece.Place.Z);
            }
        }

        // The target is 8 ahead. Without this check two projectiles that never move would pass as
        // equal.
        Assert.InRange(farthest, 6, 15);
    }

    /// <summary>Compares a reused effect with two new copies, after uses that ended in different ways.</summary>
    [Fact]
    public void A_reused_skill_effect_plays_like_a_new_one()
    {
        // The file returns a table, so its text is wrapped in a function that Plays can call as
        // readLooks. In the result, "of" builds a new table per play whose own fields, such as a
        // delay of 0, take precedence, while other fields are looked up in the effect's entry.
        var plays = (LuaTable)AppFacade.luaManager.DoString($"local function readLooks() {packed.ReadScript("cfg/looks.lua")} end {Plays}")![0]!;
        var me = Somebody("me", default);
        var foe = Somebody("foe", new Vector3(0, 0, 8));
        var view = me.GameObject.AddComponent<EffectView>();
        view.InitEffect(me.positionAgent, null, null, null);
        var problems = new List<string>();
        GameLoop.RunFrame(0.01);
        // Lua lists start at 1. Length counts just the collected effects, not the function stored
        // under "of".
        for (int i = 1; i <= plays.Length; i++)
        {
            var (first, second) = (WatchNew(i), WatchNew(i));
            var used = Play(i);
            Watch(used);
            view.DestroyAllEffect();
            // Starts the second play and also proves that the pool handed out the same object;
            // otherwise the test would compare yet another new copy.
            Assert.Same(used, Play(i));
            Run(8);
            view.HideEffect();
            Run(1);
            view.ShowEffect();
            // This play is disturbed on purpose: hidden, shown, faded to 0 within 0.1 s and cut
            // off after 0.16 s more. None of that may be visible in the next play.
            used.GameObject.GetOrAddComponent<EffectFade>().Play(1, 0, 0.1f);
            Run(4);
            view.DestroyAllEffect();

            Assert.Same(used, Play(i));
            var again = Watch(used);
            view.DestroyAllEffect();
            // Destroyed rather than left in the pool, so that it can't be handed out later as a
            // new copy.
            EngineObject.DestroyNow(used.GameObject);
            // Differences are collected over all effects, so one failure message lists them
            // together.
            problems.AddRange(Compare(first, second, again));
        }

        Assert.Empty(problems);

        Dictionary<string, (float Least, float Most)> WatchNew(int number)
        {
            var copy = Play(number);
            var seen = Watch(copy);
            view.DestroyAllEffect();
            // DestroyAllEffect alone would return the copy to the pool, and the next call would
            // get a used one.
            EngineObject.DestroyNow(copy.GameObject);
            return seen;
        }

        Transform Play(int number)
        {
            // Seeding before the effect is created gives each copy the same random choices at its
            // start.
            SharedRandom.Seed(0);
            var table = plays.Call<LuaTable>("of", LuaValue.From(number), LuaValue.From(me), LuaValue.From(foe))!;
            return view.PlayEffect("play", table, null)!;
        }
    }

    private static void Run(int steps)
    {
        for (int i = 0; i < steps; i++) GameLoop.RunFrame(Step);
    }

    /// <summary>Returns the differences between a reused effect, <paramref name="again"/>, and two new copies.</summary>
    internal static IEnumerable<string> Compare(Dictionary<string, (float Least, float Most)> first, Dictionary<string, (float Least, float Most)> second, Dictionary<string, (float Least, float Most)> again)
    {
        foreach (string what in first.Keys.Union(second.Keys).Union(again.Keys))
        {
            // A value that was never recorded counts as (0, 0). A part that new copies show, with
            // "there" at (1, 1), is thus reported if the reused effect lacks it.
            var (one, two, now) = (first.GetValueOrDefault(what), second.GetValueOrDefault(what), again.GetValueOrDefault(what));
            // It may start a frame earlier or later.
            float slack = 0.02f + (0.3f * (one.Most - one.Least));
            if (!IsLike(one.Least, two.Least, now.Least, slack) || !IsLike(one.Most, two.Most, now.Most, slack)) yield return $"{what}: {now} in place of {one} or {two}";
        }
    }

    /// <summary>
    /// Whether the reused effect's value is close to that of a new copy. The difference between two new copies is allowed, since some values
    /// depend on the time.
    /// </summary>
    private static bool IsLike(float one, float two, float now, float slack) => MathF.Min(MathF.Abs(now - one), MathF.Abs(now - two)) <= slack + MathF.Abs(one - two);

    internal static Dictionary<string, (float Least, float Most)> Watch(Transform effect)
    {
        var seen = new Dictionary<string, (float Least, float Most)>();
        // 60 steps of 0.04 s cover the first 2.4 s of a play.
        for (int frame = 0; frame < 60; frame++)
        {
            // Seeding in each frame keeps a different number of random calls in one frame from
            // shifting the numbers of the next.
            SharedRandom.Seed(0);
            GameLoop.RunFrame(Step);
            Look(effect, effect.GameObject.Name, seen);
        }

        return seen;
    }

    private static void Look(Transform piece, string name, Dictionary<string, (float Least, float Most)> seen)
    {
        // A hidden part leaves no values, and its children are skipped with it. Its ranges
        // therefore cover only the time when it is active.
        if (!piece.GameObject.ActiveInHierarchy) return;
        Note("there", 1);
        var (place, size) = (piece.Position, piece.WorldScale);
        Note("x", place.X);
        Note("y", place.Y);
        Note("z", place.Z);
        Note("size", size.Length());
        Note("ahead", piece.Forward.X);
        Note("up", piece.Up.Y);
        if (piece.GetComponent<Renderer>() is { } renderer)
        {
            if (renderer.Enabled) Note("seen", 1);
            if (renderer.SharedMaterial is { } material)
            {
                Note("tint", material.GetColor("_TintColor").A);
                Note("colour", material.GetColor("_MainColor").A);
                Note("picture", material.MainTextureOffset.X + material.MainTextureOffset.Y);
            }

            if (renderer is LineRenderer line) Note("points", line.PointCount);
            // Records merely whether there are particles, since their exact number may vary.
            if (renderer is ParticleSystem particles) Note("particles", particles.Count > 0 ? 1 : 0);
        }

        // The key is the path of names from the effect down. Siblings with equal names share a
        // key, and their ranges merge.
        for (int i = 0; i < piece.ChildCount; i++) Look(piece.GetChild(i), $"{name}/{piece.GetChild(i).GameObject.Name}", seen);

        void Note(string what, float value)
        {
            // The first value serves as both bounds, so a range never includes a zero that wasn't
            // seen.
            var (least, most) = seen.GetValueOrDefault($"{name} {what}", (value, value));
            seen[$"{name} {what}"] = (MathF.Min(least, value), MathF.Max(most, value));
        }
    }

    private static Entity Somebody(string name, Vector3 place)
    {
        var somebody = new GameObject(name).AddComponent<Entity>();
        somebody.positionAgent = new GameObject("agent").Transform;
        // Only the agent is moved; the entity's own object stays where it was created.
        somebody.positionAgent.Position = place;
        return somebody;
    }

    /// <summary>Plays an effect on an entity with a target eight metres ahead.</summary>
    /// <param name="path">The path of the effect's prefab.</param>
    /// <param name="table">Further parameters of the effect: fields of a Lua table.</param>
    private static Caster Cast(string path, string table, Vector3 place, float yaw)
    {
        var agent = new GameObject("agent").Transform;
        agent.SetPositionAndRotation(place, Mathx.Euler(new Vector3(0, yaw, 0)));
        var foe = new GameObject("foe").AddComponent<Entity>();
        foe.positionAgent = foe.Transform;
        foe.Transform.Position = agent.TransformPoint(new Vector3(0, 0, 8));
        var view = new GameObject("caster").AddComponent<EffectView>();
        view.InitEffect(agent, null, null, null);

        var (x, y, z) = (foe.Transform.Position.X, foe.Transform.Position.Y, foe.Transform.Position.Z);
        // Invariant formatting writes decimals with a point in every culture, as Lua requires; a
        // comma would split a number into two fields. Doubled braces produce single ones.
        var cast = (LuaTable)AppFacade.luaManager.DoString(FormattableString.Invariant(
            $"return {{ effect = 'cast', path = '{path}', {table}, bezierPathInfo = {{ targetPos = {{ x = {x}, y = {y}, z = {z} }} }} }}"))![0]!;
        // An entity is an object and can't be written into the script's text, so it is added to
        // the finished table.
        cast.Set("EffectSelfMoveBaseTarget", LuaValue.From(foe));
        var effect = view.PlayEffect("cast", cast, null)!;
        // Gives ground-following projectiles a flat ground at height 0, the same for both casters.
        if (effect.GetComponent<EffectSelfMoveBase>() is { } traveller) traveller.getMapHeightFunc = static (_, _, _) => 0;
        return new Caster(view, agent, effect);
    }

    private sealed record Caster(EffectView View, Transform Agent, Transform Effect)
    {
        /// <summary>The active parts of the effect, with their positions relative to the caster.</summary>
        public (string Name, Vector3 Place)[] Pieces()
        {
            var all = new List<Transform>();
            Effect.GameObject.GetComponentsInChildren(all);
            // In the caster's coordinates, equal casts give equal places wherever the caster
            // stands and looks.
            return [.. all.Select(piece => (piece.GameObject.Name, Agent.InverseTransformPoint(piece.Position)))];
        }
    }
}
