using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Base class of image effects: redraws the image of the camera on the same object with a material. Derived classes choose the shader.</summary>
public abstract class PictureEffect : Behaviour, IImageEffect
{
    private readonly CommandBuffer commands = new("Picture effect");
    private Material? material;

    /// <summary>Whether the effect changes nothing at the moment, which saves a copy of the image.</summary>
    public virtual bool IsIdle => !Material;

    /// <summary>The effect's material, created when the shader is available; null until then.</summary>
    protected virtual Material? Material
    {
        get
        {
            if (!material && FindShader() is { } shader) material = new Material(shader);
            return material.OrNull();
        }
    }

    void IImageEffect.DrawEffect(RenderTexture source, RenderTexture target)
    {
        commands.Clear();
        if (Material.OrNull() is { } own) Draw(commands, source, target, own);
        else commands.Blit(source, target);
        GraphicsDevice.Run(commands);
    }

    protected abstract Shader? FindShader();

    /// <summary>Draws the image from the source texture to the target texture.</summary>
    /// <param name="own">The effect's material.</param>
    protected abstract void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own);

    protected override void Release()
    {
        base.Release();
        DestroyNow(material);
    }
}
