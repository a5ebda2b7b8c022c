namespace Engine.Physics;

/// <summary>Builds a bounding volume hierarchy (BVH) of triangles, split by the surface area heuristic (SAH).</summary>
internal static class TriangleTreeBuilder
{
    /// <summary>The maximum number of triangles in a leaf: as many as one SIMD test covers.</summary>
    private const int MaxInLeaf = 4;
    private const int Bins = 16;

    /// <summary>The depth from which on nodes are split at the median. This limits the depth of the tree for unusual meshes.</summary>
    private const int DeepestChosen = 40;

    private struct Node
    {
        public Bounds Box;

        /// <summary>The index of the first of two adjacent child nodes, or of the first triangle.</summary>
        public int First;

        /// <summary>The number of triangles; 0 for an inner node.</summary>
        public int Count;
    }

    /// <summary>Returns the tree, and the triangles' vertex indices in its order.</summary>
    public static (BvhNode4[] Nodes, int[] Indices) Build(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> indices)
    {
        int count = indices.Length / 3;
        if (count == 0) return ([], []);

        var boxes = new Bounds[count];
        var order = new int[count];
        for (int i = 0; i < count; i++)
        {
            order[i] = i;
            boxes[i] = Bounds.Empty;
            for (int corner = 0; corner < 3; corner++) boxes[i] = boxes[i].Include(vertices[indices[(i * 3) + corner]]);
        }

        var nodes = new List<Node>(count) { default };
        Split(nodes, 0, boxes, order, 0, count, 0);

        var sorted = new int[indices.Length];
        for (int i = 0; i < count; i++) indices.Slice(order[i] * 3, 3).CopyTo(sorted.AsSpan(i * 3));
        var wide = new List<BvhNode4>((count / 4) + 1);
        Widen(nodes, 0, wide);
        return ([.. wide], sorted);
    }

    /// <summary>Converts the binary tree below a node to nodes with up to four boxes, for SIMD tests. Returns the index of the new root.</summary>
    private static int Widen(List<Node> nodes, int index, List<BvhNode4> wide)
    {
        Span<int> members = stackalloc int[4];
        int count = 0;
        if (nodes[index].Count > 0)
        {
            members[count++] = index;
        }
        else
        {
            for (int child = nodes[index].First; child < nodes[index].First + 2; child++)
            {
                if (nodes[child].Count > 0)
                {
                    members[count++] = child;
                    continue;
                }

                members[count++] = nodes[child].First;
                members[count++] = nodes[child].First + 1;
            }
        }

        int place = wide.Count;
        wide.Add(default);
        var four = default(BvhNode4);
        for (int i = 0; i < count; i++)
        {
            var node = nodes[members[i]];
            four.Add(node.Box, node.Count > 0 ? node.First : Widen(nodes, members[i], wide), node.Count);
        }

        wide[place] = four;
        return place;
    }

    private static void Split(List<Node> nodes, int index, Bounds[] boxes, int[] order, int start, int end, int depth)
    {
        var all = Bounds.Empty;
        var centers = Bounds.Empty;
        for (int i = start; i < end; i++)
        {
            all = all.Include(boxes[order[i]]);
            centers = centers.Include(boxes[order[i]].Center);
        }

        int count = end - start;
        int middle = count <= MaxInLeaf ? start : Divide(boxes, order, start, end, all, centers, depth);
        if (middle == start)
        {
            nodes[index] = new Node { Box = all, First = start, Count = count };
            return;
        }

        int children = nodes.Count;
        nodes[index] = new Node { Box = all, First = children };
        nodes.Add(default);
        nodes.Add(default);
        Split(nodes, children, boxes, order, start, middle, depth + 1);
        Split(nodes, children + 1, boxes, order, middle, end, depth + 1);
    }

    /// <summary>Partitions a node's triangles, usually by the surface area heuristic. Returns the index at which the second part starts.</summary>
    /// <param name="all">The bounds of the triangles.</param>
    /// <param name="centers">The bounds of their centres.</param>
    private static int Divide(Bounds[] boxes, int[] order, int start, int end, in Bounds all, in Bounds centers, int depth)
    {
        var size = centers.Size;
        int axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        int half = (start + end) / 2;
        if (size[axis] <= 0) return half;

        float cut = depth < DeepestChosen ? FindCut(boxes, order, start, end, all, centers, axis) : float.NaN;
        if (float.IsNaN(cut))
        {
            order.AsSpan(start, end - start).Sort((a, b) => boxes[a].Center[axis].CompareTo(boxes[b].Center[axis]));
            return half;
        }

        int middle = start;
        for (int i = start; i < end; i++)
        {
            if (boxes[order[i]].Center[axis] >= cut) continue;
            (order[i], order[middle]) = (order[middle], order[i]);
            middle++;
        }

        return middle == start || middle == end ? half : middle;
    }

    /// <summary>Returns the coordinate at which a split is cheapest by the surface area heuristic. Tries only the borders of equal bins.</summary>
    private static float FindCut(Bounds[] boxes, int[] order, int start, int end, in Bounds all, in Bounds centers, int axis)
    {
        Span<Bounds> bins = stackalloc Bounds[Bins];
        Span<int> counts = stackalloc int[Bins];
        bins.Fill(Bounds.Empty);
        counts.Clear();
        float low = centers.Min[axis];
        float scale = Bins / centers.Size[axis];
        for (int i = start; i < end; i++)
        {
            int bin = Math.Clamp((int)((boxes[order[i]].Center[axis] - low) * scale), 0, Bins - 1);
            bins[bin] = bins[bin].Include(boxes[order[i]]);
            counts[bin]++;
        }

        Span<float> costs = stackalloc float[Bins];
        costs.Clear();
        AddCosts(bins, counts, costs, forward: true);
        AddCosts(bins, counts, costs, forward: false);

        int best = 1;
        for (int i = 2; i < Bins; i++)
            if (costs[i] < costs[best]) best = i;
        return low + (best / scale);
    }

    /// <summary>Adds the cost of the triangles on one side of each split to the cost of that split.</summary>
    /// <param name="forward">Whether to add the side before the split.</param>
    private static void AddCosts(ReadOnlySpan<Bounds> bins, ReadOnlySpan<int> counts, Span<float> costs, bool forward)
    {
        var box = Bounds.Empty;
        int count = 0;
        for (int step = 0; step < Bins - 1; step++)
        {
            int bin = forward ? step : Bins - 1 - step;
            box = box.Include(bins[bin]);
            count += counts[bin];
            if (count == 0) continue;
            var size = box.Size;
            costs[forward ? bin + 1 : bin] += count * ((size.X * size.Y) + (size.Y * size.Z) + (size.Z * size.X));
        }
    }
}
