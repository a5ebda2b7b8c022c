/*
 * Checks the geometry of transforms: rotations, changes of parent, scales of zero and the passing
 * on of movement to descendants. The tests build small hierarchies, set a value at one place and
 * read the result at another, mostly through AssertNear, which allows for rounding.
 */
namespace Engine.Tests.Objects;

public sealed class TransformTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]
    [InlineData(90, 0, 0, 0, -1, 0)]
    [InlineData(0, 0, 90, 0, 0, 1)]
    [InlineData(30, 200, 350, -0.2962f, -0.5f, -0.8138f)]
    public void Euler_angles_convert_to_a_rotation_and_back(float x, float y, float z, float fx, float fy, float fz)
    {
        var thing = new GameObject().Transform;
        thing.EulerAngles = new Vector3(x, y, z);
        // For 30, 200, 350 the direction is (cos 30 · sin 200, -sin 30, cos 30 · cos 200); the
        // turn about z doesn't affect it. Directions are compared because different angles can
        // mean the same rotation.
        AssertNear(new Vector3(fx, fy, fz), thing.Forward);
        thing.Rotation = Mathx.Euler(thing.EulerAngles);
        AssertNear(new Vector3(fx, fy, fz), thing.Forward);
    }

    [Fact]
    public void A_child_keeps_its_world_or_local_placement_when_its_parent_changes()
    {
        var parent = new GameObject().Transform;
        parent.Position = new Vector3(10, 0, 0);
        parent.EulerAngles = new Vector3(0, 90, 0);
        parent.LocalScale = new Vector3(2, 2, 2);
        var child = new GameObject().Transform;
        child.Position = new Vector3(10, 0, -4);

        // The parent's x axis points along the world's -z and its scale is 2, so the offset of -4
        // along z becomes a local x of 2.
        child.SetParent(parent);
        AssertNear(new Vector3(10, 0, -4), child.Position);
        AssertNear(new Vector3(2, 0, 0), child.LocalPosition);
        AssertNear(new Vector3(0.5f), child.LocalScale);
        AssertNear(Vector3.One, child.WorldScale);

        child.SetParent(null, keepWorldPlacement: false);
        AssertNear(new Vector3(2, 0, 0), child.Position);
    }

    [Fact]
    public void A_scale_of_zero_gives_finite_positions()
    {
        var flat = new GameObject().Transform;
        flat.LocalScale = new Vector3(1, 1, 0);
        // Along the flattened axis there is no inverse; 0 is expected instead of a division by
        // zero.
        AssertNear(new Vector3(3, 4, 0), flat.InverseTransformPoint(new Vector3(3, 4, 5)));
        var child = new GameObject().Transform;
        child.Position = new Vector3(1, 2, 3);
        child.SetParent(flat);
        // The world placement can't be kept along z, since the parent multiplies any local z by 0.
        AssertNear(new Vector3(1, 2, 0), child.Position);
    }

    /// <summary>Scripts may set quaternions of any length, and read four zeros from a destroyed transform.</summary>
    [Fact]
    public void Quaternions_of_any_length_even_zero_can_be_set_as_a_rotation()
    {
        var parent = new GameObject().Transform;
        var child = new GameObject().Transform;
        child.SetParent(parent);
        child.LocalPosition = new Vector3(0, 0, 1);
        // Has the direction of a turn by 90 degrees about y, but a length of about 2.8.
        parent.Rotation = new Quaternion(0, 2, 0, 2);
        AssertNear(new Vector3(1, 0, 0), child.Position);
        child.Rotation = default;
        // The child still faces the way its parent does, not the world's z axis.
        AssertNear(new Vector3(1, 0, 0), child.Forward);
    }

    [Fact]
    public void Moving_a_transform_updates_the_position_and_version_number_of_its_descendants()
    {
        var top = new GameObject().Transform;
        var middle = new GameObject().Transform;
        var bottom = new GameObject().Transform;
        middle.SetParent(top);
        bottom.SetParent(middle);
        int seen = bottom.Version;
        for (int i = 1; i <= 3; i++)
        {
            // The position is read between the moves, so a value cached by one read must not
            // survive the next move.
            top.LocalPosition = new Vector3(i, 0, 0);
            Assert.NotEqual(seen, bottom.Version);
            seen = bottom.Version;
            Assert.Equal(i, bottom.Position.X);
        }

        Assert.Equal(seen, bottom.Version);
    }

    /// <summary>
    /// A NaN also fails here, as any comparison with it is false.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"expected {expected}, got {actual}");
}
