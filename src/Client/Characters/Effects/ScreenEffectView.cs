using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Plays the effects that lie over the whole picture: one at the bottom, and one over it that more important ones take the place of.</summary>
public class ScreenEffectView : View
{
    /// <summary>The priority that asks for the bottom layer.</summary>
    private const int Basic = -1;

    private EffectView? effectView;
    private ScreenEffectData? basicLayer;
    private ScreenEffectData? additiveLayer;

    public virtual void Initialize() => effectView = GameObject.GetOrAddComponent<EffectView>();

    /// <summary>Fades an effect in. False when a more important one plays, or when there is nothing to see.</summary>
    public bool PlayEffect(string key, LuaTable effect)
    {
        int priority = effect.Get("priority", 0);
        ref var layer = ref priority == Basic ? ref basicLayer : ref additiveLayer;
        if (!effectView || (IsThere(layer) && (priority == Basic || layer!.priority > priority))) return false;
        using var change = effectView.DeferCallbacks();
        if (layer is not null) KillEffect(layer.key);
        layer = PlayScreenEffectInternal(key, priority, effect);
        return layer is not null;
    }

    /// <summary>Fades an effect out.</summary>
    public void StopEffect(string key)
    {
        using var change = effectView.OrNull()?.DeferCallbacks();
        foreach (var data in (ReadOnlySpan<ScreenEffectData?>)[basicLayer, additiveLayer])
        {
            if (data?.key != key) continue;
            data.end = MathF.Min(data.end, data.age);
            if (data.IsOver) KillEffect(key);
        }
    }

    /// <summary>Ends an effect at once.</summary>
    public void KillEffect(string key)
    {
        using var change = effectView.OrNull()?.DeferCallbacks();
        Kill(ref basicLayer, key);
        Kill(ref additiveLayer, key);
    }

    protected override void OnFrame()
    {
        Advance(ref basicLayer);
        Advance(ref additiveLayer);
    }

    private void Advance(ref ScreenEffectData? layer)
    {
        if (layer is not { } data) return;
        data.age += Time.DeltaTime;
        if (!IsThere(data)) layer = null;
        else if (data.IsOver) Kill(ref layer, data.key);
        else data.Fade();
    }

    /// <summary>What has ended by itself holds no layer.</summary>
    private bool IsThere(ScreenEffectData? data) => data is not null && data.shown && effectView.OrNull()?.IsShowing(data.key, data.shown) == true;

    private void Kill(ref ScreenEffectData? layer, string key)
    {
        if (layer?.key != key) return;
        layer = null;
        effectView.OrNull()?.StopEffect(key);
    }

    private ScreenEffectData? PlayScreenEffectInternal(string key, int priority, LuaTable effect)
    {
        if (effectView.OrNull()?.PlayEffect(key, effect, null).OrNull() is not { } shown)
        {
            GameLog.LogError(nameof(ScreenEffectView), $"Invalid screen effect! {key}");
            // One that comes later would belong to nobody.
            effectView.OrNull()?.StopEffect(key);
            return null;
        }

        float fadeInTime = effect.Get("fadeinTime", 0f), lastTime = effect.Get("lastTime", 0f);
        var data = new ScreenEffectData(key, shown, priority, fadeInTime, effect.Get("fadeoutTime", 0f));
        if (lastTime > 0) data.end = lastTime + fadeInTime;
        data.Fade();
        return data;
    }

    private sealed record ScreenEffectData(string key, Transform shown, int priority, float fadeInTime, float fadeOutTime)
    {
        private readonly EffectFade fadeCtrl = shown.GameObject.GetOrAddComponent<EffectFade>();
        private float share = -1;

        /// <summary>Seconds since it began, and those after which it fades out.</summary>
        public float age;
        public float end = float.PositiveInfinity;

        public bool IsOver => age >= end + fadeOutTime;

        /// <summary>Shows as much of it as is to be seen now.</summary>
        public void Fade()
        {
            float now = fadeInTime > 0 ? MathF.Min(MathF.Min(age, end) / fadeInTime, 1) : 1;
            if (age > end) now *= 1 - ((age - end) / fadeOutTime);
            if (share == now) return;
            share = now;
            fadeCtrl.Play(now, now, 0);
        }
    }
}
