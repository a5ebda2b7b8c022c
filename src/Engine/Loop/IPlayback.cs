namespace Engine.Loop;

/// <summary>A particle system, animation or the like, whose playback speed can be changed.</summary>
public interface IPlayback
{
    /// <summary>The playback speed as a factor: 1 is normal, 0 pauses.</summary>
    float Speed { get; set; }
}
