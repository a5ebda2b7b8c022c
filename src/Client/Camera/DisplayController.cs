using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>Turns the figure that a scene puts on show, and brings it nearer, as the player's hand wants it.</summary>
[Exposed]
public class DisplayController : View
{
    /// <summary>For scripts that keep something here.</summary>
    [Exposed] public float sensitivityScale = 0.4f;
    [Exposed] public float maxRotateAngle = 10;
    [Exposed] public float delaySpeed = 3;
    [Exposed] public bool needAddUpDelta;

    /// <summary>How far the figure turns for each pixel of the way, in half degrees.</summary>
    [Exposed] public float rotateSensitivityH = 0.3f;

    /// <summary>In degrees.</summary>
    [Exposed] public float minFov = 30;
    [Exposed] public float maxFov = 100;

    /// <summary>How many degrees wider the picture gets for each step.</summary>
    [Exposed] public float fovPer = 0.1f;

    private readonly Dictionary<int, Transform> avatarTransformList = [];

    /// <summary>The number of the figure that turns.</summary>
    [Exposed] public int avatarTransformIndex { get; private set; }

    /// <summary>Takes a figure's "transform" under its "index", unless there is one.</summary>
    [Exposed]
    public void AddAvatarTransform(LuaTable table)
    {
        int index = table.Get("index", 0);
        if (table.TryGet("transform", out Transform? figure) && !avatarTransformList.GetValueOrDefault(index).OrNull()) avatarTransformList[index] = figure!;
    }

    [Exposed]
    public void SetAvatarIndex(int index)
    {
        if (avatarTransformList.TryGetValue(index, out var figure) && figure) avatarTransformIndex = index;
    }

    /// <param name="delta">In pixels.</param>
    [Exposed]
    public void DragAvatar(Vector2 delta)
    {
        if (avatarTransformList.TryGetValue(avatarTransformIndex, out var figure) && figure)
            figure.LocalRotation *= Mathx.AngleAxis(delta.X * rotateSensitivityH * -2, Vector3.UnitY);
    }

    /// <summary>Beyond its limits the picture stays as it is.</summary>
    [Exposed]
    public void ScaleCamera(float delta)
    {
        if (Camera.Main.OrNull() is not { } eye) return;
        float wanted = eye.FieldOfView + (fovPer * delta);
        if (wanted >= minFov && wanted <= maxFov) eye.FieldOfView = wanted;
    }

    protected override void OnEnable()
    {
        if (Facade.GetManager<InputManager>() is not { } input) return;
        input.eventInGameAvaterDrag += DragAvatar;
        input.eventInGameCameraZoom += ScaleCamera;
    }

    protected override void OnDisable()
    {
        if (Facade.GetManager<InputManager>() is not { } input) return;
        input.eventInGameAvaterDrag -= DragAvatar;
        input.eventInGameCameraZoom -= ScaleCamera;
    }
}
