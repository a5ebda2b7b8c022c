using DynamicScene;
using Engine.Rendering;

namespace Client.Tests.World;

public sealed class BoundsTests : IDisposable
{
    private readonly Camera camera = new GameObject("camera").AddComponent<Camera>();

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>At a distance of 10 m, the view is 20 m wide.</summary>
    /// <param name="rightex">The margin on the right, as a fraction of half the view's width: at that distance, 0.3 is 3 m.</param>
    [Theory]
    [InlineData(0, 10, 0, true)]
    [InlineData(0, -10, 0, false)]
    [InlineData(11, 10, 0, true)]
    [InlineData(13, 10, 0, false)]
    [InlineData(13, 10, 0.3f, true)]
    [InlineData(-13, 10, 0.3f, false)]
    [InlineData(0, 1010, 0, false)]
    public void A_box_is_in_view_unless_it_is_completely_outside_the_frustum_and_its_margin(float x, float z, float rightex, bool isInView)
    {
        (camera.FieldOfView, camera.Aspect, camera.Far) = (90, 1, 1000);
        var box = Bounds.FromCenter(new Vector3(x, 0, z), new Vector3(2));
        Assert.Equal(isInView, BoundsUtility.IsBoundsInCameraEx(box, camera, 0, rightex, 0, 0));
    }
}
