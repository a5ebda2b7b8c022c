/*
 * Runs Lua snippets against the client's C# classes and checks the values that cross between the
 * two languages in both directions. The constructor sets up a temporary game with its managers,
 * writes a main script with an empty main function and marks the scripts as initialized before a
 * test runs. Tests then reach Lua through AppFacade, either with a piece of source text or by
 * calling a Lua global that an earlier piece defined. Such globals live in the Lua state, so a
 * function has to be defined before CallLua names it.
 */
using Engine.UI;
using Framework;
using KX;
using KX.Const;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Foundation;

/// <summary>Calls the client's exposed classes from Lua.</summary>
public sealed class ScriptTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public ScriptTests()
    {
        game.Add<LuaManager>();
        game.Add<AsyncRequestManager>();
        // An empty main is enough, because the tests define the Lua functions they call
        // themselves.
        game.Write("STAB/lua/main.lua", "function main() end");
        LuaResManager.SignLuaScriptAsInited();
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Each expression is evaluated after a return, and its single result must equal the expected
    /// value. The character 35 is '#', and 12345 has at least 3 digits, so all five are masked.
    /// SetString returns nothing, so the chain of or goes on: it stores 'x', then nil, and
    /// GetString falls back to 'own'. A table with a gap becomes a JSON object with text keys, and
    /// 0/0 becomes null. The same line is inserted twice, so Update counts 1 row and UpdateAll 2,
    /// which makes 3. The parentheses around pcall drop its error message.
    /// </summary>
    [Theory]
    [InlineData("KX.Utility.PUtil.Format('{0} of {1}', 2, 'x')", "2 of x")]
    [InlineData("KX.Utility.PUtil.Format('{0} of {1}', { 2, 'x' })", "2 of x")]
    [InlineData("KX.Utility.PUtil.StringBuilder('a', 1, 2.5)", "a12.5")]
    [InlineData("KX.Utility.PUtil.StringBuilder({ 1, nil, 'x' })", "1x")]
    [InlineData("KX.Utility.PUtil.FilterWithChar('call 12345', 35, 3)", "call #####")]
    [InlineData("KX.Utility.PUtil.FilterWithStr('call 12345', '?', 3, '!')", "call !")]
    [InlineData("KX.Utility.PUtil.SimpleDecodeString(KX.Utility.PUtil.SimpleEncodeString('text', 'key'), 'key')", "text")]
    [InlineData("KX.Utility.PUtil.getResourceVersionType()", "STAB")]
    [InlineData("KX.Utility.StringPool.Get(KX.Utility.StringPool.ToID('a/b'))", "a/b")]
    [InlineData("KX.Utility.PrefsUtil.GetBool('missing', true)", true)]
    [InlineData("KX.Utility.PrefsUtil.SetString('k', 'x') or KX.Utility.PrefsUtil.SetString('k', nil) or KX.Utility.PrefsUtil.GetString('k', 'own')", "own")]
    [InlineData("KX.Utility.ParseUtil.ToJson({ 1, { 'x' } })", "[1,[\"x\"]]")]
    [InlineData("KX.Utility.ParseUtil.ToJson({ 'sword', [3] = 'potion' })", "{\"1\":\"sword\",\"3\":\"potion\"}")]
    [InlineData("KX.Utility.ParseUtil.ToJson({ 0/0, 1 })", "[null,1]")]
    [InlineData("(function() local u = KX.Utility.PUtil u.apkVersion = nil u.vantkitNoticeDatas = nil return #u.vantkitNoticeDatas .. u.apkVersion end)()", "0")]
    [InlineData("(function() local db, sql = KX.Manager.SQliteManager(), 'DELETE FROM ChatRecord WHERE id = ?1' db:ExecuteSql(sql, 1) return (pcall(db.ExecuteSql, db, sql)) end)()", false)]
    [InlineData("(function() local db, line = KX.Manager.SQliteManager(), SQliteUtils.ChatRecord() db:Insert(line) db:Insert(line) return db:Update(line) + db:UpdateAll(db:FindAllChatRecord()) end)()", 3L)]
    [InlineData("SQliteUtils.ChatRecord():ToString():sub(1, 18)", "[ChatRecord: Id=0,")]
    public void Utility_functions_of_the_client_can_be_called_from_scripts(string expression, object expected) =>
        Assert.Equal([expected], AppFacade.luaManager.DoString($"return {expression}"));

    [Fact]
    public void Client_functions_return_values_to_Lua_call_Lua_callbacks_and_fill_Lua_tables()
    {
        var thing = new GameObject("thing");
        thing.Transform.LocalPosition = new Vector3(1, 2, 3);
        // GetLocalPosition hands its three coordinates to Lua as three results, here 1 + 2 + 3 =
        // 6. The function ask returns right after the call, so it gives an answer only if the
        // callback runs before CheckResourceTypeNeedUpdate returns.
        AppFacade.luaManager.DoString("""
            function read(t) local x, y, z = KX.Utility.TransformEx.GetLocalPosition(t) return x + y + z end
            function ask(kind) local answer KX.Utility.PUtil.CheckResourceTypeNeedUpdate(kind, function(yes) answer = yes end) return answer end
            function files(folder) local found = {} KX.Utility.PUtil.GetFilesRecursion(folder, found) return #found end
            function turn(t) KX.Utility.TransformEx.SetLocalEulerAngles(t, 0, 90, 0) end
            """);
        Assert.Equal(6, AppFacade.instance.CallLua<Transform, int>("read", thing.Transform));
        AppFacade.instance.CallLua("turn", thing.Transform);
        Assert.Equal(90, thing.Transform.LocalEulerAngles.Y, 0.01f);
        Assert.True(AppFacade.instance.CallLua<string, bool>("ask", "STAB"));
        Assert.False(AppFacade.instance.CallLua<string, bool>("ask", "BETA"));
        // The file lies one folder below the searched one, so a count of 1 shows that the search
        // descends and adds to the table that Lua passed in.
        game.Write("saves/deep/one.txt", "");
        Assert.Equal(1, AppFacade.instance.CallLua<string, int>("files", Path.Combine(Folders.Lasting, "saves")));
    }

    [Fact]
    public void A_scene_area_calls_its_configured_script_function_when_an_object_enters()
    {
        AppFacade.luaManager.DoString("areas = { seen = '' } function areas.enter(who, args) areas.seen = who.GameObject.Name .. args end");
        var area = new GameObject("area");
        // The object stays inactive while it is configured, so that its components first become
        // active with their points and function name in place.
        area.SetActive(false);
        // A square with sides of 2 around the origin. The hero is created without a position and
        // so stands inside it.
        area.AddComponent<SceneArea>().points = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];
        var action = area.AddComponent<SceneAreaActionLua>();
        (action.onEnter, action.onEnterArgs) = ("areas.enter", " came");
        area.SetActive(true);

        // One frame is enough for the area to notice the added object and call the script function
        // by its dotted name.
        SceneArea.AddObject(new GameObject("hero").Transform);
        GameLoop.RunFrame(0.01);
        Assert.Equal(["hero came"], AppFacade.luaManager.DoString("return areas.seen"));
        // The tracked objects are static state, which would otherwise carry the hero into other
        // tests.
        SceneArea.ClearObjects();
    }

    [Fact]
    public void Scripts_can_set_the_target_and_offset_of_a_name_plate()
    {
        var item = new GameObject("item").Transform;
        var plate = AddNamePlate(item);
        Assert.Same(item, plate.entityTransform);
        // The single number from the script becomes the height of the offset, and the other two
        // coordinates stay 0.
        Assert.Equal(new Vector3(0, 1.5f, 0), plate.offset);
    }

    [Fact]
    public void A_name_plate_is_registered_for_updates_until_it_is_destroyed()
    {
        var plate = AddNamePlate(new GameObject("item").Transform);
        Assert.Contains(plate, TopLogoDepthSort.instance.topLogoList);
        // The object is destroyed at once, so the list can be checked without running a frame.
        EngineObject.DestroyNow(plate.GameObject);
        Assert.Empty(TopLogoDepthSort.instance.topLogoList);
    }

    [Fact]
    public void Scripts_cannot_read_the_access_keys_of_the_object_storage()
    {
        ClientSettings.Current = new ClientSettings { OssAccessKeyId = "id", OssAccessKeySecret = "secret" };
        // With the old value gone, the wait below can end only when the routine has stored a new
        // one.
        PUtil.commonCfg = null;
        AppFacade.asyncManager.StartRoutine(PUtil.InitCommonCfg());
        Assert.True(TemporaryGame.RunUntil(() => PUtil.commonCfg is not null));
        Assert.Equal(("id", "secret"), (PUtil.commonCfg!.ossAccessKeyId, PUtil.commonCfg.ossAccessKeySecret));
        // The C# side has just read both keys from this field, so nil in Lua means that the field
        // is hidden and not that it is empty.
        Assert.Null(AppFacade.luaManager.DoString("return KX.Utility.PUtil.commonCfg"));
        // The settings are static, so the test keys are replaced by defaults.
        ClientSettings.Current = new ClientSettings();
    }

    [Fact]
    public void A_script_can_wait_for_a_condition()
    {
        // The condition gives false on the first call and a text on the second, which counts as
        // true as it does in Lua itself.
        AppFacade.luaManager.DoString("""
            asked, calls = 0, 0
            local wait = KX.Utility.CustomWaitUntil(function() asked = asked + 1 return asked == 2 and 'anything' end, 'target')
            wait:AddAction(function() calls = calls + 1 end)
            wait:Start()
            """);
        // Four frames are more than the two the condition needs. The counts of 2 and 1 show that
        // it is not asked again once met and that the action runs once.
        for (int i = 0; i < 4; i++) GameLoop.RunFrame(0.01);
        Assert.Equal([2L, 1L], AppFacade.luaManager.DoString("return asked, calls"));
    }

    /// <summary>Adds a name plate that a script places 1.5 metres above an item.</summary>
    private DropItemTopLogo AddNamePlate(Transform item)
    {
        // Both root canvases exist before the UI manager and the plate are made. Keep this order.
        _ = new GameObject(GameConst.ROOT_CANVAS_GO_NAME, typeof(RectTransform), typeof(Canvas));
        _ = new GameObject(GameConst.ROOT_3D_CANVAS_NAME, typeof(RectTransform), typeof(Canvas));
        game.Add<UIManager>();
        var plate = new GameObject("plate").AddComponent<DropItemTopLogo>();
        // Init comes before SetLuaProperty. From the table, trans becomes the plate's
        // entityTransform and topLogoOffset the height of its offset.
        AppFacade.luaManager.DoString("function tie(plate, item) plate:Init(nil, true) plate:SetLuaProperty({ trans = item, topLogoOffset = 1.5 }) end");
        AppFacade.instance.CallLua("tie", plate, item);
        return plate;
    }
}
