using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Calls the render callbacks of the components on a camera's object.</summary>
/// <remarks>Callbacks may add and remove components, or render another camera. So the loops use indices and read the list each time.</remarks>
internal static class CameraHooks
{
    public static void BeforeCull(Camera camera) => Call(camera, static hook => hook.OnBeforeCull());

    public static void BeforeDraw(Camera camera) => Call(camera, static hook => hook.OnBeforeDraw());

    public static void AfterDraw(Camera camera) => Call(camera, static hook => hook.OnAfterDraw());

    /// <summary>Applies all active image effects, alternating between two textures, and returns the one with the result.</summary>
    public static RenderTexture ApplyImageEffects(Camera camera, RenderTexture image, RenderTexture spare)
    {
        var components = camera.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (!IsActiveImageEffect(component)) continue;
            try
            {
                ((IImageEffect)component).DrawEffect(image, spare);
                (image, spare) = (spare, image);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, component);
            }
        }

        return image;
    }

    public static bool HasImageEffects(Camera camera)
    {
        var components = camera.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
            if (IsActiveImageEffect(components[i])) return true;
        return false;
    }

    /// <summary>Whether an image effect that is drawn in this frame reads the depth.</summary>
    public static bool NeedDepth(Camera camera)
    {
        var components = camera.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is IImageEffect { NeedsDepth: true } && IsActiveImageEffect(components[i])) return true;
        return false;
    }

    private static bool IsActiveImageEffect(Component component) => component is Behaviour { IsActiveAndEnabled: true } and IImageEffect { IsIdle: false };

    private static void Call(Camera camera, Action<ICameraHooks> call)
    {
        var components = camera.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (component is not ICameraHooks hook || component is not Behaviour { IsActiveAndEnabled: true }) continue;
            try
            {
                call(hook);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, component);
            }
        }
    }
}
