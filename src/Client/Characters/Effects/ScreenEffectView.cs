using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>
/// Plays full-screen effects on two layers. The current effect of the basic layer is never replaced; on the layer above, a new effect replaces one
/// of the same or a lower priority.
/// </summary>
public class ScreenEffectView : View
{
    /// <summary>The value of an effect's priority that selects the basic layer.</summary>
    private const int Basic = -1;

    private EffectView? effectView;
    private ScreenEffectData? basicLayer;
    private ScreenEffectData? additiveLayer;

    public virtual void Initialize() => effectView = GameObject.GetOrAddComponent<EffectView>();

    /// <summary>
    /// Fades an effect in. Returns false if the layer's current effect can't be replaced, if the new one can't be loaded, or if its table has
    /// "isAsync" or a "delay".
    /// </summary>
    public bool PlayEffect(string key, LuaTable effect)
    {
        int priority = effect.Get("priority", 0);
        ref var layer = ref priority == Basic ? ref basicLayer : ref additiveLayer;
        if (!effectView || (IsPlaying(layer) && (priority == Basic || layer!.priority > priority))) return false;
        using var change = effectView.DeferCallbacks();
        if (layer is not null) KillEffect(layer.key);
        layer = PlayScreenEffectInternal(key, priority, effect);
        return layer is not null;
    }

    /// <summary>Fades out the full-screen effect with this key.</summary>
    public void StopEffect(string key)
    {
        using var change = effectView.OrNull()?.DeferCallbacks();
        foreach (var data in (ReadOnlySpan<ScreenEffectData?>)[basicLayer, additiveLayer])
        {
            if (data?.key != key) continue;
            data.fadeOutStart = MathF.Min(data.fadeOutStart, data.age);
            if (data.IsOver) KillEffect(key);
        }
    }

    /// <summary>Stops the effect with this key without the fade-out that its table defines.</summary>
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
        if (!IsPlaying(data)) layer = null;
        else if (data.IsOver) Kill(ref layer, data.key);
        else data.ApplyAlpha();
    }

    /// <summary>Whether a screen effect still plays. The <see cref="EffectView"/> may have ended it.</summary>
    private bool IsPlaying(ScreenEffectData? data) => data is not null && data.shown && effectView.OrNull()?.IsShowing(data.key, data.shown) == true;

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
            // If it is loaded later, it would belong to no layer.
            effectView.OrNull()?.StopEffect(key);
            return null;
        }

        float fadeInTime = effect.Get("fadeinTime", 0f), lastTime = effect.Get("lastTime", 0f);
        var data = new ScreenEffectData(key, shown, priority, fadeInTime, effect.Get("fadeoutTime", 0f));
        if (lastTime > 0) data.fadeOutStart = lastTime + fadeInTime;
        data.ApplyAlpha();
        return data;
    }

    private sealed record ScreenEffectData(string key, Transform shown, int priority, float fadeInTime, float fadeOutTime)
    {
        private readonly EffectFade fadeCtrl = shown.GameObject.GetOrAddComponent<EffectFade>();
        private float alpha = -1;

        /// <summary>Seconds since the start. The fade-out begins at <see cref="fadeOutStart"/> seconds.</summary>
        public float age;
        public float fadeOutStart = float.PositiveInfinity;

        public bool IsOver => age >= fadeOutStart + fadeOutTime;

        /// <summary>Sets the alpha of the effect's materials to that for its current age.</summary>
        public void ApplyAlpha()
        {
            float now = fadeInTime > 0 ? MathF.Min(MathF.Min(age, fadeOutStart) / fadeInTime, 1) : 1;
            if (age > fadeOutStart) now *= 1 - ((age - fadeOutStart) / fadeOutTime);
            if (alpha == now) return;
            alpha = now;
            fadeCtrl.Play(now, now, 0);
        }
    }
}
