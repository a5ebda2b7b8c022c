/*
 * Packs small games made of inline files and checks that land plans give the same heights to scene
 * objects, physics, navigation and the height file. PackedGame takes the files, Pack returns the
 * errors as strings, and Open must follow a successful Pack before the scene is loaded and queried
 * through the static physics and navigation worlds. The stream test skips packing and builds a
 * TerrainHeight directly.
 */
using System.Runtime.InteropServices;
using Crafts.Landscape;
using Engine.Navigation;
using Engine.Physics;

namespace Packer.Tests;

public sealed class LandTests
{
    /// <summary>
    /// Heights are x, height, z, but shore and course points are only x, z. The stream ends at (20,
    /// 20), inside the lake's square from 8 to 24.
    /// </summary>
    private const string Plan = """
        {
          "size": 60, "margin": 0, "roughness": 0,
          "heights": [[0, 4, 0], [60, 4, 0], [0, 9, 60], [60, 9, 60], [45, 12, 45]],
          "lake": { "shore": [[8, 8], [24, 8], [24, 24], [8, 24]] },
          "streams": [{ "course": [[45, 60], [40, 30], [20, 20]], "width": 3 }],
          "paths": [{ "course": [[30, 0], [30, 60]], "width": 2 }]
        }
        """;

    [Fact]
    public void Scene_objects_the_navigation_mesh_and_the_height_file_have_the_heights_of_the_terrain()
    {
        using var game = new PackedGame(
            ("layers.json", """{ "Water": 4, "Ground": 10, "AirWall": 16 }"""),
            ("bundles.json", """{ "*.land": "ignore" }"""),
            ("hills.land", Plan),
            ("hills.scene", """
                {
                  "land": "hills.land", "with": ["town.scene"], "footholds": "land/hills.heights",
                  "objects": [
                    { "name": "Land", "template": { "recipe": "Land", "plan": "hills.land" } },
                    { "name": "Paths", "components": { "NavigationSurface": { "Layers": ["Default", "Ground"] } } },
                    { "name": "Hill", "position": [40, 10], "rotation": 90, "children": [{ "name": "Stone", "position": [0, 5] }] }
                  ]
                }
                """),
            ("town.scene", """{ "land": "hills.land", "objects": [{ "position": [50, 20], "components": { "BoxCollider": { "Size": [6, 9, 6] } } }] }"""));
        Assert.Empty(game.Pack());
        game.Open("hills.scene.bundle");
        SceneLoader.Load("hills");

        var stone = GameObject.Find("Hill/Stone")!.Transform.Position;
        Assert.True(PhysicsWorld.Raycast(stone + (Vector3.UnitY * 20), -Vector3.UnitY, 40, LayerMask.Of(10), out var ground));
        // The hill's turn of 90 degrees takes the child's offset of 5 from z to x: (40 + 5, 10).
        Assert.Equal(new Vector2(45, 10), new Vector2(stone.X, stone.Z));
        Assert.Equal(ground.Point.Y, stone.Y, 0.01f);
        Assert.True(PhysicsWorld.Raycast(new Vector3(16, 20, 16), -Vector3.UnitY, 40, LayerMask.Of(4), out var bed) && MathF.Abs(bed.Point.Y + 0.4f) < 0.01f);

        Assert.True(NavigationWorld.SamplePosition(new Vector3(55, ground.Point.Y, 5), 3, out _));
        // The box from town.scene covers x 47 to 53 and z 17 to 23, so a reach of 1.5 from its
        // middle stays inside.
        Assert.False(NavigationWorld.SamplePosition(new Vector3(50, ground.Point.Y, 20), 1.5f, out _));
        Assert.False(NavigationWorld.SamplePosition(new Vector3(16, 0, 16), 3, out _));

        // The height file for game servers has the same heights.
        var heights = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(game.PathOf("land/hills.heights")));
        // A size of 60 gives 61 samples a row, and rows follow z: (45, 10) is at 10 * 61 + 45 =
        // 655.
        Assert.Equal(ground.Point.Y, heights[(10 * 61) + 45], 0.2f);
        // NaN marks the spots under the box and in the lake. The tuples compare with Equals, where
        // NaN equals NaN, unlike with ==.
        Assert.Equal((float.NaN, float.NaN), (heights[(20 * 61) + 50], heights[(16 * 61) + 16]));
    }

    [Fact]
    public void A_position_without_a_height_is_an_error_in_a_prefab_or_a_scene_without_terrain()
    {
        using var game = new PackedGame(
            ("post.prefab", """{ "children": [{ "position": [1, 2] }] }"""),
            ("field.scene", """{ "objects": [{ "position": [1, 2] }] }"""));
        Assert.Collection(game.Pack(),
            static error => Assert.Contains("field.scene: a position without height needs a \"land\"", error),
            static error => Assert.Contains("post.prefab: a position has three numbers here", error));
    }

    [Fact]
    public void Terrain_heights_with_a_duplicate_position_or_all_on_one_straight_line_are_an_error()
    {
        using var game = new PackedGame(
            ("bundles.json", """{ "*.land": "ignore" }"""),
            ("twice.land", """{ "heights": [[0, 4, 0], [60, 4, 0], [0, 9, 60], [60, 5, 0]] }"""),
            ("line.land", """{ "heights": [[10, 4, 10], [50.1, 4, 50.1], [30.3, 9, 30.3]] }"""),
            ("line.scene", """{ "land": "line.land", "objects": [] }"""),
            ("twice.scene", """{ "objects": [{ "name": "Lake", "template": { "recipe": "Waters", "plan": "twice.land" } }] }"""));
        // Only x and z count: [3] and [1] share (60, 0) despite heights 5 and 4, and the line's
        // points all have x = z although their heights differ. The fractions make the line test
        // cope with rounding.
        Assert.Equal(
            [
                "line.scene: line.land: heights: all points are on one line.",
                "twice.scene: Lake: Waters: twice.land: heights: [3] has the same position as [1].",
            ],
            game.Pack());
    }

    /// <summary>
    /// A bank of 2 puts the stream 0.45 lower, at 1.55. The same drop from 0.3 would give -0.15, so
    /// the result stops at 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0.3f, 0)]
    [InlineData(2, 1.55f)]
    public void A_stream_lies_below_its_banks_but_never_below_the_lake(float bank, float source)
    {
        Vector3[] heights = [new(0, bank, 0), new(40, bank, 0), new(0, bank, 40)];
        var terrain = new TerrainHeight(new LandPlan { Heights = heights, Roughness = 0, Streams = [new WayPlan { Course = [new(5, 5), new(30, 30)] }] });
        Assert.All(terrain.Streams[0].Heights.ToArray(), height => Assert.Equal(source, height, 0.001f));
    }
}
