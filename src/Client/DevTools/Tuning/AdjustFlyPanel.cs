/*
 * Supplies the tuning panel with its flight, gyroscope and camera numbers, each as a label with a
 * getter and a setter on the live hero. The base class calls Find in each frame until it returns
 * the list, then builds one input field per entry. After that, the getters fill the fields
 * whenever the panel is enabled, and the setters run when OK is pressed. The accessors below
 * dereference the hero without a check, so they may run only once Find has returned a list.
 */
using KX.Entites;
using KX.Game;

namespace KX.DevTools;

/// <summary>Settings for the flight of the hero, and for the camera during it.</summary>
public sealed class AdjustFlyPanel : TuningPanel
{
    /// <summary>
    /// The order here is the order of the rows, and the one in which OK applies them. With 12.5 in
    /// the first field, OK parses the text and runs the first setter, which assigns 12.5 to
    /// Flight.verticalFlyMax. The lambdas hold no object: each call goes through the properties
    /// below to the hero of that moment, so the rows stay usable after the hero is replaced.
    /// </summary>
    private readonly Knob[] knobs =
    [
        new("直飞最大速度", static () => Flight.verticalFlyMax, static value => Flight.verticalFlyMax = value),
        new("直飞加速度", static () => Flight.verticalFlySpeedUp, static value => Flight.verticalFlySpeedUp = value),
        new("直飞减速度", static () => Flight.verticalFlySpeedDown, static value => Flight.verticalFlySpeedDown = value),
        new("急直飞最大速度", static () => Flight.verticalBoostMax, static value => Flight.verticalBoostMax = value),
        new("急飞直飞加速度", static () => Flight.verticalBoostSpeedUp, static value => Flight.verticalBoostSpeedUp = value),
        new("急飞直飞减速度", static () => Flight.verticalBoostSpeedDown, static value => Flight.verticalBoostSpeedDown = value),
        new("平飞最大速度", static () => Flight.forwardFlyMax, static value => Flight.forwardFlyMax = value),
        new("水平飞行加速度", static () => Flight.forwardFlySpeedUp, static value => Flight.forwardFlySpeedUp = value),
        new("水平飞行减速度", static () => Flight.forwardFlySpeedDown, static value => Flight.forwardFlySpeedDown = value),
        new("急平飞最大速度", static () => Flight.forwardBoostMax, static value => Flight.forwardBoostMax = value),
        new("急平飞加速度", static () => Flight.forwardBoostSpeedUp, static value => Flight.forwardBoostSpeedUp = value),
        new("急平飞减速度", static () => Flight.forwardBoostSpeedDown, static value => Flight.forwardBoostSpeedDown = value),
        new("镜头水平转速", static () => Flight.flyRotateSpeedX, static value => Flight.flyRotateSpeedX = value),
        new("镜头垂直转速", static () => Flight.flyRotateSpeedY, static value => Flight.flyRotateSpeedY = value),
        new("飞行转向速度", static () => Flight.flyAngularSpeed, static value => Flight.flyAngularSpeed = value),
        new("触发陀螺仪最小值(X)", static () => Hero.gyroMinX, static value => Hero.gyroMinX = value),
        new("触发陀螺仪的最大值（Y向上）", static () => Hero.gyroUpMaxY, static value => Hero.gyroUpMaxY = value),
        new("触发陀螺仪的最小值(Y向下)", static () => Hero.gyroDownMinY, static value => Hero.gyroDownMinY = value),
        new("触发陀螺仪的最大值(Y向下)", static () => Hero.gyroDownMaxY, static value => Hero.gyroDownMaxY = value),
        new("陀螺仪水平速率", static () => Hero.gyroX, static value => Hero.gyroX = value),
        new("陀螺仪竖直速率", static () => Hero.gyroY, static value => Hero.gyroY = value),
        new("飞行相机延迟", static () => View.flyDelay, static value => View.flyDelay = value),
        new("急飞相机延迟", static () => View.flyBoostDelay, static value => View.flyBoostDelay = value),
        new("相机水平旋转最小值", static () => Flight.flyRotateXMin, static value => Flight.flyRotateXMin = value),
        new("相机水平旋转最大值", static () => Flight.flyRotateXMax, static value => Flight.flyRotateXMax = value),
        new("相机竖直旋转最小值", static () => Flight.flyRotateYMin, static value => Flight.flyRotateYMin = value),
        new("相机竖直旋转最大值", static () => Flight.flyRotateYMax, static value => Flight.flyRotateYMax = value),
        new("直飞相机水平旋转最小值", static () => Flight.autoFlyRotateXMin, static value => Flight.autoFlyRotateXMin = value),
        new("直飞相机水平旋转最大值", static () => Flight.autoFlyRotateXMax, static value => Flight.autoFlyRotateXMax = value),
        new("直飞相机竖直旋转最小值", static () => Flight.autoFlyRotateYMin, static value => Flight.autoFlyRotateYMin = value),
        new("直飞相机竖直旋转最大值", static () => Flight.autoFlyRotateYMax, static value => Flight.autoFlyRotateYMax = value),
    ];

    protected override string Title => "Flight";

    /// <summary>
    /// Looked up again on each access; the ! only silences the compiler and checks nothing.
    /// </summary>
    private static EntityMainPlayer Hero => EntityMainPlayer.p!;

    private static Flight Flight => Hero.playerMotorView!.Flight;

    private static FlightView View => Hero.cameraView!.Flight;

    /// <summary>
    /// Without a hero, ?. passes null on, which counts as false. The result is then null, and the
    /// base class neither creates fields nor calls a getter or setter.
    /// </summary>
    protected override IReadOnlyList<Knob>? Find() => EntityMainPlayer.p.OrNull()?.playerMotorView ? knobs : null;
}
