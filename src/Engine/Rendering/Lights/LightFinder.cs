/*
 * Collects the enabled lights that share a layer with the camera and can touch its view, ranks
 * them in a scratch list that all calls share, and hands over the first ones up to the camera's
 * maximum.
 */
namespace Engine.Rendering;

/// <summary>Finds the lights that affect a camera's view: directional ones first, then the others by distance.</summary>
internal static class LightFinder
{
    private static readonly List<(float Rank, VisibleLight Light)> found = [];

    public static void Find(in CullingParameters parameters, in Frustum view, List<VisibleLight> into)
    {
        Matrix4x4.Invert(parameters.View, out var eye);
        for (int i = 0; i < Light.All.Count; i++)
        {
            var light = Light.All[i];
            if (light.Intensity <= 0 || (light.CullingMask.Bits & parameters.Layers.Bits) == 0) continue;
            var matrix = light.Transform.WorldMatrix;
            if (light.Kind != LightKind.Directional && !view.Touches(matrix.Translation, light.Range)) continue;
            // Directional ranks are negative and the others at least 1: intensity 2 gives -2, a
            // lamp 5 units away gives 6.
            float rank = light.Kind == LightKind.Directional ? -light.Intensity : 1 + Vector3.Distance(matrix.Translation, eye.Translation);
            found.Add((rank, new VisibleLight(light, light.Kind, light.FinalColor, matrix, light.Range, light.SpotAngle)));
        }

        // The sort is unstable, so the instance id puts equal ranks in a fixed order.
        found.Sort(static (a, b) => a.Rank != b.Rank ? a.Rank.CompareTo(b.Rank) : a.Light.Light.InstanceId.CompareTo(b.Light.Light.InstanceId));
        into.Clear();
        for (int i = 0; i < Math.Min(found.Count, parameters.MaxLights); i++) into.Add(found[i].Light);
        found.Clear();
    }
}
