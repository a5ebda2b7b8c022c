using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>The looks of one figure: its renderers get materials of their own, which light up, burn away and turn to glass.</summary>
public class CommonShaderView : EntityView
{
    public override string[] messages => ["HIGHLIGHT_MODEL", "PLAY_GLOW_EFFECT", "STOP_GLOW_EFFECT", "SLOWDOWN_MODEL"];

    public long entityID => entityId;

    /// <summary>False for folk, who keep the materials that they share.</summary>
    public bool needRegisterRenderer { get; private set; }

    public void InitShaderView(long entityId, bool needRegister)
    {
        (this.entityId, needRegisterRenderer) = (entityId, needRegister);
        ClearShaderView();
    }

    /// <summary>Gives all renderers their own materials back and forgets them.</summary>
    public void ClearShaderView()
    {
    }

    public void RegisterRenderer(Renderer renderer)
    {
    }

    public void UnregisterRenderer(Renderer renderer)
    {
    }

    /// <summary>Burns the figure away, or back.</summary>
    public void PlayDissolve(float duration, bool revert)
    {
    }

    public void PlayHighLight(float duration)
    {
    }

    /// <summary>Tints the figure for a while.</summary>
    public void PlayUnusualState(Color color, float time)
    {
    }

    public void PlayXRay(bool enable)
    {
    }

    public void PlayTransparent(bool enable)
    {
    }
}
