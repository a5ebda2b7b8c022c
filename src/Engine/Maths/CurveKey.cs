namespace Engine.Maths;

/// <summary>A key of an animation curve, with the slopes of the curve before and after it.</summary>
[Exposed, Record]
public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
