using KX.Core;

namespace KX.Game;

/// <summary>Draws nothing: the sun casts the shadows. Older games drew a round shadow below each character here.</summary>
public class ShadowView : View
{
    /// <summary>Has no effect.</summary>
    public void InitShadowView(Transform center)
    {
    }
}
