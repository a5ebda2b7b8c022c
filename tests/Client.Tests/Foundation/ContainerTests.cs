/*
 * Checks the project's own containers: a map, several growable arrays, and a queue that threads
 * can share. The map is compared with a standard dictionary under random operations, and stable
 * sorting with LINQ's OrderBy. The other tests follow a short sequence of calls whose contents can
 * be worked out by hand. Many steps build on the state left by the previous ones, so their order
 * matters.
 */
using Framework;

namespace Client.Tests.Foundation;

public sealed class ContainerTests
{
    [Fact]
    public void A_map_behaves_like_a_dictionary_under_random_changes()
    {
        // The fixed seed makes a failure repeatable. With 400 possible keys and 5000 steps,
        // operations often hit keys that are present, and capacity 0 forces the map to grow from
        // nothing.
        var random = new Random(7);
        var map = new Map<string, int>(0);
        var expected = new Dictionary<string, int>();
        for (int i = 0; i < 5000; i++)
        {
            string key = random.Next(400).ToString();
            switch (random.Next(4))
            {
                case 0: Assert.Equal(expected.Remove(key), map.Remove(key)); break;
                // The guard itself adds the key to the expected dictionary. If the key is already
                // there, it changes nothing and control passes to the next case, where the map
                // must refuse the key as well.
                case 1 when expected.TryAdd(key, i): map.Add(key, i); break;
                case 1: Assert.Throws<ArgumentException>(() => map.Add(key, i)); break;
                default: map[key] = expected[key] = i; break;
            }
        }

        Assert.Equal(expected.Count, map.Count);
        // Pairs are sorted first because the two containers may enumerate in different orders.
        Assert.Equal(expected.OrderBy(pair => pair.Key), map.OrderBy(pair => pair.Key));
        Assert.All(expected, pair => Assert.Equal(pair.Value, map[pair.Key]));
        Assert.Equal(expected.Values.Order(), map.Values.Order());
    }

    [Fact]
    public void Iterating_a_dictionary_by_Begin_and_Next_follows_slot_order_and_allows_changes()
    {
        var map = new Map<string, int> { { "a", 1 }, { "b", 2 }, { "c", 3 }, { "d", 4 } };
        map.Remove("b");
        map.Remove("d");
        map.Add("e", 5);
        map.Add("f", 6);
        // Freed slots are reused, the last one freed first: "e" takes the place of "d" and then
        // "f" that of "b".
        Assert.Equal(["a", "f", "c", "e"], map.Keys);

        List<string> seen = [];
        for (map.Begin(); map.Next();)
        {
            seen.Add(map.Key);
            // The entry "c" is removed before the loop gets to its slot, so it is skipped. Setting
            // "a" later changes a slot already passed.
            if (map.Key == "f") map.Remove("c");
            if (map.Key == "e") map["a"] = 7;
        }

        Assert.Equal(["a", "f", "e"], seen);
        Assert.Equal(7, map.GetIndex(0));
        // Three entries are left, so position 3 is past the last one and reads as the default 0.
        Assert.Equal(0, map.GetIndex(3));
    }

    [Fact]
    public void Changing_a_dictionary_in_a_foreach_loop_throws_an_exception()
    {
        var map = new Map<string, int> { { "a", 1 }, { "b", 2 } };
        Assert.Throws<InvalidOperationException>(() =>
        {
            // Replacing the value of an existing key is enough to break a foreach loop, though
            // Begin and Next allow it.
            foreach (var _ in map) map["a"]++;
        });
    }

    [Fact]
    public void A_list_can_be_sorted_and_positions_beyond_its_end_count_as_its_end()
    {
        var list = new BetterList<string?>();
        foreach (string item in "d b a c b".Split()) list.Add(item);
        Assert.Equal(32, list.buffer!.Length);
        // Sort reports whether it changed the order, so the second call, on a sorted list, returns
        // false.
        Assert.True(list.Sort((x, y) => string.CompareOrdinal(x, y)));
        Assert.False(list.Sort((x, y, sign) => sign * string.CompareOrdinal(x, y), 1));

        // Only one of the two "b" entries becomes null. Insert at 99 appends "e", clearing leaves
        // a, b, c, d, e, and removing up to 100 items from index 3 drops the last two.
        list.SetItemNull("b");
        list.Insert(99, "e");
        list.ClearNullItem();
        list.RemoveAt(3, 100);
        Assert.Equal(["a", "b", "c"], list.ToArray()!);
        // ToArray hands out the list's own buffer and not a copy, so writing to the result changes
        // the list.
        Assert.Same(list.buffer, list.ToArray());
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Insert(-1, "x"));
    }

    [Fact]
    public void An_array_grows_on_demand_and_supports_push_front_and_pop_back()
    {
        var array = new CMyArray<string?>();
        // Setting index 2 of an empty array makes it three long, with nulls in front.
        array.GrowSet(2, "c");
        array.push_front("a");
        Assert.Equal(["a", null, null, "c"], array.ToArray()!);
        Assert.Equal(1, array.FindNextNull(0));
        array.pop_back();
        Assert.Equal(3, array.size());
    }

    /// <summary>The numbers are compared by their thousands only. Equal ones must keep the order in which they were added.</summary>
    [Fact]
    public void Sorting_a_list_is_stable()
    {
        var random = new Random(3);
        var list = new CSBetterList<int>();
        // Each number holds its sort key in the thousands and its position of insertion below
        // that. As i stays under 1000, the two never mix.
        for (int i = 0; i < 1000; i++) list.Add((random.Next(20) * 1000) + i);
        int[] expected = [.. list.buffer.OrderBy(number => number / 1000)];
        list.Sort((left, right) => (left / 1000) - (right / 1000));
        Assert.Equal(expected, list.buffer);
    }

    [Fact]
    public void Lists_move_and_insert_elements_and_return_removed_ones_for_reuse()
    {
        var list = new CSBetterList<string>();
        list.AddRange(["a", "b", "c", "d", "e"]);
        list.MoveToFront(3);
        Assert.Equal(["d", "a", "b", "c", "e"], list.buffer);
        // The list goes from d, a, b, c, e to d, b, c, e, a. The removed "b" stays in the buffer,
        // where GetUselessData finds it.
        list.MoveToBack(1);
        Assert.True(list.RemoveWithNotSetDefault("b"));
        Assert.Equal("b", list.GetUselessData());

        list.Clear();
        // AddFixed does not grow the buffer. Clear kept the room of the five earlier elements, so
        // the sixth call throws.
        for (int i = 0; i < 5; i++) list.AddFixed("x");
        Assert.Throws<ArgumentOutOfRangeException>(() => list.AddFixed("x"));
        Assert.Equal(5, list.Count);

        var other = new CSBetterList<string>();
        other.AddRange(["p", "q"]);
        // The argument is the index from which everything is dropped, so two items stay. Inserting
        // p and q between them gives x, p, q, x.
        list.RemoveRange(2);
        list.Insert(1, other);
        Assert.Equal(["x", "p", "q", "x"], list.buffer[..list.Count]);
        // Inserting a list into itself must use its contents from before the insertion: p, then p
        // and q, then q.
        other.Insert(1, other);
        Assert.Equal(["p", "p", "q", "q"], other.buffer);
    }

    [Fact]
    public void A_queue_keeps_all_elements_added_by_several_threads_up_to_its_maximum_length()
    {
        var queue = new CThreadFastList<int>();
        // A maximum of 0 means no limit. The next push finds 1000 elements at a limit of 1000 and
        // is dropped.
        Parallel.For(0, 1000, i => queue.push_back(i, 0));
        queue.push_back(5000, nMaxCount: 1000);
        var taken = new CFastList<int>();
        taken.push_back(-1);
        // pop_list replaces what the target held, so the -1 is gone afterwards.
        queue.pop_list(taken);

        var seen = new List<int>();
        for (var at = taken.begin(); at != taken.end(); at++) seen.Add(at.value);
        Assert.Equal(Enumerable.Range(0, 1000), seen.Order());
    }

    [Fact]
    public void A_list_filled_from_a_queue_can_be_emptied_and_refilled()
    {
        var queue = new CThreadFastList<int>();
        for (int i = 0; i < 5; i++) queue.push_back(i, 0);
        var taken = new CFastList<int>();
        queue.pop_list(taken);
        taken.pop_back();
        // This empties the list from both ends. The push that follows must set front and back
        // alike, with nothing left over from the removed elements.
        taken.erase(taken.begin());
        while (taken.size() > 0) taken.pop_front();
        taken.push_back(7);
        Assert.Equal((7, 7, 1), (taken.front(), taken.back(), taken.size()));
    }
}
