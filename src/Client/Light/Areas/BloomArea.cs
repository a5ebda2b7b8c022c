using KX.Game;

namespace KX;

/// <summary>A place where things glow otherwise in the picture of the world's camera.</summary>
public sealed class BloomArea : AreaComponent
{
    private static readonly VolumeStack<BloomArea> triggerList = new(static volume => Glow.Begin(volume.values));

    [Spread] public GlowValues values = new();

    /// <summary>Takes what the camera has now.</summary>
    public void CopyValue()
    {
        if (Glow.Find() is { } bloom) values = bloom.values;
    }

    protected override void OnEnterArea() => triggerList.Add(this);

    protected override void OnLeaveArea() => triggerList.Remove(this);

    /// <summary>Another glow, until it is let go of.</summary>
    private sealed class Glow(BloomOptimized bloom) : IDisposable
    {
        private readonly (GlowValues Values, bool IsOn) before = (bloom.values, bloom.Enabled);

        /// <summary>Null without a camera that can glow.</summary>
        public static Glow? Begin(in GlowValues values)
        {
            if (Find() is not { } bloom) return null;
            var glow = new Glow(bloom);
            bloom.values = values;
            bloom.Enabled = true;
            return glow;
        }

        public static BloomOptimized? Find() => WorldCamera.Current.OrNull()?.GetComponent<BloomOptimized>();

        public void Dispose()
        {
            if (!bloom) return;
            (bloom.values, bloom.Enabled) = before;
        }
    }
}
