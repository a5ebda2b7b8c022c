namespace KX.Entites;

/// <summary>What steers the hero in flight, and what turns the camera.</summary>
[Exposed]
public enum FlyMode
{
    /// <summary>The stick steers the hero.</summary>
    Normal = 0,

    /// <summary>The camera's direction steers the hero. The drag pad and tilting the device turn the camera.</summary>
    Gyro = 1,

    /// <summary>The camera's direction steers the hero, and neither the drag pad nor tilting the device turns the camera.</summary>
    Forward = 2,
}

/// <summary>The state of the buttons for flying up and down.</summary>
public enum VerticalBtnState
{
    Down = -1,
    None = 0,
    Up = 1,
}
