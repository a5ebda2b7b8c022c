using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Changes the picture of the camera on the same object with a material of its own. Whoever derives from it says which, and when.</summary>
public abstract class PictureEffect : Behaviour, IImageEffect
{
    private readonly CommandBuffer commands = new("Picture effect");
    private Material? material;

    /// <summary>Whether the picture stays as it is: then nobody has to copy it.</summary>
    public virtual bool IsIdle => !Material;

    /// <summary>Made from the shader when that is there; null until then.</summary>
    protected virtual Material? Material
    {
        get
        {
            if (!material && FindShader() is { } shader) material = new Material(shader);
            return material.OrNull();
        }
    }

    void IImageEffect.OnPicture(RenderTexture source, RenderTexture target)
    {
        commands.Clear();
        if (Material.OrNull() is { } own) Draw(commands, source, target, own);
        else commands.Blit(source, target);
        GraphicsDevice.Run(commands);
    }

    protected abstract Shader? FindShader();

    /// <summary>Draws the picture from one texture into the other.</summary>
    protected abstract void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own);

    protected override void Release()
    {
        base.Release();
        DestroyNow(material);
    }
}
