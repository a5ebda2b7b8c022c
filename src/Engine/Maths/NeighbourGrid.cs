namespace Engine.Maths;

/// <summary>A spatial hash of points on the ground for neighbour searches. Cheap to refill every frame: it allocates only while it grows.</summary>
/// <param name="cell">The side of a cell: ideally about the usual search radius.</param>
public sealed class NeighbourGrid(float cell)
{
    private const int None = -1;

    private Entry[] entries = new Entry[64];

    /// <summary>
    /// The index of the last entry in each hash bucket, or <see cref="None"/>. Cells can share a bucket, so a search also compares the cell.
    /// </summary>
    private int[] last = NewTable(128);
    private int count;

    private struct Entry
    {
        public int Thing;
        public int X, Z;
        public Vector2 Place;

        /// <summary>The index of the previous entry in the same bucket, or <see cref="None"/>.</summary>
        public int Previous;
    }

    public void Clear()
    {
        count = 0;
        Array.Fill(last, None);
    }

    /// <summary>Adds a point. Its height is ignored.</summary>
    /// <param name="thing">An id by which the caller recognizes it.</param>
    public void Add(int thing, Vector3 place)
    {
        if (count == entries.Length) Grow();
        entries[count] = new Entry { Thing = thing, X = CellOf(place.X), Z = CellOf(place.Z), Place = new Vector2(place.X, place.Z) };
        Link(count++);
    }

    /// <summary>Returns the points within a horizontal distance of a position, in no particular order.</summary>
    public Neighbours Near(Vector3 place, float radius) => new(this, new Vector2(place.X, place.Z), radius);

    private int CellOf(float place) => (int)MathF.Floor(place / cell);

    private int TableIndex(int x, int z) => (int)(((uint)x * 73856093u) ^ ((uint)z * 19349663u)) & (last.Length - 1);

    private void Link(int entry)
    {
        ref int place = ref last[TableIndex(entries[entry].X, entries[entry].Z)];
        entries[entry].Previous = place;
        place = entry;
    }

    private void Grow()
    {
        Array.Resize(ref entries, count * 2);
        last = NewTable(count * 4);
        for (int i = 0; i < count; i++) Link(i);
    }

    private static int[] NewTable(int length)
    {
        var table = new int[length];
        Array.Fill(table, None);
        return table;
    }

    /// <summary>Enumerates the entries within a radius, for use in a foreach.</summary>
    public ref struct Neighbours
    {
        private readonly NeighbourGrid grid;
        private readonly Vector2 center;
        private readonly float square;
        private readonly int firstX, lastX, lastZ;
        private readonly bool looksAtAll;
        private int x, z;
        private int next = None;

        internal Neighbours(NeighbourGrid grid, Vector2 center, float radius)
        {
            (this.grid, this.center, square) = (grid, center, radius * radius);
            (firstX, lastX, lastZ) = (grid.CellOf(center.X - radius), grid.CellOf(center.X + radius), grid.CellOf(center.Y + radius));
            (x, z) = (firstX - 1, grid.CellOf(center.Y - radius));
            // A large or infinite radius would cover more cells than there are entries.
            looksAtAll = ((double)lastX - firstX + 1) * ((double)lastZ - z + 1) > grid.count;
        }

        /// <summary>The id of the current point, as given to <see cref="Add"/>.</summary>
        public int Current { get; private set; }

        public readonly Neighbours GetEnumerator() => this;

        public bool MoveNext() => looksAtAll ? TakeAny() : TakeFromCells();

        private bool TakeAny()
        {
            while (++next < grid.count)
            {
                ref readonly var entry = ref grid.entries[next];
                if (Vector2.DistanceSquared(entry.Place, center) > square) continue;
                Current = entry.Thing;
                return true;
            }

            return false;
        }

        private bool TakeFromCells()
        {
            while (true)
            {
                while (next != None)
                {
                    ref readonly var entry = ref grid.entries[next];
                    next = entry.Previous;
                    if (entry.X != x || entry.Z != z || Vector2.DistanceSquared(entry.Place, center) > square) continue;
                    Current = entry.Thing;
                    return true;
                }

                if (++x > lastX) (x, z) = (firstX, z + 1);
                if (z > lastZ) return false;
                next = grid.last[grid.TableIndex(x, z)];
            }
        }
    }
}
