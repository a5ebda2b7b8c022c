using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>Turns the model that a scene displays, and zooms the camera, by player input.</summary>
[Exposed]
public class DisplayController : View
{
    /// <summary>
    /// Unused, like <see cref="maxRotateAngle"/>, <see cref="delaySpeed"/> and <see cref="needAddUpDelta"/>. Scripts may still set them.
    /// </summary>
    [Exposed] public float sensitivityScale = 0.4f;
    [Exposed] public float maxRotateAngle = 10;
    [Exposed] public float delaySpeed = 3;
    [Exposed] public bool needAddUpDelta;

    /// <summary>Half the rotation of the model per pixel of a drag, in degrees.</summary>
    [Exposed] public float rotateSensitivityH = 0.3f;

    /// <summary>The smallest field of view of the main camera, in degrees.</summary>
    [Exposed] public float minFov = 30;
    [Exposed] public float maxFov = 100;

    /// <summary>The change of the field of view for a zoom input of 1, in degrees.</summary>
    [Exposed] public float fovPer = 0.1f;

    private readonly Dictionary<int, Transform> avatarTransformList = [];

    /// <summary>The index of the model that the player's drags turn, as registered by <see cref="AddAvatarTransform"/>.</summary>
    [Exposed] public int avatarTransformIndex { get; private set; }

    /// <summary>Registers the "transform" of a model under its "index", unless another model has that index.</summary>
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

    /// <summary>Turns the selected model by the horizontal part of a drag, in pixels.</summary>
    [Exposed]
    public void DragAvatar(Vector2 delta)
    {
        if (avatarTransformList.TryGetValue(avatarTransformIndex, out var figure) && figure)
            figure.LocalRotation *= Mathx.AngleAxis(delta.X * rotateSensitivityH * -2, Vector3.UnitY);
    }

    /// <summary>
    /// Widens the field of view for a positive value, and narrows it for a negative one. Ignores a change beyond <see cref="minFov"/> or
    /// <see cref="maxFov"/>.
    /// </summary>
    /// <param name="delta">The zoom input, which is multiplied by <see cref="fovPer"/>.</param>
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
