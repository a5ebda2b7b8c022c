namespace Engine.Maths;

/// <summary>How a curve or clip continues before its start and after its end. The values are stored.</summary>
[Exposed]
public enum WrapMode
{
    Default = 0,
    Once = 1,
    Loop = 2,
    PingPong = 4,
    ClampForever = 8,
}
