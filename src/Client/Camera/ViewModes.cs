using System.Globalization;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>The ways of looking that the scripts describe by tables. The first is the near one.</summary>
internal sealed class ViewModes(CameraGoal aim, ViewValues view, ViewTransition change, Tweens tweens, Zoom zoom)
{
    private readonly List<LuaTable> cameraDataList = [];

    /// <summary>How high the chosen one looks, whatever flight makes of it.</summary>
    public float luaTargetY { get; set; }

    public int currentDataIndex { get; private set; }

    /// <summary>Takes the ways that there are, and looks as the player chose last.</summary>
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

    /// <param name="index">A number, or its text; 0 is the near one.</param>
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

    /// <summary>Looks as the chosen table says, after something else.</summary>
    public void Restore() => Show(currentDataIndex);

    /// <summary>Looks from near.</summary>
    public void ShowNear() => Show(0);

    /// <summary>Looks otherwise for a while.</summary>
    public void SetTemporary(LuaTable? table)
    {
        if (table?.Get<LuaTable>("cameraData") is not null) Apply(table);
        else if (table is not null) aim.Set(view.defaultAngle, table.Get("distance", view.maxDistance));
    }

    /// <summary>Looks as a table says.</summary>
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
