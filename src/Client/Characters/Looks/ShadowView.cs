using KX.Core;

namespace KX.Game;

/// <summary>Draws a soft round shadow under a figure.</summary>
public class ShadowView : View
{
    /// <param name="center">What the shadow stays below.</param>
    public void InitShadowView(Transform center)
    {
    }
}
