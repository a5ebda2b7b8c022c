namespace Engine.Loop;

/// <summary>Something that plays by itself, like particles and animations, and can do so at another speed.</summary>
public interface IPlayback
{
    /// <summary>1 is as it was made, 0 stands still.</summary>
    float Speed { get; set; }
}
