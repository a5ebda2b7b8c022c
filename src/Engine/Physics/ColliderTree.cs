using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Physics;

/// <summary>All enabled colliders in a dynamic bounding volume hierarchy (BVH), for the broad phase.</summary>
/// <remarks>
/// Each collider's box has a margin, so that small moves don't change the tree. Binary nodes are cheap to change but slow to
/// traverse. So queries use wide nodes, each of which merges two levels. They are rebuilt on demand where the tree has changed.
/// </remarks>
internal sealed class ColliderTree
{
    private const int None = -1;
    private const float Margin = 0.1f;

    [StructLayout(LayoutKind.Sequential)]
    private struct Node
    {
        public Vector3 Min;
        public int Left;
        public Vector3 Max;
        public int Right;

        /// <summary>The parent's index; for a free node, the next free one.</summary>
        public int Parent;

        public readonly bool IsLeaf => Right == None;
    }

    private Node[] nodes = new Node[256];
    private Collider?[] colliders = new Collider?[256];

    /// <summary>The wide node for each binary node: the boxes up to two levels below it. Empty where the tree has changed since the last
    /// query.</summary>
    private BvhNode4[] wideNodes = new BvhNode4[256];

    private int free = None;
    private int used;
    private int root = None;

    // ---- Changing --------------------------------------------------------------------------------------------

    /// <summary>Adds a collider and returns the index of its leaf.</summary>
    public int Add(Collider collider, in Bounds bounds)
    {
        int leaf = Take();
        colliders[leaf] = collider;
        SetBox(leaf, bounds);
        Insert(leaf);
        return leaf;
    }

    public void Remove(int leaf)
    {
        Debug.Assert(colliders[leaf], "A leaf is removed only once.");
        Detach(leaf);
        Free(leaf);
    }

    public void Move(int leaf, in Bounds bounds)
    {
        ref var node = ref nodes[leaf];
        bool inside = Vector3.Min(node.Min, bounds.Min) == node.Min && Vector3.Max(node.Max, bounds.Max) == node.Max;
        if (inside && (node.Max - node.Min).LengthSquared() < (bounds.Size + new Vector3(Margin * 6)).LengthSquared()) return;
        Detach(leaf);
        SetBox(leaf, bounds);
        Insert(leaf);
    }

    // ---- Asking ----------------------------------------------------------------------------------------------

    public Collider this[int leaf] => colliders[leaf]!;

    /// <summary>Returns a traversal of the leaves that a sweep may hit, roughly from near to far.</summary>
    /// <param name="pending">Memory for the traversal's stack.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public BvhTraversal Along(in Sweep sweep, Span<BvhTraversal.Branch> pending)
    {
        UpdateWideNodes(root);
        return new BvhTraversal(wideNodes, sweep, pending, root);
    }

    /// <summary>Appends the colliders whose bounding boxes, with their margin, touch a given box.</summary>
    [SkipLocalsInit]
    public void Find(in Bounds bounds, List<Collider> into)
    {
        UpdateWideNodes(root);
        var walk = new BvhTraversal(wideNodes, bounds, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending], root);
        while (walk.Next(0, out int leaf, out _)) into.Add(colliders[leaf]!);
    }

    /// <summary>Rebuilds the outdated <see cref="wideNodes"/> from a node downwards.</summary>
    private void UpdateWideNodes(int index)
    {
        if (index != None && wideNodes[index].Used == 0) Gather(index, index, 2);
    }

    private void Gather(int index, int into, int levels)
    {
        ref var node = ref nodes[index];
        if (levels > 0 && !node.IsLeaf)
        {
            Gather(node.Left, into, levels - 1);
            Gather(node.Right, into, levels - 1);
            return;
        }

        wideNodes[into].Add(new Bounds(node.Min, node.Max), index, node.IsLeaf ? 1 : 0);
        if (!node.IsLeaf) UpdateWideNodes(index);
    }

    // ---- Inside ----------------------------------------------------------------------------------------------

    private void SetBox(int leaf, in Bounds bounds)
    {
        nodes[leaf].Min = bounds.Min - new Vector3(Margin);
        nodes[leaf].Max = bounds.Max + new Vector3(Margin);
        wideNodes[leaf].Used = 0;
    }

    private int Take()
    {
        int index = free;
        if (index != None)
        {
            free = nodes[index].Parent;
        }
        else
        {
            if (used == nodes.Length)
            {
                Array.Resize(ref nodes, used * 2);
                Array.Resize(ref colliders, used * 2);
                Array.Resize(ref wideNodes, used * 2);
            }

            index = used++;
        }

        nodes[index] = new Node { Left = None, Right = None, Parent = None };
        return index;
    }

    private void Free(int index)
    {
        colliders[index] = null;
        nodes[index].Parent = free;
        free = index;
    }

    private void Insert(int leaf)
    {
        if (root == None)
        {
            root = leaf;
            nodes[leaf].Parent = None;
            return;
        }

        int sibling = FindSibling(nodes[leaf].Min, nodes[leaf].Max);
        int parent = Take();
        int above = nodes[sibling].Parent;
        nodes[parent].Parent = above;
        nodes[parent].Left = sibling;
        nodes[parent].Right = leaf;
        nodes[sibling].Parent = parent;
        nodes[leaf].Parent = parent;
        Replace(above, sibling, parent);
        RefitUpwards(parent);
    }

    /// <summary>Finds the sibling for a new leaf: a greedy search for a place where the boxes above it grow little.</summary>
    private int FindSibling(Vector3 min, Vector3 max)
    {
        int index = root;
        while (!nodes[index].IsLeaf)
        {
            ref var node = ref nodes[index];
            float together = Area(Vector3.Min(node.Min, min), Vector3.Max(node.Max, max));
            float here = 2 * together;
            float growth = 2 * (together - Area(node.Min, node.Max));
            float left = growth + Cost(node.Left, min, max);
            float right = growth + Cost(node.Right, min, max);
            if (here < left && here < right) break;
            index = left < right ? node.Left : node.Right;
        }

        return index;
    }

    private float Cost(int index, Vector3 min, Vector3 max)
    {
        ref var node = ref nodes[index];
        float together = Area(Vector3.Min(node.Min, min), Vector3.Max(node.Max, max));
        return node.IsLeaf ? together : together - Area(node.Min, node.Max);
    }

    private void Detach(int leaf)
    {
        if (leaf == root)
        {
            root = None;
            return;
        }

        int parent = nodes[leaf].Parent;
        int above = nodes[parent].Parent;
        int sibling = nodes[parent].Left == leaf ? nodes[parent].Right : nodes[parent].Left;
        nodes[sibling].Parent = above;
        Replace(above, parent, sibling);
        Free(parent);
        if (above != None) RefitUpwards(above);
    }

    private void Replace(int parent, int old, int next)
    {
        if (parent == None) root = next;
        else if (nodes[parent].Left == old) nodes[parent].Left = next;
        else nodes[parent].Right = next;
    }

    /// <summary>Refits the boxes from a node up to the root, and swaps branches on the way where that makes a box smaller.</summary>
    private void RefitUpwards(int index)
    {
        while (index != None)
        {
            Rotate(index);
            Refit(index);
            index = nodes[index].Parent;
        }
    }

    private void Refit(int index)
    {
        ref var node = ref nodes[index];
        Debug.Assert(nodes[node.Left].Parent == index && nodes[node.Right].Parent == index, "Both children refer to their parent.");
        node.Min = Vector3.Min(nodes[node.Left].Min, nodes[node.Right].Min);
        node.Max = Vector3.Max(nodes[node.Left].Max, nodes[node.Right].Max);
        wideNodes[index].Used = 0;
    }

    /// <summary>Swaps a child of a node with one of its grandchildren, if that makes a box smaller (a tree rotation).</summary>
    private void Rotate(int index)
    {
        ref var node = ref nodes[index];
        float mostSaved = 0;
        int child = None, grandchild = None;
        Consider(node.Left, node.Right);
        Consider(node.Right, node.Left);
        if (child == None) return;

        int sibling = nodes[grandchild].Parent;
        Replace(index, child, grandchild);
        Replace(sibling, grandchild, child);
        nodes[child].Parent = sibling;
        nodes[grandchild].Parent = index;
        Refit(sibling);

        void Consider(int moving, int into)
        {
            ref var branch = ref nodes[into];
            if (branch.IsLeaf) return;
            float now = Area(branch.Min, branch.Max);
            Compare(now - Union(moving, branch.Right), moving, branch.Left);
            Compare(now - Union(moving, branch.Left), moving, branch.Right);
        }

        void Compare(float saved, int moving, int leaving)
        {
            if (saved <= mostSaved) return;
            mostSaved = saved;
            child = moving;
            grandchild = leaving;
        }
    }

    private float Union(int one, int other) =>
        Area(Vector3.Min(nodes[one].Min, nodes[other].Min), Vector3.Max(nodes[one].Max, nodes[other].Max));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static float Area(Vector3 min, Vector3 max)
    {
        var size = max - min;
        return (size.X * size.Y) + (size.Y * size.Z) + (size.Z * size.X);
    }
}
