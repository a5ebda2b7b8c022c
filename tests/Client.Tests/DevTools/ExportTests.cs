/*
 * Draws curves and paths in a scene, runs the export components on them and checks the Lua text or
 * the effect parts that result. The constructor points the static ClientSettings.Current at a
 * fresh temporary folder, where the tests look for the exported files. Dispose restores default
 * settings, destroys the scene objects and deletes the folder, so that nothing reaches the next
 * test. The last test reads no file: it looks at the paths that arrive in an effect's components.
 */
using Addons.Tweens;
using Framework;
using KX.Const;
using KX.DevTools;
using KX.Game;
using KX.Utility;
using Scripting;

namespace Client.Tests.DevTools;

/// <summary>The export of curves and paths that were drawn in a scene, for scripts and effects.</summary>
public sealed class ExportTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public ExportTests() => ClientSettings.Current = new ClientSettings { ExportFolder = folder };

    public void Dispose()
    {
        ClientSettings.Current = new ClientSettings();
        Scenes.DestroyAll();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Exporting_a_curve_again_replaces_its_entry_in_the_Lua_file()
    {
        var manager = new GameObject("curves").AddComponent<CurveDrawLineManager>();
        var curve = new GameObject("curve").AddComponent<BezierDrawLine>();
        curve.Transform.SetParent(manager.Transform);
        curve.controlList = [new GameObject("start").Transform, new GameObject("end").Transform];
        curve.controlList[1].Position = new Vector3(2, 0, 0);
        foreach (int id in new[] { 3, 31, 3 })
        {
            manager.pathIndex = id;
            manager.ExportLua();
        }

        string[] lines = File.ReadAllLines(Path.Combine(folder, "Src/Lua/Config/data/cfg_CurveDrawLine.lua"));
        Assert.Equal("\t{pathId=3,paths={{length=2,path={Vector3(0,0,0),Vector3(2,0,0)}},}},", lines[3]);
        Assert.StartsWith("\t{pathId=31,", lines[4]);
        Assert.Equal(["}", "return cfg_CurveDrawLine"], lines[5..]);
    }

    [Fact]
    public void A_curve_is_exported_to_a_lua_file_with_its_length_and_points()
    {
        // The second coordinate of a flat point becomes z, so (3, 4) is written as Vector3(3,0,4).
        // The length is the root of 9 + 16, which is 5.
        CurveMeshExporter.ExportPath(7, [new(0, 0), new(3, 4)]);
        Assert.Contains("\t{position=7,length=5,paths={Vector3(0,0,0),Vector3(3,0,4)}},\n", File.ReadAllText(Path.Combine(folder, "Src/Lua/Config/data/cfg_HeiLongBo.lua")));
    }

    [Fact]
    public void Animal_paths_are_exported_as_a_lua_table()
    {
        var drawn = new GameObject("ways").AddComponent<CustomExportPath>();
        drawn.pathType = PathType.Bat;
        var path = new GameObject("way").AddComponent<PathAnimation>();
        path.Transform.SetParent(drawn.Transform);
        (path.id, path.closePath, path.duration, path.wayPoints) = ("a \"b\"\n", true, 0.25f, [Vector3.Zero, new(1, 2.5f, -3)]);
        drawn.ExportAllPath();

        using var lua = new LuaState();
        string ways = File.ReadAllText(Path.Combine(folder, "data/animalsPath/animals_bat_path.lua"));
        // The file returns a table, so a function around it lets the result be indexed. The quotes
        // and the line break of the id must survive, booleans arrive as 1 and 0, and
        // wayPoints[2][2] counts from one: the y of the second point.
        Assert.Equal(["a \"b\"\n", 1L, 0L, 0.25, 2.5], lua.DoString($"""
            local way = (function() {ways} end)()[1]
            return way.id, way.closePath, way.autoKill, way.duration, way.wayPoints[2][2]
            """));
    }

    [Fact]
    public void Nothing_is_exported_without_an_export_folder()
    {
        ClientSettings.Current = new ClientSettings();
        new GameObject("ways").AddComponent<CustomExportPath>().ExportAllPath();
        CurveMeshExporter.ExportPath(7, []);
        Assert.Empty(Directory.GetFileSystemEntries(folder));
        // A missing folder must not make the export fall back to the program's own directory.
        Assert.False(Directory.Exists(Path.Combine(Folders.Program, "data/animalsPath")));
    }

    [Fact]
    public void Exporting_curves_assigns_them_as_paths_to_the_parts_of_an_effect()
    {
        var wave = new GameObject("wave");
        var pieces = new[] { Add<HeiLongBo>(wave), Add<HeiLongBo>(wave) };
        var builder = new GameObject("builder").AddComponent<CurveMeshBuilder>();
        (builder.nodeList, builder.smooth, builder.scale, builder.PositionIndex) = ([new(0, 0), new(1, 0), new(2, 0), new(3, 0)], 4, 2, 6);
        var all = new GameObject("all").AddComponent<CurveAllBuilder>();
        (all.heilongboEffectPrefab, all.builders) = (wave, [builder]);
        all.ExportAllPath();
        Assert.Empty(pieces[0].datas);
        // Three spans of four steps plus the end make 13 points, and the last node at 3 is scaled
        // by 2 to 6. The curve arrives four times, each a quarter turn further.
        Assert.Equal([(0, 13, new Vector3(6, 0, 0)), (1, 13, new(0, 0, 6)), (2, 13, new(-6, 0, 0)), (3, 13, new(0, 0, -6))], pieces[1].datas.Select(static way => (way.index, way.paths.Length, Round(way.paths[^1]))));

        var souls = new GameObject("souls");
        var soul = Add<Youhun>(souls);
        var drawn = new GameObject("all").AddComponent<CurveAllBuilder_Youhun>();
        (drawn.youhunEffectPrefab, drawn.builders, drawn.height) = (souls, [builder], 13);
        drawn.ExportAllPath();
        Assert.Equal((new(6, 0, 0), new(6, 12, 0)), (Round(soul.data.paths[^1]), Round(soul.haveHeightData.paths[^1])));
        // The way back starts at (6, 0, 0), where the way out ended.
        Assert.Equal((new(6, 0, 0), new Vector3(0, 12, 0)), (Round(soul.backData.paths[0]), Round(soul.backHaveHeightData.paths[^1])));
    }

    private static T Add<T>(GameObject parent) where T : Component
    {
        var piece = new GameObject("piece").AddComponent<T>();
        piece.Transform.SetParent(parent.Transform);
        return piece;
    }

    /// <summary>
    /// Three decimals absorb the small errors of turning and scaling. Adding zero turns a negative
    /// zero into a positive one.
    /// </summary>
    private static Vector3 Round(Vector3 place) => new(MathF.Round(place.X, 3) + 0f, MathF.Round(place.Y, 3) + 0f, MathF.Round(place.Z, 3) + 0f);
}
