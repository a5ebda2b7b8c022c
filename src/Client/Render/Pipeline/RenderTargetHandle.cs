using Engine.Graphics;
using KX.Utility;

namespace CustomPipeline;

/// <summary>A target that passes draw into: a borrowed one by its name, a texture of their own, or the camera's output.</summary>
public struct RenderTargetHandle
{
    /// <summary>Where the camera shows its picture.</summary>
    public static readonly RenderTargetHandle CameraTarget = new(-1) { isActive = true };

    /// <summary>The number of the target's name.</summary>
    public int id;

    /// <summary>A texture that is kept, rather than borrowed for the frame.</summary>
    internal RenderTexture? rt;

    /// <summary>Whether there is something to draw into.</summary>
    public bool isActive;

    public RenderTargetHandle(string name)
    {
        if (name.Length == 0) GameLog.LogError("RenderTargetHandle must have a name!");
        id = ((PropertyId)name).Value;
    }

    public RenderTargetHandle(int id) => this.id = id;

    public RenderTargetHandle(RenderTexture texture)
    {
        if (texture.Name.Length == 0) GameLog.LogError("the texture must have a name while create RenderTargetHandle by it!");
        id = ((PropertyId)texture.Name).Value;
        rt = texture;
        isActive = true;
    }

    internal readonly PropertyId Property => new(id);

    public readonly RenderTarget Identifier => id == -1 ? RenderTarget.Camera : rt ? rt : Property;

    /// <summary>Borrows the target, once.</summary>
    public void GetTemporaryRT(CommandBuffer cmd, RenderTextureDescription description, TextureFilter filter)
    {
        if (rt) return;
        if (!isActive) cmd.GetTemporary(Property, description, filter);
        isActive = true;
    }

    public void ReleaseTemporaryRT(CommandBuffer cmd)
    {
        if (rt) return;
        if (isActive) cmd.ReleaseTemporary(Property);
        isActive = false;
    }

    /// <summary>Gives the texture back that was kept.</summary>
    public void ReleaseRenderTexture()
    {
        if (!rt) return;
        if (isActive) RenderTexture.ReleaseTemporary(rt);
        rt = null;
        isActive = false;
    }
}
