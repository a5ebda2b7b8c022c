/*
 * Writes the local placement of its object whenever the base timeline calls SetValue, from fixed
 * initial values, offsets drawn once per start, and curves over the progress of all runs. Rotation
 * depends on a CustomPlayEffects on the same object: without one it goes to the transform, while a
 * billboard gets only a roll angle, which that component applies when it turns to the camera.
 * Disabling applies time 0 with the same offsets, so the object returns to where this start began.
 */
namespace Framework;

/// <summary>Animates the position, rotation and scale of its object, with an optional random offset for each start.</summary>
public class CustomPlayTransform : CustomPlayValues
{
    // The random offsets are chosen at each start; x and y are the limits of their ranges.

    public bool isOpenPosition;
    public Vector3 initPosition;
    public AnimationCurve valuesPositionX = new();
    public AnimationCurve valuesPositionY = new();
    public AnimationCurve valuesPositionZ = new();
    public Vector2 randomPositionX;
    public Vector2 randomPositionY;
    public Vector2 randomPositionZ;

    /// <summary>
    /// Whether the rotation is animated, in degrees. A <see cref="RendererMode.Billboard"/> only rolls, a
    /// <see cref="RendererMode.StretchedBillboard"/> isn't rotated.
    /// </summary>
    public bool isOpenRotation;
    public Vector3 initRotation;
    public AnimationCurve valuesRotationX = new();
    public AnimationCurve valuesRotationY = new();
    public AnimationCurve valuesRotationZ = new();
    public Vector2 randomRotationX;
    public Vector2 randomRotationY;
    public Vector2 randomRotationZ;

    public bool isOpenScale;
    public Vector3 initScale = Vector3.One;
    public AnimationCurve valuesScaleX = AnimationCurve.Constant(1);
    public AnimationCurve valuesScaleY = AnimationCurve.Constant(1);
    public AnimationCurve valuesScaleZ = AnimationCurve.Constant(1);
    public Vector2 randomScaleX;
    public Vector2 randomScaleY;
    public Vector2 randomScaleZ;

    private CustomPlayEffects? beside;
    private Vector3 randomPosition;
    private Vector3 randomRotation;
    private Vector3 randomScale;

    public override void AgainPlay()
    {
        // Drawn before the base call, because that applies the values for time 0 at once and would
        // otherwise use the offsets of the previous start.
        randomPosition = Draw(randomPositionX, randomPositionY, randomPositionZ);
        randomRotation = Draw(randomRotationX, randomRotationY, randomRotationZ);
        randomScale = Draw(randomScaleX, randomScaleY, randomScaleZ);
        base.AgainPlay();
    }

    protected override void OnAdded() => beside = GetComponent<CustomPlayEffects>();

    protected override void SetValue(float t, bool isOnDisable)
    {
        if (isOpenPosition) Transform.LocalPosition = randomPosition + initPosition + At(valuesPositionX, valuesPositionY, valuesPositionZ, t);
        if (isOpenRotation) Turn(t, isOnDisable);
        // The random part is added before the curve multiplies: 0.5 drawn, 1 initial and a curve
        // value of 2 give 3. Each axis has its own draw, so equal ranges can still distort the
        // shape.
        if (isOpenScale) Transform.LocalScale = (randomScale + initScale) * At(valuesScaleX, valuesScaleY, valuesScaleZ, t);
    }

    private void Turn(float t, bool isOnDisable)
    {
        var rotation = Mathx.Euler(randomRotation + initRotation);
        switch (beside ? beside.rendererMode : RendererMode.Mesh)
        {
            case RendererMode.Mesh:
                Transform.LocalRotation = rotation * Mathx.Euler(At(valuesRotationX, valuesRotationY, valuesRotationZ, t));
                break;
            case RendererMode.Billboard:
                // With rotation about z only, 10 degrees drawn, 20 initial and 45 from the curve
                // give a roll of 75.
                beside!.billboardRotation = Mathx.ToEuler(rotation * Mathx.AngleAxis(valuesRotationZ.Evaluate(t), Vector3.UnitZ)).Z;
                // The roll takes effect only when the other component runs, so a stop makes it
                // process its current phase immediately.
                if (isOnDisable) beside.NowDisable();
                break;
        }
    }

    private static Vector3 At(AnimationCurve x, AnimationCurve y, AnimationCurve z, float t) => new(x.Evaluate(t), y.Evaluate(t), z.Evaluate(t));

    private static Vector3 Draw(Vector2 x, Vector2 y, Vector2 z) => new(SharedRandom.Range(x.X, x.Y), SharedRandom.Range(y.X, y.Y), SharedRandom.Range(z.X, z.Y));
}
