namespace Engine.Graphics;

/// <summary>Work for the device that draws nothing by itself: kernels that read and write textures and buffers.</summary>
public sealed class ComputeProgram : EngineObject
{
    internal MaterialBlock Values { get; } = new();

    public void SetFloat(PropertyId id, float value) => Values.SetFloat(id, value);

    public void SetInt(PropertyId id, int value) => Values.SetInt(id, value);

    public void SetVector(PropertyId id, Vector4 value) => Values.SetVector(id, value);

    public void SetMatrix(PropertyId id, in Matrix4x4 value) => Values.SetMatrix(id, value);

    public void SetTexture(PropertyId id, Texture? value) => Values.SetTexture(id, value);

    public void SetBuffer(PropertyId id, GraphicsBuffer? value) => Values.SetBuffer(id, value);
}
