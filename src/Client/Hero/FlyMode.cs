namespace KX.Entites;

/// <summary>What steers the hero in flight.</summary>
[Exposed]
public enum FlyMode
{
    /// <summary>The stick.</summary>
    Normal = 0,

    /// <summary>The camera's direction, which changes by tilting the device.</summary>
    Gyro = 1,

    /// <summary>The camera's direction.</summary>
    Forward = 2,
}

/// <summary>The state of the buttons for flying up and down.</summary>
public enum VerticalBtnState
{
    Down = -1,
    None = 0,
    Up = 1,
}
