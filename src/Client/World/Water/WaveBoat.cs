namespace KX.Game;

/// <summary>Rocks a boat on the waves.</summary>
public class WaveBoat : Behaviour
{
    /// <summary>The transform that rocks. By default that of this component's object.</summary>
    public Transform? boat;

    /// <summary>The angular frequency of pitch (x), roll (y) and vertical movement (z), in radians per second.</summary>
    public Vector3 speed;

    /// <summary>The amplitude of pitch (x) and roll (y) in degrees, and of the vertical movement (z) in metres.</summary>
    public Vector3 amplitude;

    private Vector3 position;

    /// <summary>Whether boats rock. Otherwise all of them lie level.</summary>
    public static bool CanWave { get; set; } = true;

    protected override void OnFirstFrame()
    {
        boat = boat.OrNull() ?? Transform;
        position = boat!.Position;
    }

    protected override void OnFrame()
    {
        if (!boat) return;
        float time = (float)(Time.GameTime % 36000);
        var wave = CanWave ? new Vector3(MathF.Sin(time * speed.X), MathF.Sin(time * speed.Y), MathF.Cos(time * speed.Z)) * amplitude : default;
        boat!.EulerAngles = new Vector3(wave.X, boat.EulerAngles.Y, wave.Y);
        boat.Position = position + new Vector3(0, wave.Z, 0);
    }
}
