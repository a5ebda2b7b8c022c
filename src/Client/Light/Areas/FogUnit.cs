using KX.Game;

namespace KX;

/// <summary>A place with a fog of its own.</summary>
public sealed class FogUnit : AreaComponent
{
    private static readonly VolumeStack<FogUnit> allTriggered = new(static volume => WorldLook.Override(new LookChange { Fog = volume.setting }, volume.fadeTime));

    /// <summary>In seconds.</summary>
    public float fadeTime = 2;
    public FogSetting setting = new() { power = 1 };

    /// <summary>Takes the fog that is drawn now.</summary>
    public void CopyValue() => setting.FromRender();

    protected override void OnEnterArea() => allTriggered.Add(this);

    protected override void OnLeaveArea() => allTriggered.Remove(this);
}
