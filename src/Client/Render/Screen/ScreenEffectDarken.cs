/*
 * Passes one colour to a full-screen shader pass; the base class supplies the material and runs
 * the commands recorded here.
 */
using Engine.Graphics;

namespace KX.Game;

/// <summary>Multiplies the image by a colour.</summary>
public class ScreenEffectDarken : PictureEffect
{
    private static readonly PropertyId colorId = "_Color";

    public Color color = Color.White;
    public Shader? shader;

    /// <summary>
    /// White multiplies by 1 and changes nothing; testing it first avoids creating the material.
    /// </summary>
    public override bool IsIdle => color == Color.White || base.IsIdle;

    protected override Shader? FindShader() => shader.OrNull() ?? Shader.Find("effects/Darken");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        own.SetColor(colorId, color);
        commands.Blit(source, target, own);
    }
}
