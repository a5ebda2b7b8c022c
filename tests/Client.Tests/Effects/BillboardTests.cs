/*
 * Checks that a billboard bound to the vertical axis turns towards the camera but doesn't tilt, at
 * whatever height the camera is.
 */
using KX.Game;

namespace Client.Tests.Effects;

public sealed class BillboardTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    [InlineData(-2)]
    public void A_stretched_billboard_faces_the_camera_without_leaving_its_axis(float height)
    {
        var billboard = new GameObject("billboard").Transform;
        Assert.True(Billboard.TryGetFacingRotation(billboard, Vector3.UnitY, new Vector3(3, height, 0), out var rotation));
        // The local x axis must lie along the vertical, in either direction.
        Assert.Equal(1, MathF.Abs(Vector3.Transform(Vector3.UnitX, rotation).Y), 0.001f);
        Assert.Equal(1, Vector3.Transform(Vector3.UnitZ, rotation).X, 0.001f);
    }
}
