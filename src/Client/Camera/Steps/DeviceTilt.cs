using Engine.Input;

namespace KX.Game;

/// <summary>Turns the camera when the player tilts the device, on upright screens and in one flight mode (<see cref="IHero.IsInGyroFly"/>).</summary>
internal sealed class DeviceTilt(ViewValues view, DragRotation drag, FlightView flight) : ICameraStep
{
    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        // Without a sensor, the value 0 would count as a full dive.
        if (!Sensors.HasAccelerometer) return false;
        float aside = Sensors.Acceleration.X, thirtieths = frame.Seconds * 30;
        if (view.IsPortrait && MathF.Abs(aside) > view.accelerationMin)
            drag.Move(MathF.CopySign(MathF.Min(MathF.Abs(aside), view.accelerationMax), aside) * view.accelerationSpeed * thirtieths, 0);
        if (frame.Hero is { } hero && hero.IsInGyroFly() && hero.TurnOf(Sensors.Acceleration) is var pan && pan != default) flight.Turn(pan * thirtieths, hero);
        return false;
    }
}
