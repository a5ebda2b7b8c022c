/*
 * Casts effects of the sample game from two places and checks that they fly alike when seen from
 * their casters. The constructor sets up the packed game, its managers and the effect pool, which
 * Cast needs to run a Lua table and play the effect it describes. The test then steps both casts
 * through the same frames and compares their pieces in each caster's own space, where place and
 * direction no longer matter.
 */
using Addons.Pooling;
using Client.Tests.Core;
using Framework;
using KX;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Manager;
using Scripting;

namespace Client.Tests.Effects;

/// <summary>The sample game's own effects, as their skills play them.</summary>
[Collection(typeof(PackedGames))]
public sealed class CastTests : IDisposable
{
    private const float Frame = 1 / 30f;

    private readonly GameInFolder game = new();

    public CastTests(PackedGame packed)
    {
        packed.Use();
        game.Add<AsyncRequestManager>();
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Add<SpawnPool>();
        game.Add<ResourcesManager>();
        LuaResManager.SignLuaScriptAsInited();
        // The handler is set before the manager is initialised.
        AppFacade.resManager.handler = new ResourcesManagerHandler();
        AppFacade.resManager.InitResourcesManager();
    }

    public void Dispose() => game.Dispose();

    /// <summary>One casts at the world's origin. The other has his foe between himself and there.</summary>
    [Theory]
    [InlineData("skills/heron", "mountType = 3")]
    [InlineData("skills/thrown_lantern", "mountType = 0, position = { 0.3, 1.5, 0.4 }")]
    [InlineData("skills/skipping_stone", "mountType = 0, position = { 0.2, 0, 0.5 }")]
    [InlineData("foes/clod", "mountType = 0, position = { 0.3, 1.8, 0.4 }")]
    public void It_flies_alike_from_everywhere(string path, string table)
    {
        // What waits in the pool woke elsewhere.
        foreach (var one in new[] { Cast(path, table, default, 0), Cast(path, table, default, 0) }) one.View.DestroyAllEffect();
        // The second caster looks 8 m along 320 degrees, which puts his foe near (6.9, 0, -7.9),
        // on the way to the origin. A piece that wrongly used world coordinates would then stray
        // from its counterpart.
        var (here, there) = (Cast(path, table, default, 0), Cast(path, table, new Vector3(12, 0, -14), 320));
        float farthest = 0;
        for (float time = 0; time < 1.1f; time += Frame)
        {
            GameLoop.RunFrame(Frame);
            var (pieces, others) = (here.Pieces(), there.Pieces());
            // Zip drops what has no partner, so equal names in equal order are checked first.
            Assert.Equal(pieces.Select(static piece => piece.Name), others.Select(static piece => piece.Name));
            foreach (var (piece, other) in pieces.Zip(others))
            {
                Assert.True(Vector3.Distance(piece.Place, other.Place) < 0.01f, $"{piece.Name} is at {piece.Place} after {time:0.00} s, and at {other.Place}.");
                farthest = MathF.Max(farthest, piece.Place.Z);
            }
        }

        // Two effects that both stand still would also agree. The range proves that a piece really
        // flew towards the foe at 8 m.
        Assert.InRange(farthest, 6, 15);
    }

    /// <summary>Plays it on somebody who looks at a foe, eight metres ahead.</summary>
    private static Caster Cast(string path, string table, Vector3 place, float yaw)
    {
        var agent = new GameObject("agent").Transform;
        agent.SetPositionAndRotation(place, Mathx.Euler(new Vector3(0, yaw, 0)));
        // The foe is its own position agent, so its place is the target.
        var foe = new GameObject("foe").AddComponent<Entity>();
        foe.positionAgent = foe.Transform;
        foe.Transform.Position = agent.TransformPoint(new Vector3(0, 0, 8));
        var view = new GameObject("caster").AddComponent<EffectView>();
        view.InitEffect(agent, null, null, null);

        var (x, y, z) = (foe.Transform.Position.X, foe.Transform.Position.Y, foe.Transform.Position.Z);
        // Invariant formatting writes decimal points on every system. A decimal comma would split
        // a number into two entries of the Lua table.
        var cast = (LuaTable)AppFacade.luaManager.DoString(FormattableString.Invariant(
            $"return {{ effect = 'cast', path = '{path}', {table}, bezierPathInfo = {{ targetPos = {{ x = {x}, y = {y}, z = {z} }} }} }}"))![0]!;
        // An object can't be written in Lua source, so the foe is added to the finished table.
        cast.Set("EffectSelfMoveBaseTarget", LuaValue.From(foe));
        var effect = view.PlayEffect("cast", cast, null)!;
        // No map is loaded here, so travelling effects are told that the ground is at height 0.
        if (effect.GetComponent<EffectSelfMoveBase>() is { } traveller) traveller.getMapHeightFunc = static (_, _, _) => 0;
        return new Caster(view, agent, effect);
    }

    private sealed record Caster(EffectView View, Transform Agent, Transform Effect)
    {
        /// <summary>All that is seen of the effect, where the caster sees it.</summary>
        public (string Name, Vector3 Place)[] Pieces()
        {
            var all = new List<Transform>();
            Effect.GameObject.GetComponentsInChildren(all);
            // Places relative to the caster can be compared directly between the two casts.
            return [.. all.Select(piece => (piece.GameObject.Name, Agent.InverseTransformPoint(piece.Position)))];
        }
    }
}
