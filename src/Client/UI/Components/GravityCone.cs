using Engine.Input;

namespace KX.Game;

/// <summary>
/// A parallax effect: moves the first three children, which are image layers, by different distances when the device is tilted.
/// </summary>
[Exposed]
public sealed class GravityCone : Behaviour
{
    /// <summary>For each image layer: the movement at a tilt of 90° (X, Y), and a constant vertical offset (Z), in interface units.</summary>
    private static readonly Vector3[] movements = [new(150, 100, 50), new(130, 80, 40), new(110, 60, 30)];

    [Exposed] public bool isOn { get; set; } = true;

    protected override void OnEnable() => Sensors.GyroscopeEnabled = true;

    protected override void OnDisable() => Sensors.GyroscopeEnabled = false;

    protected override void OnFrame()
    {
        var gravity = Sensors.Gravity;
        if (!isOn || gravity.Y >= 0) return;
        for (int i = 0; i < Math.Min(movements.Length, Transform.ChildCount); i++)
        {
            var layer = Transform.GetChild(i);
            layer.LocalPosition = layer.LocalPosition with { X = gravity.X * movements[i].X, Y = (gravity.Y * movements[i].Y) + movements[i].Z };
        }
    }
}
