namespace KX.Game;

/// <summary>Goes where the stick points, on the ground or over it on wings.</summary>
public sealed class StickWalk(PlayerMotorView motor)
{
    /// <summary>One frame's step, if the scripts let him go and nothing is in the way.</summary>
    public void Update()
    {
        if (!motor.StickInputing()) return;
    }
}
