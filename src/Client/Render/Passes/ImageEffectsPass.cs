using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace CustomPipeline;

/// <summary>
/// Runs the image effects that are attached to a camera's object, before colour grading. Cameras that draw only the interface have no image effects.
/// </summary>
internal sealed class ImageEffectsPass : ScriptablePass
{
    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        var camera = renderer.camera;
        if (!context.HasImageEffects(camera)) return;
        var description = renderer.ImageDescription with { Samples = 1 };
        var picture = RenderTexture.GetTemporary(description, TextureFilter.Bilinear, "Picture");
        var spare = RenderTexture.GetTemporary(description, TextureFilter.Bilinear, "Spare picture");
        var whole = new Rect(0, 0, description.Width, description.Height);
        cmd.Show(renderer.colorTarget.Identifier, picture, whole);
        camera.GetComponent<CustomRenderTarget>().OrNull()?.CopyImage(cmd, picture);
        Commit();

        cmd.Show(context.RunImageEffects(camera, picture, spare), renderer.colorTarget.Identifier, whole);
        Commit();
        RenderTexture.ReleaseTemporary(picture);
        RenderTexture.ReleaseTemporary(spare);
        renderer.ReSetRenderTarget(status);
    }
}
