namespace Engine.Graphics;

/// <summary>The skinning weights of a vertex: up to four bones, whose weights add up to 1.</summary>
public readonly record struct BoneWeight(Vector4 Weights, ushort Bone0, ushort Bone1 = 0, ushort Bone2 = 0, ushort Bone3 = 0);
