/*
 * Checks searches, paths, positions and child removal on small trees of transforms. Make builds
 * each tree below a shared root, and Dispose destroys the scenes with whatever a test left in
 * them.
 */
using KX.Utility;

namespace Client.Tests.Foundation;

public sealed class TransformExTests : IDisposable
{
    private readonly Transform root = Make("root", null);

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Descendants_are_found_by_name_or_by_the_path_to_them()
    {
        var first = Make("first", root);
        var deep = Make("wanted", first);
        var second = Make("wanted", root);

        // Two descendants share the name. FindRecursive prefers the direct child of the root,
        // whereas FindByName goes down the first branch before it looks at the next child.
        Assert.Same(second, root.FindRecursive("wanted"));
        Assert.Same(deep, Framework.TransformEx.FindByName(root, "wanted"));
        Assert.Same(deep.GameObject, root.GameObject.GetChildGameObject("wanted"));
        // GetChildGameObject skips the inactive branch and now finds the other object. The search
        // by path below still reaches into that branch.
        first.GameObject.SetActive(false);
        Assert.Same(second.GameObject, root.GameObject.GetChildGameObject("wanted"));
        Assert.Same(deep.GameObject, Framework.TransformEx.Find<GameObject>(root, "first/wanted"));
    }

    [Fact]
    public void The_path_of_a_descendant_starts_at_the_root_or_below_the_given_ancestor()
    {
        var first = Make("first", root);
        var deep = Make("wanted", first);

        Assert.Equal("root/first/wanted", Framework.TransformEx.GetPath(deep));
        Assert.Equal("wanted", Framework.TransformEx.GetPath(deep, first));
        // Without an ancestor, the root's own path is empty, although its name begins the paths of
        // its descendants.
        Assert.Equal("", Framework.TransformEx.GetPath(root));
    }

    [Fact]
    public void A_destroyed_transform_reads_as_zero_and_ignores_changes()
    {
        root.SetLocalPosition(1, 2, 3);
        root.GetPosition(out float x, out float y, out float z);
        Assert.Equal((1, 2, 3), (x, y, z));

        EngineObject.DestroyNow(root.GameObject);
        root.SetPosition(4, 5, 6);
        root.GetPosition(out x, out y, out z);
        Assert.Equal((0, 0, 0), (x, y, z));
        Assert.Null(root.FindRecursive("wanted"));
    }

    [Fact]
    public void Destroying_the_children_of_an_inactive_parent_does_not_activate_them()
    {
        var shown = Make("shown", Make("panel", root));
        // This child is inactive only through its parent. Detaching it during the removal would
        // make it active, which the last line rules out.
        var hidden = Make("hidden", Make("closed", root));
        hidden.Parent!.GameObject.SetActive(false);
        shown.Parent!.DestroyChildren();
        hidden.Parent!.DestroyChildren();
        // No frame has run since DestroyChildren, so the state of both children can still be read.
        Assert.Equal((true, false), (shown.GameObject.ActiveInHierarchy, hidden.GameObject.ActiveInHierarchy));
    }

    private static Transform Make(string name, Transform? parent)
    {
        var made = new GameObject(name).Transform;
        made.SetParent(parent);
        return made;
    }
}
