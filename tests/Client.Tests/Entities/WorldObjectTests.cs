/*
 * Checks range walls, range discs, tilting platforms, client entities and a scene creature against
 * the physics, rendering and Lua code of a temporary game. The constructor starts the managers and
 * defines the Lua function make. A test registers a template for a kind, calls Make to have Lua
 * create the entity, then steps frames or queries the physics world. Make and Ask both go through
 * AppFacade.luaManager, so they work only after the constructor's setup.
 */
using Engine.Physics;
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Entities;

/// <summary>Objects in the world, which scripts create like other entities.</summary>
public sealed class WorldObjectTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public WorldObjectTests()
    {
        EntityTests.AddManagers(game);
        // The function make hands the entity back through the body table: registerActor stores its
        // argument in self.entity, and make returns that field after CreateEntity. A kind that a
        // test creates through Make needs an entry in entityTypes here.
        AppFacade.luaManager.DoString("""
            EntityConfig = { entityTypes = { RangeWall = "KX.Entites.EntityRangeWall", Terrace = "KX.Entites.EntityTerrace", ClientEntity = "KX.Entites.EntityClientEntity" } }
            function make(kind, body)
              function body:registerActor(entity) self.entity = entity end
              KX.AppFacade.entityManager:CreateEntity(kind, body)
              return body.entity
            end
            """);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_rectangular_boundary_has_trigger_colliders_along_its_edges()
    {
        // The walls hang under the template's first child, so AddTemplate must have given it one,
        // and they are assigned before Make creates the entity.
        var template = EntityTests.AddTemplate("RangeWall").AddComponent<EntityRangeWall>();
        (template.frontWall, template.backWall, template.leftWall, template.rightWall) = (AddWall("front"), AddWall("back"), AddWall("left"), AddWall("right"));
        // The fourth position value, 90, is the turn. The front wall lies half of size 6 to the
        // east, 50 + 3 = 53, and the right wall half of size 10 to the south, 20 - 5 = 15. Both
        // centres are half the height up, 3 + 4 / 2 = 5.
        var range = Make<EntityRangeWall>("RangeWall", "{ id = 1, position = { 50, 3, 20, 90 }, size = { 10, 4, 6 } }");
        range.CreateTriggerView(1);

        // It is rotated: its front faces east.
        Assert.Equal(new Vector3(53, 5, 20), range.frontWall!.Position, Near);
        Assert.Equal(new Vector3(50, 5, 15), range.rightWall!.Position, Near);
        // The first two probes lie 0.9 off the front and right wall's centre line and touch a
        // trigger. The third, in the middle of the area, touches none, so only the edges are solid
        // to a query.
        Assert.Equal((true, true, false), (Feels(new Vector3(53.9f, 4, 22)), Feels(new Vector3(49, 6, 15.9f)), Feels(new Vector3(50, 4, 20))));

        Transform AddWall(string name)
        {
            var wall = new GameObject(name).Transform;
            wall.SetParent(template.Transform.GetChild(0));
            return wall;
        }

        static bool Feels(Vector3 place) => PhysicsWorld.OverlapSphere(place, 0.01f, LayerMask.All, new Collider[1], withTriggers: true) > 0;
    }

    [Fact]
    public void A_range_disc_is_drawn_at_the_requested_world_position_wherever_its_entity_is()
    {
        EntityTests.AddTemplate("ClientEntity");
        var owner = Make<EntityClientEntity>("ClientEntity", "{ id = 1 }");
        var view = owner.GameObject.AddComponent<LRPaintRangeView>();
        view.Initialize(owner);
        // At x = 5 both the owner and the requested centre are at 5. A centre taken as local to
        // the owner would put the disc at 10, which the pass at 0 alone could not show.
        foreach (float x in (float[])[0, 5])
        {
            owner.Transform.Position = new Vector3(x, 0, 0);
            view.DrawCircleSolid(owner.Transform, new Vector3(x, 0, 0), 1, Color.White);
            Assert.Equal(x, owner.GetComponentInChildren<MeshRenderer>()!.Bounds.Center.X, 0.01f);
        }
    }

    /// <summary>Tilts in both directions. Scripts are notified of the tilt until the platform is at rest.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(-10)]
    public void A_tilting_platform_reaches_its_angle_and_comes_to_rest(int degrees)
    {
        EntityTests.AddTemplate("Terrace");
        var floor = Make<EntityTerrace>("Terrace", "{ id = 1, inclineX = 4, updatePlayerTilt = function(self, x, z) told = (told or 0) + 1 tilt = z end }");
        Assert.Equal(4, floor.GetCurrentIncline().Z, 0.01f);
        floor.inclineX = degrees;
        // 300 frames of 0.02 seconds give the platform 6 seconds to settle.
        for (int i = 0; i < 300; i++) GameLoop.RunFrame(0.02);
        // DeltaAngle gives the signed difference from 0, so a Z angle reported as 350 still counts
        // as -10.
        Assert.Equal(degrees, Mathx.DeltaAngle(0, floor.GetCurrentIncline().Z), 0.02f);
        object? told = Ask("return told");
        GameLoop.RunFrame(0.02);
        // The Lua global told counts the notifications, so an equal count after one more frame
        // means that none was sent at rest.
        Assert.Equal(told, Ask("return told"));
    }

    [Fact]
    public void A_client_entity_blocks_raycasts_until_its_collider_is_disabled()
    {
        EntityTests.AddTemplate("ClientEntity");
        var barrel = Make<EntityClientEntity>("ClientEntity", "{ id = 1, position = { 5, 0, 0, 0 }, modelScale = 2 }");
        barrel.SetBoxSize(1, 2, 1);
        Assert.True(PhysicsWorld.Raycast(new Vector3(0, 1, 0), Vector3.UnitX, 10, LayerMask.All, out var hit));
        // The box is 1 wide and the model scale 2, so it reaches 1 to each side of x = 5 and the
        // ray from the origin meets it at 4.
        Assert.Equal(4, hit.Point.X, 0.01f);
        barrel.EnableCollider(false, 2);
        Assert.False(PhysicsWorld.Raycast(new Vector3(0, 1, 0), Vector3.UnitX, 10, LayerMask.All, out _));
    }

    [Fact]
    public void A_creature_placed_in_the_scene_uses_the_bones_of_its_object_and_ignores_server_positions()
    {
        var scarecrow = new GameObject("scarecrow").AddComponent<EntityGrassMonster>();
        foreach (var (name, height) in (ReadOnlySpan<(string, float)>)[(SkeletonView.HEAD_NODE_NAME, 2), ("HP_head_hit", 1.8f), ("HP_body_hit", 1)])
        {
            var bone = new GameObject(name).Transform;
            bone.SetParent(scarecrow.Transform);
            bone.LocalPosition = new Vector3(0, height, 0);
        }

        // This creature is not made by the entity manager: Lua calls OnCreateEntity directly on
        // the component, after the bones have been attached.
        Ask("function adopt(entity) entity:OnCreateEntity { id = 7 } end");
        AppFacade.luaManager.CallFunction("adopt", scarecrow);
        // From the origin the body bone at height 1 is nearer than the head bone at 1.8, so it is
        // the one returned.
        Assert.Equal((7L, 2f, "HP_body_hit"), (scarecrow.id, scarecrow.headNode!.Position.Y, scarecrow.GetNearestHitPosition(0, 0, 0)!.GameObject.Name));
        scarecrow.ForceSyncPosition2(5, 0, 5, 0);
        scarecrow.ServerMoveTo(5, 0, 5, 0);
        Assert.Equal(default, scarecrow.GetClientPos());
    }

    private static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.01f;

    /// <summary>
    /// The kind is put between single quotes and the table is pasted in as Lua source, so neither
    /// may break the syntax of the return statement.
    /// </summary>
    private static T Make<T>(string kind, string table) where T : Entity => (T)Ask($"return make('{kind}', {table})")!;

    /// <summary>
    /// Gives the first value the script returns, or null if there is no result.
    /// </summary>
    private static object? Ask(string script) => AppFacade.luaManager.DoString(script)?.FirstOrDefault();
}
