using KX.Core;

namespace KX.Game;

/// <summary>Lets a figure collapse the way it was pushed.</summary>
public class RagdollView : View
{
    public void InitRagdollView()
    {
    }

    /// <param name="force">How fast it is pushed, and where to.</param>
    /// <param name="bones">What was hit.</param>
    public void PlayRagdollDead(Vector3 force, string[] bones)
    {
    }

    /// <summary>Puts the bones back, so that the next one from the pool is whole.</summary>
    public void DestroyRagdollView()
    {
    }
}
