using System.Collections;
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
        if (layer is not null && (priority == Basic || layer.priority > priority)) return false;
        if (layer is not null) KillEffect(layer.key);
        layer = PlayScreenEffectInternal(key, priority, effect);
        return layer is not null;
    }

    /// <summary>Fades an effect out.</summary>
    public void StopEffect(string key)
    {
        foreach (var data in (ReadOnlySpan<ScreenEffectData?>)[basicLayer, additiveLayer])
            if (data?.key == key) data.fadeCtrl.Play(1, 0, data.fadeOutTime, () => KillEffect(key));
    }

    /// <summary>Ends an effect at once.</summary>
    public void KillEffect(string key)
    {
        Kill(ref basicLayer, key);
        Kill(ref additiveLayer, key);
    }

    private void Kill(ref ScreenEffectData? layer, string key)
    {
        if (layer is not { } data || data.key != key) return;
        layer = null;
        data.wait?.Stop();
        if (data.fadeCtrl) data.fadeCtrl.ResetFade();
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

        var data = new ScreenEffectData(key, shown.GameObject.GetOrAddComponent<EffectFade>(), priority, effect.Get("fadeoutTime", 0f));
        float fadeInTime = effect.Get("fadeinTime", 0f), lastTime = effect.Get("lastTime", 0f);
        data.fadeCtrl.Play(0, 1, fadeInTime);
        if (lastTime > 0 && IsActiveAndEnabled) data.wait = StartRoutine(_WaitRoutine(data, lastTime + fadeInTime));
        return data;
    }

    private IEnumerator _WaitRoutine(ScreenEffectData data, float seconds)
    {
        yield return new WaitSeconds(seconds);
        data.wait = null;
        StopEffect(data.key);
    }

    private sealed record ScreenEffectData(string key, EffectFade fadeCtrl, int priority, float fadeOutTime)
    {
        /// <summary>Ends it in time.</summary>
        public Routine? wait { get; set; }
    }
}
