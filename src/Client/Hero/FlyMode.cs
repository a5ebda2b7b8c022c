namespace KX.Entites;

/// <summary>What steers the hero in the air.</summary>
[Exposed]
public enum FlyMode
{
    /// <summary>The stick.</summary>
    Normal = 0,

    /// <summary>The view, which one turns by tilting the device.</summary>
    Gyro = 1,

    /// <summary>The view.</summary>
    Forward = 2,
}

/// <summary>The buttons that lead up and down.</summary>
public enum VerticalBtnState
{
    Down = -1,
    None = 0,
    Up = 1,
}
