using Engine.Animation;
using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>Turns head and eyes to the camera, or to whoever was chosen.</summary>
public class LookAtView : View
{
    public void SetAnimator(Animator? anim)
    {
    }

    /// <param name="camera">Null: it doesn't look at the camera any more.</param>
    public void SetLookAtCamera(Camera? camera, float angle, float range)
    {
    }

    public void SetLookAtTarget(Transform? target, float angle, float range)
    {
    }
}
