/*
 * Packs a mesh recipe and a scene into a bundle, loads the scene and probes the physics and
 * navigation worlds that result. Pack has to run before Open, and Open before SceneLoader.Load,
 * which takes the scene's name without its extensions. The queries then run against the shared
 * static PhysicsWorld and NavigationWorld.
 */
using Engine.Navigation;
using Engine.Physics;

namespace Packer.Tests;

public sealed class SceneTests
{
    [Fact]
    public void A_scene_loaded_from_a_bundle_has_its_colliders_and_navigation_mesh()
    {
        using var game = new PackedGame(
            ("floor.mesh", """{ "recipe": "Rock", "breaks": 0, "size": 2, "height": 0.01 }"""),
            ("field.scene", """
                {
                  "objects": [
                    { "name": "Paths", "components": { "NavigationSurface": { "Settings": { "AgentRadius": 0.3 } } } },
                    { "name": "Ground", "scale": [20, 1, 20], "components": { "MeshCollider": { "Mesh": "floor.mesh" } } },
                    { "name": "Wall", "position": [0, 1, 0], "components": { "BoxCollider": { "Size": [2, 2, 6] } } }
                  ]
                }
                """));
        Assert.Empty(game.Pack());
        game.Open("field.scene.bundle");
        SceneLoader.Load("field");

        // At x = 5 the ray passes beside the wall, whose box reaches only from x = -1 to 1, so the
        // first hit is the ground.
        Assert.True(PhysicsWorld.Raycast(new Vector3(5, 5, 0), -Vector3.UnitY, 10, LayerMask.All, out var ground));
        Assert.Equal("Ground", ground.Collider.GameObject.Name);
        Assert.True(NavigationWorld.SamplePosition(new Vector3(5, 0, 0), 1, out _));
        // The origin lies inside the wall. With the agent's radius, the nearest walkable point is
        // about 1 + 0.3 = 1.3 away, beyond the search radius of 0.5.
        Assert.False(NavigationWorld.SamplePosition(Vector3.Zero, 0.5f, out _));
    }
}
