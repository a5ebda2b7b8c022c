/*
 * Base for tests that need real characters: it boots the packed game to its title scene, then
 * offers helpers that create players through Lua and read their heads. The constructor does this
 * for each test and leaves an empty actor list, and Dispose ends the temporary game. Ask is the
 * way into Lua that the creating helpers share; the scripts rely on the global actor set here.
 */
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Characters;

/// <summary>Starts the packed game up to its title scene, and creates characters there.</summary>
[Collection(typeof(PackedGames))]
public abstract class CharacterTest : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    protected CharacterTest(PackedGame packed)
    {
        // The package has to be in use before GlobalGenerator starts the game from it.
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        Ask("actor = require('game.actor') actor.clear()");
        GameLoop.RunFrame(0.02);
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The isMainPlayer flag makes the script return an EntityMainPlayer.
    /// </summary>
    protected static EntityMainPlayer CreateHero()
    {
        var hero = (EntityMainPlayer)Ask("local body = { id = 5, isMainPlayer = true, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 111 }) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => hero.modelView!.IsAllTaskFinished()));
        return hero;
    }

    /// <summary>
    /// Both wears and place are Lua source pasted into the script. The player is returned fully
    /// loaded, and scripts find it as actor.all[id].
    /// </summary>
    protected static EntityPlayer Create(string wears, int id = 17, string place = "152, 0, 118, 90")
    {
        var player = (EntityPlayer)Ask($"local body = {{ id = {id}, position = {{ {place} }} }} require('game.wardrobe').dress(body, {wears}) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => player.modelView!.IsAllTaskFinished()));
        return player;
    }

    protected static SkinnedMeshRenderer HeadOf(EntityPlayer player) => HeadOf(player.modelView!);

    /// <summary>
    /// Index 1 holds the head among the model's parts.
    /// </summary>
    protected static SkinnedMeshRenderer HeadOf(ModelView model) => model.GetPartObjs(1)![0]!.GetComponentInChildren<SkinnedMeshRenderer>()!;

    protected static float Shape(SkinnedMeshRenderer head, string name) => head.GetBlendShapeWeight(head.Mesh!.FindBlendShape(name));

    /// <summary>
    /// A script that returns nothing yields null, as does one whose first value is nil.
    /// </summary>
    protected static object? Ask(string script) => AppFacade.luaManager.DoString(script) is [var first, ..] ? first : null;
}
