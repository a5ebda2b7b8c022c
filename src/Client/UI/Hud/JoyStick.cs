using Engine.Graphics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Events;
using KX.Core;

namespace Velmora.Panel;

/// <summary>
/// A virtual joystick for touch and mouse. Reports its direction, or that of the movement keys, to <see cref="actionNavigateChange"/>, but
/// doesn't move the hero itself.
/// </summary>
/// <remarks>Updated before the components that move entities, so that the hero responds to a key in the same frame.</remarks>
[Exposed, FrameOrder(-500)]
public class JoyStick : View, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler
{
    private ShakeDetector shake;
    private RectTransform? moveArea;
    private RectTransform? hotArea;
    private RectTransform? hotArea2;
    private float fittedHeight;
    private bool isTouch;
    private bool isInitStickPosition;
    private int fingerId;
    private Vector2 pos;
    private Vector2 centerPoint;

    // ---- Elements --------------------------------------------------------------------------------------------

    [Exposed] public Image? joyStickHandler;
    [Exposed] public Image? background;

    /// <summary>An element that points in the direction in which the stick is pulled. Hidden while the stick isn't pulled.</summary>
    [Exposed] public Transform? stickLight;

    [Exposed] public Color bkgPressColor = Color.White;
    [Exposed] public Color bkgReleaseColor = Color.White;
    [Exposed] public Sprite? touchSprite;
    [Exposed] public Sprite? untouchedSprite;

    /// <summary>Whether the joystick is visible while it isn't touched.</summary>
    [Exposed] public bool defaultShowJoyStick = true;

    // ---- Settings --------------------------------------------------------------------------------------------

    [Exposed] public float stickRadius = 30;
    [Exposed] public float backgroundRadius = 90;

    /// <summary>The dead zone, as a squared distance in interface units. A longer drag moves the joystick to where the finger was pressed.</summary>
    [Exposed] public float resetStickPosRedius = 1;

    /// <summary>Whether any pull reports a direction of length 1. Otherwise its length is the fraction by which the stick is pulled.</summary>
    [Exposed] public bool returnNormalized = true;

    [Exposed] public bool ignoreProcessKey;

    /// <summary>The height of the child "HotArea" as a fraction of the height of the root canvas.</summary>
    public float heightPercentage = 0.353f;

    public float heightPercentage2 = 0.469f;
    /// <summary>The width of the child "HotArea" as a multiple of its height.</summary>
    public float hotAreaRate = 1.643f;
    public float hotAreaRate2 = 0.857f;

    [Exposed] public float shekeThreshold = 30;
    [Exposed] public float shakeTimer = 1;

    // ---- Values stored by scripts ----------------------------------------------------------------------------

    [Exposed] public float widthPercent = 1;
    [Exposed] public float heightPrecent = 1;
    [Exposed] public float keyFactor = 2.5f;

    // ---- Callbacks -------------------------------------------------------------------------------------------

    /// <summary>Raised each frame with the movement to the right and forwards, from -1 to 1 each; both are 0 without input.</summary>
    [Exposed] public Action<float, float>? actionNavigateChange { get; set; }

    [Exposed] public Action<Vector2>? onClickHandler { get; set; }

    [Exposed] public Action? actionInputShake { get; set; }

    /// <summary>
    /// Whether shaking the device raises <see cref="actionInputShake"/>. Setting it also resets <see cref="shakeTimer"/> to 1 second.
    /// </summary>
    [Exposed]
    public bool isInputShakeActive
    {
        get;
        set
        {
            field = value;
            shakeTimer = 1;
            shake.Reset(Time.RealTime);
        }
    }

    private RectTransform Rect => (RectTransform)Transform;

    private float Reach { get; set; }

    /// <summary>Recalculates how far the knob can be pulled, after <see cref="stickRadius"/> or <see cref="backgroundRadius"/> has changed.</summary>
    [Exposed] public void UpdateAnchors() => Reach = backgroundRadius - stickRadius;

    /// <summary>Recalculates the size of the touch areas in the next frame. Happens by itself when the height of the screen changes.</summary>
    [Exposed] public void ResetHotArea() => fittedHeight = 0;

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed] public void OnPointerDown(PointerEvent pointer) => OnActionPress(pointer);

    [Exposed] public void OnPointerUp(PointerEvent pointer) => OnActionRelease(pointer);

    [Exposed] public void OnPointerClick(PointerEvent pointer) => onClickHandler?.Invoke(pointer.Position);

    [Exposed]
    public void OnActionPress(PointerEvent pointer)
    {
        if (isTouch || !Rect.TryFindPoint(pointer.Position, out pos)) return;
        isTouch = true;
        fingerId = pointer.PointerId;
        centerPoint = ClampToMoveArea(pos, backgroundRadius);
        SetAppearance(bkgPressColor, touchSprite, isShown: true);
    }

    [Exposed]
    public void OnActionRelease(PointerEvent pointer)
    {
        if (isTouch && pointer.PointerId == fingerId) ReleaseStick();
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    protected override void OnFirstFrame()
    {
        (moveArea, hotArea, hotArea2) = (FindArea("MoveArea"), FindArea("HotArea"), FindArea("HotArea2"));
        UpdateAnchors();
        ReleaseStick();
    }

    protected override void OnFrame()
    {
        FitAreas();
        if (ignoreProcessKey || !TryFollowKeys()) FollowFinger();
        if (isInputShakeActive && shake.Detect(Sensors.Acceleration, Time.RealTime, shakeTimer, shekeThreshold)) actionInputShake?.Invoke();
    }

    protected override void OnDisable()
    {
        if (isTouch) ReleaseStick();
        ReportDirection(default);
    }

    protected override void OnDestroy()
    {
        actionNavigateChange = null;
        onClickHandler = null;
        actionInputShake = null;
        base.OnDestroy();
    }

    private bool TryFollowKeys()
    {
        var keys = new Vector2(Keyboard.Horizontal, Keyboard.Vertical);
        if (keys == default) return false;
        ReportDirection(Vector2.Normalize(keys));
        return true;
    }

    private void FollowFinger()
    {
        if (isTouch)
        {
            if (TryFindFinger(out var finger)) UpdateStick(finger);
            else ReleaseStick();
        }

        if (!isTouch) ReportDirection(default);

        bool TryFindFinger(out Vector2 position)
        {
            position = default;
            if (fingerId < 0) return Rect.TryFindPoint(Mouse.Position, out position);
            return Touches.TryGetFinger(fingerId, out var touch) && Rect.TryFindPoint(touch.Position, out position);
        }
    }

    private void UpdateStick(Vector2 finger)
    {
        var pull = new StickInput(centerPoint, finger, Reach);
        if (!isInitStickPosition)
        {
            // Stops a hero that was steered by the keys until now.
            ReportDirection(default);
            if (Vector2.DistanceSquared(finger, centerPoint) < resetStickPosRedius) return;
            isInitStickPosition = true;
            MoveTo(joyStickHandler, ClampToMoveArea(pos, stickRadius));
            MoveTo(background, centerPoint);
            return;
        }

        MoveTo(joyStickHandler, ClampToMoveArea(pull.Knob, stickRadius));
        ReportDirection(pull.GetValue(returnNormalized));
        if (!stickLight) return;
        var offset = finger - centerPoint;
        stickLight!.GameObject.SetActive(offset != default);
        stickLight.Position = Rect.TransformPoint(new Vector3(centerPoint, 0));
        stickLight.LocalEulerAngles = new Vector3(0, 0, MathF.Atan2(-offset.X, offset.Y) * Mathx.RadiansToDegrees);
    }

    private void ReleaseStick()
    {
        isTouch = isInitStickPosition = false;
        if (joyStickHandler) joyStickHandler!.Transform.LocalPosition = default;
        if (background) background!.Transform.LocalPosition = default;
        if (stickLight) stickLight!.GameObject.SetActive(false);
        SetAppearance(bkgReleaseColor, untouchedSprite, defaultShowJoyStick);
    }

    private void ReportDirection(Vector2 direction) => actionNavigateChange?.Invoke(direction.X, direction.Y);

    // ---- Layout ----------------------------------------------------------------------------------------------

    private void SetAppearance(Color color, Sprite? knob, bool isShown)
    {
        if (knob && joyStickHandler) joyStickHandler!.Sprite = knob;
        foreach (var part in (ReadOnlySpan<Image?>)[joyStickHandler, background])
        {
            if (!part) continue;
            part!.Color = color;
            part.GameObject.SetActive(isShown);
        }
    }

    private void MoveTo(Image? part, Vector2 position)
    {
        if (part) part!.Transform.Position = Rect.TransformPoint(new Vector3(position, 0));
    }

    /// <summary>
    /// Returns the nearest position at which a circle lies within the joystick's area. This is the child "MoveArea", extended downwards by half its
    /// height.
    /// </summary>
    private Vector2 ClampToMoveArea(Vector2 position, float radius)
    {
        if (!moveArea) return position;
        var size = moveArea!.Rect.Size;
        var middle = Rect.InverseTransformPoint(moveArea.Position);
        return new Vector2(
            Keep(position.X, middle.X - (size.X / 2) + radius, middle.X + (size.X / 2) - radius),
            Keep(position.Y, middle.Y - size.Y + radius, middle.Y + (size.Y / 2) - radius));

        static float Keep(float value, float min, float max) => MathF.Max(min, MathF.Min(max, value));
    }

    private void FitAreas()
    {
        if (GetComponentInParent<Canvas>() is not { } canvas || canvas.RootCanvas.RectTransform.Rect.Height is var height && height == fittedHeight) return;
        fittedHeight = height;
        Fit(hotArea, height * heightPercentage, hotAreaRate);
        Fit(hotArea2, height * heightPercentage2, hotAreaRate2);

        static void Fit(RectTransform? area, float height, float rate)
        {
            if (area) area!.SetSize(new Vector2(height * rate, height));
        }
    }

    private RectTransform? FindArea(string name) => Transform.Find(name) as RectTransform;
}
