using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>Turns the model that a scene displays, and zooms the camera, by player input.</summary>
[Exposed]
public class DisplayController : View
{
    /// <summary>Not used here; scripts may store values in them.</summary>
    [Exposed] public float sensitivityScale = 0.4f;
    [Exposed] public float maxRotateAngle = 10;
    [Exposed] public float delaySpeed = 3;
    [Exposed] public bool needAddUpDelta;

    /// <summary>The rotation of the model per pixel, in half degrees.</summary>
    [Exposed] public float rotateSensitivityH = 0.3f;

    /// <summary>The limits of the field of view, in degrees.</summary>
    [Exposed] public float minFov = 30;
    [Exposed] public float maxFov = 100;

    /// <summary>The change of the field of view per zoom step, in degrees.</summary>
    [Exposed] public float fovPer = 0.1f;

    private readonly Dictionary<int, Transform> avatarTransformList = [];

    /// <summary>The index of the model that turns.</summary>
    [Exposed] public int avatarTransformIndex { get; private set; }

    /// <summary>Registers the "transform" of a model under its "index", unless there is one already.</summary>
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

    /// <summary>Changes the field of view. A step beyond its limits is ignored.</summary>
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
