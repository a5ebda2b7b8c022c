using Engine.Graphics;
using KX.Game;

namespace KX;

/// <summary>An area with colour grading of its own. It has no visible effect, since the <see cref="CameraEffectView"/> ignores it.</summary>
public sealed class ColorGradingArea : AreaComponent
{
    private static readonly VolumeStack<ColorGradingArea> triggerList = new(static volume => Colors.Begin(volume));

    /// <summary>Seconds in which the colour grading changes when the hero enters the area.</summary>
    public float fadeTime = 2;

    /// <summary>The lookup table (LUT) for colours.</summary>
    public Texture? lutTexure;

    protected override void OnEnterArea() => triggerList.Add(this);

    protected override void OnLeaveArea() => triggerList.Remove(this);

    private sealed class Colors(CameraEffectView view) : IDisposable
    {
        public static Colors? Begin(ColorGradingArea volume)
        {
            if (WorldCamera.Current.OrNull()?.GetComponentInParent<CameraEffectView>() is not { } view) return null;
            view.ColorBlendTo(volume.lutTexure, volume.fadeTime);
            return new Colors(view);
        }

        public void Dispose() => view.OrNull()?.ResetColorGrading();
    }
}
