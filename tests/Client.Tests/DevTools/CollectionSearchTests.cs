/*
 * Runs the collection search on a small object graph, lets two collections grow and checks the
 * reported counts and field paths.
 */
using KX.DevTools;

namespace Client.Tests.DevTools;

public sealed class CollectionSearchTests
{
    /// <summary>A collection that can only be reached through this static field.</summary>
    private static readonly Dictionary<int, int> kept = new() { [1] = 1 };

    [Fact]
    public void Collection_search_reports_the_growth_of_each_collection_by_its_field_path()
    {
        var shop = new GameObject("Mill").AddComponent<Shop>();
        // The search runs before the growth, so the infos have to follow their collections to give
        // current counts later.
        var found = CollectionSearch.Run([shop]).ToDictionary(static info => info.Name);
        shop.Names.AddRange(["d", "e"]);
        shop.Store.Kinds.Add("oats");
        // Three names at first and two added make five.
        Assert.Equal((3, 2, 5), Counts(found["Shop(Mill).Names"]));
        Assert.Equal((1, 1, 2), Counts(found["Shop(Mill).Store.Kinds"]));
        // Only shop was passed to the search, so it must also look through static fields.
        Assert.Equal((1, 0, 1), Counts(found["CollectionSearchTests.kept"]));
        EngineObject.DestroyNow(shop.GameObject);

        static (int, int, int) Counts(CollectionInfo info) => (info.InitCount, info.IncreaseCount, info.CurrentCount);
    }

    private sealed class Shop : Behaviour
    {
        public List<string> Names { get; } = ["a", "b", "c"];

        public Shelf Store { get; } = new();
    }

    private sealed class Shelf
    {
        /// <summary>Contains this shelf itself: a reference cycle.</summary>
        private readonly List<Shelf> all = [];

        public HashSet<string> Kinds { get; } = ["rye"];

        /// <summary>
        /// The search has to end although the list leads back to the same shelf.
        /// </summary>
        public Shelf() => all.Add(this);
    }
}
