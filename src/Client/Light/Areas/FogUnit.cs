using KX.Game;

namespace KX;

/// <summary>An area with fog settings of its own.</summary>
public sealed class FogUnit : AreaComponent
{
    private static readonly VolumeStack<FogUnit> allTriggered = new(static volume => WorldLook.Override(new LookChange { Fog = volume.setting }, volume.fadeTime));

    /// <summary>Duration of the transition on entering and on leaving, in seconds.</summary>
    public float fadeTime = 2;
    public FogSetting setting = new() { power = 1 };

    /// <summary>Copies the current fog settings of the scene to the area.</summary>
    public void CopyValue() => setting.FromRender();

    protected override void OnEnterArea() => allTriggered.Add(this);

    protected override void OnLeaveArea() => allTriggered.Remove(this);
}
