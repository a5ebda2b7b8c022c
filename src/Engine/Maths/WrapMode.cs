namespace Engine.Maths;

/// <summary>What comes before the first and after the last moment of a curve or clip. The numbers are stored.</summary>
[Exposed]
public enum WrapMode
{
    Default = 0,
    Once = 1,
    Loop = 2,
    PingPong = 4,
    ClampForever = 8,
}
