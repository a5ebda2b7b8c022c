/*
 * Checks the size, place and direction of the ground marks that
 * SkillUtility.SetAreaPositionRotateScale lays out for a skill. The constructor hangs the mark
 * under a caster that is scaled by 2 and turned by 90 degrees, so a size or offset left in local
 * units would come out doubled. The tests therefore compare world values, and Dispose clears the
 * scenes for the next test.
 */
using Engine.Rendering;
using KX.Utility;

namespace Client.Tests.Effects;

public sealed class SkillRangeTests : IDisposable
{
    private readonly GameObject mark = new("mark", typeof(MeshRenderer));
    private readonly Transform caster = new GameObject("caster").Transform;

    public SkillRangeTests()
    {
        caster.LocalScale = new Vector3(2, 2, 2);
        caster.EulerAngles = new Vector3(0, 90, 0);
        mark.Transform.SetParent(caster);
    }

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// The turned caster looks along X, so ahead is an X offset. A cylinder with radius 3 is 6 wide
    /// and centred on the caster, while a cube of length 8 has its centre 8 / 2 = 4 ahead. The
    /// rectangle takes its width first, the cube its length.
    /// </summary>
    [Theory]
    [InlineData(AreaType.AREA_CYLINDER, 3, 0, 6, 6, 0)]
    [InlineData(AreaType.AREA_CUBE, 8, 2, 2, 8, 4)]
    [InlineData(AreaType.AREA_RECTANGLE, 2, 8, 2, 8, 4)]
    public void The_size_and_position_of_a_range_indicator_do_not_depend_on_the_scale_of_the_caster(AreaType type, float arg1, float arg2, float width, float length, float ahead)
    {
        SkillUtility.SetAreaPositionRotateScale((int)type, mark, arg1, arg2);
        AssertNear(new Vector3(width, 1, length), mark.Transform.WorldScale);
        AssertNear(new Vector3(ahead, 0.4f, 0), mark.Transform.Position);
        AssertNear(caster.Forward, mark.Transform.Forward);
    }

    /// <summary>
    /// The mesh is a fan: n triangles share one centre and need n + 1 rim points, hence n + 2
    /// vertices. 90 degrees give 9 triangles, 95 give 10.
    /// </summary>
    [Theory]
    [InlineData(90, 9)]
    [InlineData(95, 10)]
    [InlineData(0, 0)]
    public void A_sector_indicator_is_centred_on_the_casters_direction(float angle, int triangles)
    {
        SkillUtility.SetAreaPositionRotateScale((int)AreaType.AREA_SECTOR, mark, 5, angle);
        var mesh = mark.GetComponent<MeshRenderer>()!.Mesh!;
        Assert.Equal((triangles * 3, triangles + 2), (mesh.Indices.Length, mesh.VertexCount));

        // The first and last rim points lie equally far to both sides, so their sum points along
        // the middle of the sector. With angle 0 both are the same vertex.
        var middle = mark.Transform.TransformVector((mesh.Vertices[1] + mesh.Vertices[^1]) with { Y = 0 });
        AssertNear(caster.Forward, Vector3.Normalize(middle));
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"expected {expected}, got {actual}");
}
