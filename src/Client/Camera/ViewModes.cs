using Scripting;

namespace KX.Game;

/// <summary>The ways of looking that the scripts describe by tables, and the values of the one that is chosen.</summary>
public sealed class ViewModes
{
    /// <summary>1001 upright, 1003 free; all others from above.</summary>
    public int gameViewMode { get; private set; } = 1003;

    public Vector3 defaultAngle { get; set; } = new(40, 0, 0);

    public float defaultDistance { get; set; } = 10;

    public float minDistance { get; set; } = 1.6f;

    public float maxDistance { get; set; } = 15;

    /// <summary>Nearer than this the camera goes past the hero.</summary>
    public float minDistanceMoveCamera { get; set; } = 0.8f;

    public float minPitch { get; set; } = -30;

    public float maxPitch { get; set; } = 60;

    /// <summary>Degrees for each pixel.</summary>
    public float pitchSensitivity { get; set; } = -0.18f;

    public float yawSensitivity { get; set; } = 0.5f;

    /// <summary>So many seconds of a drag don't count.</summary>
    public float dragDelayTime { get; set; } = 0.1f;

    public float positionOffset { get; set; }

    public float positionOffsetY { get; set; }

    public float curveDistance { get; private set; }

    /// <summary>Neither the hand nor walls change the view.</summary>
    public bool isLockedView { get; set; } = true;

    // ---- Kept for the panels that show them ------------------------------------------------------------------

    public float maxRotateAngle { get; set; } = 720;

    public float moveSmoothTime { get; set; } = 0.1f;

    public float maxScaleSpeed { get; set; }

    // ---- The scripts choose ----------------------------------------------------------------------------------

    /// <summary>Looks as a table says.</summary>
    public void Apply(LuaTable? table)
    {
    }

    /// <summary>Takes the ways that there are; the first is the near one.</summary>
    public void SetList(LuaTable? tables)
    {
    }

    /// <param name="index">A number, or its text; 0 is the near one.</param>
    public void Choose(object? index)
    {
    }

    /// <summary>Looks as the chosen table says, after something else.</summary>
    public void Restore()
    {
    }

    /// <summary>Looks otherwise for a while.</summary>
    public void Borrow(LuaTable? table)
    {
    }
}
