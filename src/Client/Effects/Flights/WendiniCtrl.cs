namespace KX.Game;

/// <summary>A projectile that bounces over the ground, lower each time, until it lies still or its horizontal speed is 0.</summary>
[Exposed]
public class WendiniCtrl : EffectSelfMoveBase
{
    /// <summary>The index of the ground layer, for scripts. Not used here: a callback returns the height of the ground.</summary>
    [Exposed] public float ground = 10;

    /// <summary>The fraction of the projectile's vertical speed that remains after a bounce.</summary>
    [Exposed] public float elastic = 0.5f;
    [Exposed] public float startHeight = 1;

    /// <summary>Gravity, in units/s².</summary>
    [Exposed] public float g = 9.8f;

    /// <summary>The horizontal acceleration in units/s²; negative to slow down.</summary>
    [Exposed] public float a = -3;
    [Exposed] public float hStartSpeed = 10;

    /// <summary>The height above the ground at which a falling projectile bounces.</summary>
    [Exposed] public float switchDownToUpDiss = 0.2f;

    /// <summary>A rising projectile that is no higher than this above the ground falls again, even before its peak.</summary>
    [Exposed] public float switchUpToDownDiss = 0.0001f;

    /// <summary>The maximum launch height above the ground at which the projectile comes to rest at once, without a bounce.</summary>
    [Exposed] public float overDownDiss = 0.1f;

    /// <summary>
    /// A rising projectile that is no higher than this above the ground comes to rest, even right after a bounce. Takes precedence over
    /// <see cref="switchUpToDownDiss"/>.
    /// </summary>
    [Exposed] public float overUpDiss;

    /// <summary>The longest step of the movement, in seconds. In longer ones, the projectile would pass the ground instead of bouncing.</summary>
    private const float MaxStep = 1 / 60f;

    private Vector3 lastPos;

    /// <summary>Seconds since the projectile was launched.</summary>
    private float curHTime;

    /// <summary>Seconds since the projectile last began to fall or to rise.</summary>
    private float curVTime;
    private float curStateStartHeight;
    private float downToUpSpeed;

    /// <summary>Whether the projectile has been above the ground since its launch or its last bounce.</summary>
    private bool wasAboveGround;
    private bool isDown;
    private bool isFirstDownToUp;
    private bool isOver;

    public override void OnAwake() => type = 1;

    public override void OnSelfEnable()
    {
        base.OnSelfEnable();
        (isDown, isFirstDownToUp, isOver) = (true, false, false);
        (curHTime, curVTime, downToUpSpeed, wasAboveGround, curStateStartHeight) = (0, 0, 0, false, startHeight);
        if (effectTra) effectTra.LocalPosition = new Vector3(0, startHeight, 0) + (isOpenSetStartOffset ? startOffset : default);
    }

    public override void OnSelfUpdate()
    {
        base.OnSelfUpdate();
        if (isShowOver || !effectTra) return;
        for (float left = Time.DeltaTime; left > 0 && !isOver; left -= MaxStep) Move(effectTra, MathF.Min(left, MaxStep));
    }

    private void Move(Transform effect, float seconds)
    {
        curHTime += seconds;
        curVTime += seconds;
        if (isDown) Fall(effect);
        else Rise(effect);
        if (hStartSpeed + (a * curHTime) <= 0) isOver = true;
    }

    private float Way => (hStartSpeed * curHTime) + (0.5f * a * curHTime * curHTime);

    private void Fall(Transform effect)
    {
        lastPos = effect.Position;
        effect.LocalPosition = new Vector3(0, curStateStartHeight - (0.5f * g * curVTime * curVTime), Way);
        float above = HeightAbove(effect, out float height);
        if (above <= 0 || above <= overDownDiss)
        {
            if (wasAboveGround)
            {
                effect.Position = effect.Position with { Y = height };
                Leap(effect);
                return;
            }

            isOver = true;
            if (above <= 0) effect.Position = lastPos;
            else effect.LocalPosition = effect.LocalPosition with { Y = overDownDiss };
        }
        else if (above <= switchDownToUpDiss)
        {
            Leap(effect);
        }

        wasAboveGround = true;
    }

    private void Leap(Transform effect)
    {
        downToUpSpeed = g * curVTime * elastic;
        (curStateStartHeight, curVTime, wasAboveGround) = (effect.LocalPosition.Y, 0, false);
        (isDown, isFirstDownToUp) = (false, true);
    }

    private void Rise(Transform effect)
    {
        if (isFirstDownToUp) lastPos = effect.Position;
        float up = (downToUpSpeed * curVTime) - (0.5f * g * curVTime * curVTime);
        effect.LocalPosition = new Vector3(0, curStateStartHeight + up, Way);
        bool isTop = downToUpSpeed - (g * curVTime) <= 0;
        float above = HeightAbove(effect, out _);
        if (above > 0)
        {
            if (above <= overUpDiss) isOver = true;
            else if (isTop || above <= switchUpToDownDiss) (curStateStartHeight, curVTime, isDown) = (effect.LocalPosition.Y, 0, true);
            wasAboveGround = true;
        }
        else
        {
            if (isFirstDownToUp) effect.Position = lastPos;
            isOver = true;
        }

        isFirstDownToUp = false;
    }

    private float HeightAbove(Transform effect, out float height)
    {
        var place = effect.Position;
        height = getMapHeightFunc?.Invoke(place.X, place.Y, place.Z) ?? place.Y;
        return place.Y - height;
    }
}
