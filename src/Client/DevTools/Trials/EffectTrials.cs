using Engine.Physics;
using KX.Game;

namespace KX.DevTools;

/// <summary>Throws something that falls, bounces and at last bursts, again whenever it is switched on.</summary>
public sealed class WendiniCtrl_Test : Behaviour
{
    /// <summary>How much of its speed is left after it has touched the ground.</summary>
    private const float Bounce = 0.6f;

    /// <summary>Seconds until it bursts.</summary>
    public float durationTime = 2;

    /// <summary>How fast it sets out ahead, and how much faster it gets each second.</summary>
    public float hStartSpeed = 4;
    public float a = -1;

    /// <summary>How much faster it falls each second.</summary>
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

/// <summary>Whirls a weapon that the scene gives it, with nobody who wields it.</summary>
public sealed class PilihuixuanzhanCtrl_Test : PilihuixuanzhanCtrl
{
    public GameObject? weapon;

    protected override void OnEnable()
    {
        if (weapon) Open(1, GameObject.Instantiate(weapon));
    }
}
