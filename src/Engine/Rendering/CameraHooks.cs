/*
 * Looks up the hook components on the camera's own object anew for each call and runs those that
 * are active and enabled. An exception from a hook is logged against its component, and the
 * remaining hooks still run. The static lists are refilled by each lookup, so their content counts
 * only for the latest camera.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Calls the components beside a camera that take part in its drawing.</summary>
internal static class CameraHooks
{
    private static readonly List<ICameraHooks> hooks = [];
    private static readonly List<IPictureHook> pictureHooks = [];

    public static void BeforeCull(Camera camera) => Call(camera, static hook => hook.OnBeforeCull());

    public static void BeforeDraw(Camera camera) => Call(camera, static hook => hook.OnBeforeDraw());

    public static void AfterDraw(Camera camera) => Call(camera, static hook => hook.OnAfterDraw());

    /// <summary>Passes a picture through all hooks. They draw from one texture to the other and back; answers where it ended up.</summary>
    public static RenderTexture Picture(Camera camera, RenderTexture picture, RenderTexture spare)
    {
        FindPictureHooks(camera);
        foreach (var hook in pictureHooks)
        {
            try
            {
                // The swap follows only if the hook returns, so a failed hook's input goes on to
                // the next. If the second of three hooks throws, the first draws into the spare,
                // the third back into the original picture, and that is returned.
                hook.OnPicture(picture, spare);
                (picture, spare) = (spare, picture);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, (Behaviour)hook);
            }
        }

        return picture;
    }

    public static bool HasPictureHooks(Camera camera)
    {
        FindPictureHooks(camera);
        return pictureHooks.Count > 0;
    }

    private static void FindPictureHooks(Camera camera)
    {
        pictureHooks.Clear();
        camera.GameObject.GetComponents(pictureHooks);
        pictureHooks.RemoveAll(static hook => hook is not Behaviour { IsActiveAndEnabled: true });
    }

    private static void Call(Camera camera, Action<ICameraHooks> call)
    {
        hooks.Clear();
        camera.GameObject.GetComponents(hooks);
        for (int i = 0; i < hooks.Count; i++)
        {
            // Checked right before each call, so a hook that an earlier one disabled is skipped.
            if (hooks[i] is not Behaviour { IsActiveAndEnabled: true } behaviour) continue;
            try
            {
                call(hooks[i]);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, behaviour);
            }
        }
    }
}
