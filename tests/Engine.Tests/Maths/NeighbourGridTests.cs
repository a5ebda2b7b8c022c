/*
 * Compares the radius search of NeighbourGrid with a brute-force search over the same 500 random
 * points, for three fillings of one grid.
 */
namespace Engine.Tests.Maths;

public sealed class NeighbourGridTests
{
    [Fact]
    public void A_search_finds_exactly_the_entries_within_the_horizontal_radius_at_any_height()
    {
        var random = new Random(3);
        var grid = new NeighbourGrid(4);
        for (int round = 0; round < 3; round++)
        {
            // The grid is reused, so entries left from the round before would show up as extra
            // results.
            grid.Clear();
            Vector3[] places = [.. Enumerable.Range(0, 500).Select(_ => new Vector3(random.NextSingle() - 0.5f, random.NextSingle(), random.NextSingle() - 0.5f) * 200)];
            for (int i = 0; i < places.Length; i++) grid.Add(i, places[i]);
            foreach (float radius in (float[])[0, 3, 30, float.PositiveInfinity])
            {
                var center = places[round];
                var found = new List<int>();
                foreach (int thing in grid.Near(center, radius)) found.Add(thing);
                // The radius is inclusive, so radius 0 still finds the entry at the centre.
                // Sorting leaves the search free in its order, but a duplicate fails.
                Assert.Equal(Enumerable.Range(0, places.Length).Where(i => Vector2.Distance(new(places[i].X, places[i].Z), new(center.X, center.Z)) <= radius), found.Order());
            }
        }
    }
}
