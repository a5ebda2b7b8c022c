using Engine.Graphics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Events;
using KX.Core;

namespace Velmora.Panel;

/// <summary>The stick that leads the hero, by a finger or by the keys. It only tells the direction.</summary>
/// <remarks>Comes before those who move, so that the hero follows a key within its frame.</remarks>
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

    // ---- What it is made of ----------------------------------------------------------------------------------

    [Exposed] public Image? joyStickHandler;
    [Exposed] public Image? background;

    /// <summary>Shows the direction while it is pulled.</summary>
    [Exposed] public Transform? stickLight;

    [Exposed] public Color bkgPressColor = Color.White;
    [Exposed] public Color bkgReleaseColor = Color.White;
    [Exposed] public Sprite? touchSprite;
    [Exposed] public Sprite? untouchedSprite;

    /// <summary>It is seen while nobody touches it, too.</summary>
    [Exposed] public bool defaultShowJoyStick = true;

    // ---- How it answers --------------------------------------------------------------------------------------

    [Exposed] public float stickRadius = 30;
    [Exposed] public float backgroundRadius = 90;

    /// <summary>The square of the way that a finger goes before the stick comes to it.</summary>
    [Exposed] public float resetStickPosRedius = 1;

    /// <summary>Tells only the direction, not how far it is pulled.</summary>
    [Exposed] public bool returnNormalized = true;

    [Exposed] public bool ignoreProcessKey;

    /// <summary>How high the areas are that take the finger, in parts of the screen, and how wide for their height.</summary>
    public float heightPercentage = 0.353f;

    public float heightPercentage2 = 0.469f;
    public float hotAreaRate = 1.643f;
    public float hotAreaRate2 = 0.857f;

    [Exposed] public float shekeThreshold = 30;
    [Exposed] public float shakeTimer = 1;

    // ---- What scripts keep here ------------------------------------------------------------------------------

    [Exposed] public float widthPercent = 1;
    [Exposed] public float heightPrecent = 1;
    [Exposed] public float keyFactor = 2.5f;

    // ---- Who listens -----------------------------------------------------------------------------------------

    /// <summary>To the right and ahead, each frame.</summary>
    [Exposed] public Action<float, float>? actionNavigateChange { get; set; }

    [Exposed] public Action<Vector2>? onClickHandler { get; set; }

    [Exposed] public Action? actionInputShake { get; set; }

    /// <summary>Feels whether the device is shaken.</summary>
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

    /// <summary>Takes over other radiuses.</summary>
    [Exposed] public void UpdateAnchors() => Reach = backgroundRadius - stickRadius;

    /// <summary>Fits the areas to the screen again.</summary>
    [Exposed] public void ResetHotArea() => fittedHeight = 0;

    // ---- Pressing and letting go -----------------------------------------------------------------------------

    [Exposed] public void OnPointerDown(PointerEvent pointer) => OnActionPress(pointer);

    [Exposed] public void OnPointerUp(PointerEvent pointer) => OnActionRelease(pointer);

    [Exposed] public void OnPointerClick(PointerEvent pointer) => onClickHandler?.Invoke(pointer.Position);

    [Exposed]
    public void OnActionPress(PointerEvent pointer)
    {
        if (isTouch || !Rect.TryFindPoint(pointer.Position, out pos)) return;
        isTouch = true;
        fingerId = pointer.PointerId;
        centerPoint = Hold(pos, backgroundRadius);
        Dress(bkgPressColor, touchSprite, isShown: true);
    }

    [Exposed]
    public void OnActionRelease(PointerEvent pointer)
    {
        if (isTouch && pointer.PointerId == fingerId) LetGo();
    }

    // ---- Each frame ------------------------------------------------------------------------------------------

    protected override void OnFirstFrame()
    {
        (moveArea, hotArea, hotArea2) = (FindArea("MoveArea"), FindArea("HotArea"), FindArea("HotArea2"));
        UpdateAnchors();
        LetGo();
    }

    protected override void OnFrame()
    {
        FitAreas();
        if (ignoreProcessKey || !TryFollowKeys()) FollowFinger();
        if (isInputShakeActive && shake.Detect(Sensors.Acceleration, Time.RealTime, shakeTimer, shekeThreshold)) actionInputShake?.Invoke();
    }

    protected override void OnDisable()
    {
        if (isTouch) LetGo();
        Tell(default);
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
        Tell(Vector2.Normalize(keys));
        return true;
    }

    private void FollowFinger()
    {
        if (isTouch)
        {
            if (TryFindFinger(out var finger)) Pull(finger);
            else LetGo();
        }

        if (!isTouch) Tell(default);

        bool TryFindFinger(out Vector2 place)
        {
            place = default;
            if (fingerId < 0) return Rect.TryFindPoint(Mouse.Position, out place);
            return Touches.TryGetFinger(fingerId, out var touch) && Rect.TryFindPoint(touch.Position, out place);
        }
    }

    private void Pull(Vector2 finger)
    {
        var pull = new StickInput(centerPoint, finger, Reach);
        if (!isInitStickPosition)
        {
            // Whoever ran by the keys until now stands still.
            Tell(default);
            if (Vector2.DistanceSquared(finger, centerPoint) < resetStickPosRedius) return;
            isInitStickPosition = true;
            Put(joyStickHandler, Hold(pos, stickRadius));
            Put(background, centerPoint);
            return;
        }

        Put(joyStickHandler, Hold(pull.Knob, stickRadius));
        Tell(pull.GetValue(returnNormalized));
        if (!stickLight) return;
        var way = finger - centerPoint;
        stickLight!.GameObject.SetActive(way != default);
        stickLight.Position = Rect.TransformPoint(new Vector3(centerPoint, 0));
        stickLight.LocalEulerAngles = new Vector3(0, 0, MathF.Atan2(-way.X, way.Y) * Mathx.RadiansToDegrees);
    }

    private void LetGo()
    {
        isTouch = isInitStickPosition = false;
        if (joyStickHandler) joyStickHandler!.Transform.LocalPosition = default;
        if (background) background!.Transform.LocalPosition = default;
        if (stickLight) stickLight!.GameObject.SetActive(false);
        Dress(bkgReleaseColor, untouchedSprite, defaultShowJoyStick);
    }

    private void Tell(Vector2 direction) => actionNavigateChange?.Invoke(direction.X, direction.Y);

    // ---- Its parts -------------------------------------------------------------------------------------------

    private void Dress(Color color, Sprite? knob, bool isShown)
    {
        if (knob && joyStickHandler) joyStickHandler!.Sprite = knob;
        foreach (var part in (ReadOnlySpan<Image?>)[joyStickHandler, background])
        {
            if (!part) continue;
            part!.Color = color;
            part.GameObject.SetActive(isShown);
        }
    }

    private void Put(Image? part, Vector2 place)
    {
        if (part) part!.Transform.Position = Rect.TransformPoint(new Vector3(place, 0));
    }

    /// <summary>Keeps a circle within the area that the stick may move in.</summary>
    private Vector2 Hold(Vector2 place, float radius)
    {
        if (!moveArea) return place;
        var size = moveArea!.Rect.Size;
        var middle = Rect.InverseTransformPoint(moveArea.Position);
        return new Vector2(
            Keep(place.X, middle.X - (size.X / 2) + radius, middle.X + (size.X / 2) - radius),
            Keep(place.Y, middle.Y - size.Y + radius, middle.Y + (size.Y / 2) - radius));

        static float Keep(float value, float least, float most) => MathF.Max(least, MathF.Min(most, value));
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
