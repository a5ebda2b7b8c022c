using Engine.Physics;
using KX.Game;

namespace KX.DevTools;

/// <summary>A test effect: a thrown object that falls, bounces off the ground and finally explodes. Starts again whenever it is enabled.</summary>
public sealed class WendiniCtrl_Test : Behaviour
{
    /// <summary>The fraction of the vertical speed that is left after a bounce.</summary>
    private const float Bounce = 0.6f;

    /// <summary>Seconds until the explosion.</summary>
    public float durationTime = 2;

    /// <summary>The initial forward speed in m/s.</summary>
    public float hStartSpeed = 4;

    /// <summary>The forward acceleration in m/s²; negative to slow down.</summary>
    public float a = -1;

    /// <summary>The gravitational acceleration in m/s².</summary>
    public float g = 9.8f;

    public GameObject? effect;
    public GameObject? bomb;

    private double end;
    private float ahead, up;

    protected override void OnEnable()
    {
        (end, ahead, up) = (Time.GameTime + durationTime, hStartSpeed, 0);
        if (effect) effect.Transform.LocalPosition = default;
        Show(hasBurst: false);
    }

    protected override void OnFrame()
    {
        if (!effect || !effect.ActiveSelf) return;
        if (Time.GameTime >= end)
        {
            if (bomb) bomb.Transform.Position = effect.Transform.Position;
            Show(hasBurst: true);
            return;
        }

        float seconds = Time.DeltaTime;
        (ahead, up) = (MathF.Max(0, ahead + (a * seconds)), up - (g * seconds));
        if (up < 0 && PhysicsWorld.Raycast(effect.Transform.Position, -Vector3.UnitY, -up * seconds, LayerMask.All, out _)) up *= -Bounce;
        effect.Transform.Position += ((Transform.Forward * ahead) + (Vector3.UnitY * up)) * seconds;
    }

    private void Show(bool hasBurst)
    {
        effect.OrNull()?.SetActive(!hasBurst);
        bomb.OrNull()?.SetActive(hasBurst);
    }
}

/// <summary>A test effect: shows copies of a weapon each time it is enabled, without an entity that holds the weapon.</summary>
public sealed class PilihuixuanzhanCtrl_Test : PilihuixuanzhanCtrl
{
    public GameObject? weapon;

    protected override void OnEnable()
    {
        EnableResetInfo();
        if (weapon) Open(1, GameObject.Instantiate(weapon));
    }
}
