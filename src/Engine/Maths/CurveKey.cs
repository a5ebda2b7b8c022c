namespace Engine.Maths;

/// <summary>A point of an animation curve, with the slopes at which the curve arrives and leaves.</summary>
[Exposed, Record]
public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
