/*
 * Builds a small level in which a SceneFadeEvent controls a group of scene objects, then lets a
 * hero enter and leave its area by calling OnObjectEnter and OnObjectLeave directly. Setting
 * LoadPrefab on an entry of the group stands for streaming that object in, and null for unloading
 * it. The constructor leaves the first tile loaded and the second not. Frames of 0.1 s change the
 * opacity by 0.1, which Seen reads from the material now on the tile.
 */
using DynamicScene;
using Engine.Graphics;
using Engine.Rendering;
using Framework;

namespace Client.Tests.Effects;

/// <summary>Tests the fade of a roof that consists of two objects, one of which is loaded late. Its group also names an object that doesn't exist.</summary>
public sealed class SceneFadeTests : IDisposable
{
    private readonly Transform hero = new GameObject("hero").Transform;
    private readonly SceneObjectGroup group;
    private readonly SceneFadeEvent fade;
    private readonly MeshRenderer first = Tile(), second = Tile();

    public SceneFadeTests()
    {
        var level = new GameObject("level").AddComponent<Example>();
        (level.data, level.m_Controller) = (new SceneObjectsMap(), new SceneLoadHungry());
        level.data.BlockMap = [new BlockObjectInfo { infoList = [new() { objectId = 1 }, new() { objectId = 2 }] }];
        new GameObject("groups").AddComponent<SceneObjectGroupManager>();
        group = new GameObject("group").AddComponent<SceneObjectGroup>();
        (group.groupKey, group.sceneObjectIDList) = ("roof", [new() { id = 1 }, new() { id = 7 }, new() { id = 2 }]);
        // The group needs some frames to look up its objects. Id 7 isn't in the level and gets no
        // entry, so index 0 stands for object 1 and index 1 for object 2.
        for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.1);
        group.sceneObjectList[0].LoadPrefab = first.GameObject;
        fade = new GameObject("area").AddComponent<SceneFadeEvent>();
        fade.referenceObjectGroupKey = "roof";
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_roof_fades_while_the_hero_is_below_it()
    {
        fade.OnObjectEnter(hero);
        for (int i = 0; i < 4; i++) GameLoop.RunFrame(0.1);
        group.sceneObjectList[1].LoadPrefab = second.GameObject;
        // No frame has run since the second tile was loaded, so it must take over the current
        // opacity, 1 - 4 * 0.1 = 0.6, at once.
        Assert.Equal((0.6f, 0.6f), (Seen(first), Seen(second)));
        for (int i = 0; i < 7; i++) GameLoop.RunFrame(0.1);
        // After 11 frames the fade is complete, and invisible tiles are switched off altogether.
        Assert.Equal((false, false), (first.GameObject.ActiveSelf, second.GameObject.ActiveSelf));

        // Level streaming unloads one object, which gets its own material back.
        group.sceneObjectList[1].LoadPrefab = null;
        Assert.Equal((false, 1), (second.GameObject.ActiveSelf, Seen(second)));

        // A hero who leaves and returns reverses the fade each time.
        fade.OnObjectLeave(hero);
        for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.1);
        fade.OnObjectEnter(hero);
        GameLoop.RunFrame(0.1);
        // Three frames raise the opacity from 0 to 0.3 and one lowers it to 0.2, so a reversal
        // goes on from the current value.
        Assert.Equal((true, 0.2f), (first.GameObject.ActiveSelf, Seen(first)));
        fade.OnObjectLeave(hero);
        for (int i = 0; i < 9; i++) GameLoop.RunFrame(0.1);
        Assert.Equal((1, 0), (Seen(first), first.SharedMaterial!.GetFloat("_DstBlend")));
    }

    [Fact]
    public void A_faded_roof_reappears_when_the_hero_or_the_area_below_it_is_destroyed()
    {
        fade.OnObjectEnter(hero);
        for (int i = 0; i < 11; i++) GameLoop.RunFrame(0.1);
        // OnObjectLeave is never called for a destroyed hero, so the fade itself has to notice
        // that he is gone.
        EngineObject.DestroyNow(hero.GameObject);
        for (int i = 0; i < 11; i++) GameLoop.RunFrame(0.1);
        Assert.Equal((true, 1), (first.GameObject.ActiveSelf, Seen(first)));

        // Any transform can play the hero; the group's serves because the first one is destroyed.
        fade.OnObjectEnter(group.Transform);
        for (int i = 0; i < 11; i++) GameLoop.RunFrame(0.1);
        Assert.False(first.GameObject.ActiveSelf);
        EngineObject.DestroyNow(fade.GameObject);
        // With its component gone nothing could animate the tiles any more, so they must be
        // restored immediately, without a frame.
        Assert.Equal((true, 1), (first.GameObject.ActiveSelf, Seen(first)));
    }

    private static MeshRenderer Tile()
    {
        var tile = new GameObject("tile").AddComponent<MeshRenderer>();
        tile.SharedMaterial = new Material(Shader.Find("Engine/Lit"));
        return tile;
    }

    /// <summary>
    /// Rounding hides the float error of repeated steps of 0.1, which lets the tests compare
    /// exactly.
    /// </summary>
    private static float Seen(MeshRenderer tile) => MathF.Round(tile.SharedMaterial!.GetColor("_MainColor").A, 3);
}
