using KX.Core;

namespace KX.Game;

/// <summary>Where older games drew a round shadow under a figure. Here the sun does that for everybody, so it draws none.</summary>
public class ShadowView : View
{
    /// <param name="center">What the shadow stays below.</param>
    public void InitShadowView(Transform center)
    {
    }
}
