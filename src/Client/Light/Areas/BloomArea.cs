using KX.Game;

namespace KX;

/// <summary>An area with bloom settings of its own for the world's camera.</summary>
public sealed class BloomArea : AreaComponent
{
    private static readonly VolumeStack<BloomArea> triggerList = new(static volume => BloomOverride.Begin(volume.values));

    [Spread] public GlowValues values = new();

    /// <summary>Copies the current bloom settings of the world's camera to the area.</summary>
    public void CopyValue()
    {
        if (BloomOverride.Find() is { } bloom) values = bloom.values;
    }

    protected override void OnEnterArea() => triggerList.Add(this);

    protected override void OnLeaveArea() => triggerList.Remove(this);

    /// <summary>Overrides the bloom settings of the world's camera until it is disposed.</summary>
    private sealed class BloomOverride(BloomOptimized bloom) : IDisposable
    {
        private readonly (GlowValues Values, bool IsOn) before = (bloom.values, bloom.Enabled);

        /// <summary>Applies bloom settings to the world's camera. Returns null when the camera has no bloom.</summary>
        public static BloomOverride? Begin(in GlowValues values)
        {
            if (Find() is not { } bloom) return null;
            var bloomOverride = new BloomOverride(bloom);
            bloom.values = values;
            bloom.Enabled = true;
            return bloomOverride;
        }

        public static BloomOptimized? Find() => WorldCamera.Current.OrNull()?.GetComponent<BloomOptimized>();

        public void Dispose()
        {
            if (!bloom) return;
            (bloom.values, bloom.Enabled) = before;
        }
    }
}
