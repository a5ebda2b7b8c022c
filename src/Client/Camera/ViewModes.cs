using System.Globalization;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>The view modes that scripts describe by tables. The first one is the near mode.</summary>
internal sealed class ViewModes(CameraGoal aim, ViewValues view, ViewTransition change, Tweens tweens, Zoom zoom)
{
    private readonly List<LuaTable> cameraDataList = [];

    /// <summary>The look-at height of the current mode, above the hero's feet. In flight the camera looks higher.</summary>
    public float luaTargetY { get; set; }

    public int currentDataIndex { get; private set; }

    /// <summary>Sets the available modes, and applies the one in the player's setting "cameraDistanceMode", which scripts store.</summary>
    public void SetList(LuaTable? tables)
    {
        if (tables is null) return;
        cameraDataList.Clear();
        foreach (var (_, value) in tables.Pairs().OrderBy(static pair => pair.Key as long? ?? long.MaxValue))
            if (value is LuaTable table) cameraDataList.Add(table);

        currentDataIndex = PrefsUtil.GetInt("cameraDistanceMode", 1);
        zoom.isLockCameraMode = PrefsUtil.GetBool("cameraDistanceLock", false);
        Restore();
    }

    /// <summary>Applies the view mode with an index, which is a number or text. 0 enters the near mode.</summary>
    public void Choose(object? index)
    {
        if (!int.TryParse(Convert.ToString(index, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out int number)) return;
        if (number == 0)
        {
            Facade.instance?.SendMessageCommand("CHECK_ENTER_NEAR_MODE");
            return;
        }

        currentDataIndex = number;
        if (view.inNearMode) Facade.instance?.SendMessageCommand("OUT_NEAR_MODE");
        else Restore();
    }

    /// <summary>Applies the view mode again that the player has chosen last.</summary>
    public void Restore() => Show(currentDataIndex);

    /// <summary>Applies the settings of the near mode. <see cref="NearMode"/> then moves the camera to the hero's face.</summary>
    public void ShowNear() => Show(0);

    /// <summary>
    /// Applies a view mode that isn't in the list, until <see cref="Restore"/>. Without "cameraData" in the table, the mode stays the same, and the
    /// camera moves to its default angles and to the "distance" in the table, by default the maximum.
    /// </summary>
    public void SetTemporary(LuaTable? table)
    {
        if (table?.Get<LuaTable>("cameraData") is not null) Apply(table);
        else if (table is not null) aim.Set(view.defaultAngle, table.Get("distance", view.maxDistance));
    }

    /// <summary>
    /// Applies the view mode in a table, with a <see cref="ViewTransition"/>. With "immediate" the camera jumps instead. With "isMoveTo" it moves to
    /// the default angles as smoothly as after player input.
    /// </summary>
    public void Apply(LuaTable? table)
    {
        if (table?.Get<LuaTable>("cameraData") is not { } data) return;
        Read(data);
        aim.targetFOV = data.Get("FOV", aim.targetFOV);
        aim.targetY = luaTargetY = table.Get("realTargetY", luaTargetY);

        bool isMoveTo = table.Get("isMoveTo", false);
        var angle = isMoveTo ? view.defaultAngle : Replace(Mathx.ToEuler(aim.targetRotation), data.Get<Vector3>("changeAngle"));
        float distance = view.WithinReach(ViewValues.isLockedView ? view.defaultDistance : view.currentSavedDistance);
        (view.originEulerX, view.currentSavedDistance) = (angle.X, distance);
        aim.Set(angle, distance);

        bool immediate = table.Get("immediate", false);
        if (immediate) aim.Snap();
        else if (isMoveTo) tweens.EndFieldOfView();
        if (immediate || isMoveTo) change.Stop();
        else change.Start();
    }

    private void Show(int index)
    {
        if (index >= 0 && index < cameraDataList.Count) Apply(cameraDataList[index]);
    }

    private static Vector3 Replace(Vector3 angle, Vector3 by) =>
        new(by.X == 0 ? angle.X : by.X, by.Y == 0 ? angle.Y : by.Y, by.Z == 0 ? angle.Z : by.Z);

    private void Read(LuaTable data)
    {
        view.gameViewMode = data.Get("id", view.gameViewMode);
        view.positionOffset = data.Get("positionOffset", view.positionOffset);
        view.positionOffsetY = data.Get("positionOffsetY", view.positionOffsetY);
        view.maxRotateAngle = data.Get("maxRotateAngle", view.maxRotateAngle);
        view.pitchSensitivity = data.Get("pitchSensitivity", view.pitchSensitivity);
        view.yawSensitivity = data.Get("yawSensitivity", view.yawSensitivity);
        view.minPitch = data.Get("minPitch", view.minPitch);
        view.maxPitch = data.Get("maxPitch", view.maxPitch);
        view.moveSmoothTime = data.Get("moveSmoothTime", view.moveSmoothTime);
        view.defaultDistance = data.Get("defaultDistance", view.defaultDistance);
        view.minDistance = data.Get("minDistance", view.minDistance);
        view.maxDistance = data.Get("maxDistance", view.maxDistance);
        view.minDistanceMoveCamera = data.Get("minDistanceMoveCamera", view.minDistanceMoveCamera);
        view.defaultAngle = data.Get<Vector3>("defaultAngle");
        view.curveDistance = data.Get("curveDistance", 0f);
        view.accelerationSpeed = data.Get("acceleration", 0f);
        view.accelerationMin = data.Get("accelerationMin", 0f);
        view.accelerationMax = data.Get("accelerationMax", 0f);
        view.autoRotateAngle = data.Get("autoRotateAngle", view.autoRotateAngle);
        view.autoRotateStartAngle = data.Get("autoRotateStartAngle", view.autoRotateStartAngle);
        view.naviRotateAngle = data.Get("naviRotateAngle", view.naviRotateAngle);
        view.naviRotateStartAngle = data.Get("naviRotateStartAngle", view.naviRotateStartAngle);
        view.naviRotateStartTime = data.Get("naviRotateStartTime", view.naviRotateStartTime);
        view.nearModeMaxDistance = data.Get("nearModeMaxDistance", view.nearModeMaxDistance);
        view.nearModeDist1 = data.Get("nearModeDefaultDistance", 2.6f);
        view.dragDelayTime = data.Get("dragDelayTime", 0f);
        change.disScaleTimeInCVM = data.Get("disScaleTimeInCVM", 1f);
        change.posScaleTimeInCVM = data.Get("posScaleTimeInCVM", 1f);
        change.rotateAngleScaleTimeInCVM = data.Get("rotateAngleScaleTimeInCVM", 1f);
    }
}
