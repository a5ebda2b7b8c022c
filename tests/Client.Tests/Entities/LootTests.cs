/*
 * Drops items onto a slope and checks where they come to rest, when they vanish and how they fly
 * to a hero. The constructor builds a hill tilted by 20 degrees and an item whose four callbacks
 * append a word to heard, so a test can compare both the events and their order. HeightAt gives
 * the expected height of the slope. Time passes only through GameLoop.RunFrame, mostly in steps of
 * 0.02 s.
 */
using Engine.Physics;
using KX.Const;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Entities;

/// <summary>Dropped items on a hill that rises with x.</summary>
public sealed class LootTests : IDisposable
{
    private readonly DropItemView loot;
    private readonly List<string> heard = [];

    public LootTests()
    {
        var hill = new GameObject("hill") { Layer = LayerDefine.LAYER_GROUND };
        hill.Transform.EulerAngles = new Vector3(0, 0, 20);
        // With a height of 4 and its centre at -2 the top of the box passes through the origin,
        // also after the rotation. HeightAt depends on this.
        hill.AddComponent<BoxCollider>().Center = new Vector3(0, -2, 0);
        hill.GetComponent<BoxCollider>()!.Size = new Vector3(200, 4, 200);

        loot = new GameObject("loot").AddComponent<DropItemView>();
        loot.OnStayGround = _ => heard.Add("rests");
        loot.OnStartFollow = _ => heard.Add("flies");
        loot.OnAcquire = _ => heard.Add("taken");
        loot.OnDisappear = _ => heard.Add("gone");
    }

    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(DropType.Parabola, 6)]
    [InlineData(DropType.Parabola, -6)]
    [InlineData(DropType.Fall, 6)]
    [InlineData(DropType.StayGround, 0.5f)]
    public void A_dropped_item_lands_at_its_end_position(DropType how, float x)
    {
        // The end position floats 0.5 above the slope, but the item has to come down to the
        // ground: for x = 6 to about 2.18, not 2.68.
        loot.SetEndPosition(true, x, HeightAt(x) + 0.5f, 0);
        loot.StartDrop((int)how);
        var last = loot.Transform.Position;
        // last keeps the position before the final frame. If the item already rests after
        // StartDrop, the loop doesn't run.
        while (heard.Count == 0)
        {
            last = loot.Transform.Position;
            GameLoop.RunFrame(0.02);
        }

        Assert.Equal(new Vector3(x, HeightAt(x), 0), loot.Transform.Position, static (a, b) => Vector3.Distance(a, b) < 0.01f);
        // The final step has to be short, so an item that jumps to its end position fails.
        Assert.InRange(Vector3.Distance(last, loot.Transform.Position), 0, 0.8f);
    }

    /// <summary>The bed of a stream isn't ground for dropped items.</summary>
    [Fact]
    public void A_dropped_item_lands_at_the_height_of_its_end_position_where_there_is_no_ground()
    {
        // The tilted box reaches to x = -100 * cos 20°, about -94. The start at -90 is above the
        // hill, the end at -100 beyond its edge, so the item keeps the full height of the end
        // position.
        var end = new Vector3(-100, HeightAt(-100) + 1, 0);
        loot.Transform.Position = new Vector3(-90, HeightAt(-90) + 1, 0);
        loot.SetEndPosition(true, end.X, end.Y, end.Z);
        loot.StartDrop((int)DropType.Parabola);
        for (int i = 0; i < 60; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(["rests"], heard);
        Assert.Equal(end, loot.Transform.Position);
    }

    [Fact]
    public void A_dropped_item_is_removed_only_once_when_its_removal_callback_removes_it_again()
    {
        var manager = new GameObject("manager").AddComponent<DropItemManager>();
        manager.RegisterDropTrigger(loot.Transform, "7", 1, 1, (int)DropType.StayGround);
        // The callback asks for the removal of the same item while it is being removed. A second
        // pass would add another "7" or recurse without end.
        manager.OnDestroyTopLogo = id =>
        {
            heard.Add(id);
            manager.DestroyDropItem(loot.Transform);
        };
        manager.DestroyDropItem(loot.Transform);
        Assert.Equal(["rests", "7"], heard);
        Assert.False(loot);
    }

    [Theory]
    [InlineData(DropType.Parabola)]
    [InlineData(DropType.Fall)]
    [InlineData(DropType.StayGround)]
    public void A_dropped_item_without_end_position_stays_where_it_lands_until_it_expires(DropType how)
    {
        loot.Transform.Position = new Vector3(-27, HeightAt(-27), 0);
        loot.StartDrop((int)how);
        loot.stayGroundTime = 1;
        // 300 frames are 6 s, enough to land and then outlast the stayGroundTime of 1.
        for (int i = 0; i < 300; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(["rests", "gone"], heard);
        // The exact landing place is left open. What counts is that the item lies on the slope
        // there.
        Assert.InRange(loot.Transform.Position.X, -60, -15);
        Assert.Equal(HeightAt(loot.Transform.Position.X), loot.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void A_dropped_item_reaches_the_hero_who_picks_it_up_while_running()
    {
        loot.target = new GameObject("hero").Transform;
        loot.target.Position = new Vector3(-6, 0, 4);
        loot.PickUp();
        // The hero moves 0.1 per frame, which is 5 units per second, so the item has to follow a
        // moving target. After 150 frames, or 3 s, the loop gives up and the check of heard fails.
        for (int i = 0; i < 150 && heard.Count < 2; i++)
        {
            loot.target.Position += new Vector3(0, 0, 0.1f);
            GameLoop.RunFrame(0.02);
        }

        Assert.Equal(["flies", "taken"], heard);
        // The item aims at a point 1 above the hero's position. The tolerance of 0.2 equals two
        // frames of running.
        Assert.Equal(loot.target.Position + Vector3.UnitY, loot.Transform.Position, static (a, b) => Vector3.Distance(a, b) < 0.2f);
    }

    private static float HeightAt(float x) => x * MathF.Tan(20 * Mathx.DegreesToRadians);
}
