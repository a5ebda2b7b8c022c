/*
 * Checks how a world position becomes a footstep sound: the colour of a scene picture at that
 * position gives the material, and the material picks an entry of a Lua table. The test loads the
 * table with the boots first, then the area with its picture, and probes positions. Later calls on
 * the same manager replace the footwear and remove the area.
 */
using Engine.Graphics;
using KX;
using KX.Core;
using KX.Manager;
using Scripting;

namespace Client.Tests.Movement;

public sealed class FootstepsTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Footstep_sounds_depend_on_the_ground_material_and_on_boots_or_hooves()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        LuaResManager.SignLuaScriptAsInited();
        var manager = new GameObject("steps").AddComponent<FootstepsManager>();
        Assert.Null(manager.getFootstepInfo(0, 0));

        manager.InitFootstepsInfo(Table("{ { surfaceMaterial = 'stone', soundEffect = 2, footLeftEffect = 'spark' }, { surfaceMaterial = 'null', soundEffect = 1 } }"), "boots");
        var picture = new Texture2D(2, 2);
        picture.SetPixels([new Color32(204, 25, 25), new Color32(128, 128, 128), new Color32(0, 0, 255), new Color32(0, 255, 0)]);
        // Four units in each direction spread over two pixels, so a pixel covers 2 x 2, and (10,
        // 22.5) falls on the third one, blue. The maximum is exclusive: x = 14 is outside and,
        // like grey, has no material but still gets the entry named 'null'. Ocean and grass have
        // no entry, hence no info.
        manager.InitSceneInfo(Table("{ min = { 10, 0, 20 }, max = { 14, 0, 24 } }"), picture);
        foreach (var (x, z, material, surface) in new (float, float, string?, float?)[]
        {
            (10, 20, "stone", 2), (12, 20, null, 1), (10, 22.5f, "ocean", null), (13.9f, 23.9f, "grass", null), (14, 20, null, 1), (10, 19.9f, null, 1),
        })
            Assert.Equal((material, surface), (manager.GetMaterial(x, z), manager.getFootstepInfo(x, z)?.surface));

        Assert.Equal(("event:/Fx/Character/CharacterFootSteps/boots", "spark"), (manager.getFootstepInfo(10, 20)!.sound, manager.getFootstepInfo(10, 20)!.leftFx));
        manager.SetCurFootstepSound("hooves");
        manager.InitSceneInfo(null, picture);
        Assert.Equal(("null", "event:/Fx/Character/CharacterFootSteps/hooves"), (manager.getFootstepInfo(10, 20)!.material, manager.getFootstepInfo(10, 20)!.sound));
    }

    private static LuaTable Table(string text) => (LuaTable)AppFacade.luaManager.DoString($"return {text}")![0]!;
}
