using Engine.Graphics;
using KX.Utility;

namespace CustomPipeline;

/// <summary>A render target of a pass: a temporary texture, identified by its name, a permanent texture, or the camera's output.</summary>
public struct RenderTargetHandle
{
    /// <summary>The output of the camera.</summary>
    public static readonly RenderTargetHandle CameraTarget = new(-1) { isActive = true };

    /// <summary>The property id of the target's name; -1 for the camera's output.</summary>
    public int id;

    /// <summary>The texture of a permanent render target; null for a temporary one.</summary>
    internal RenderTexture? rt;

    /// <summary>Whether the texture is allocated.</summary>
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

    /// <summary>Allocates the temporary texture, unless it is allocated already or the target is permanent.</summary>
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

    /// <summary>Returns the permanent texture to the texture pool.</summary>
    public void ReleaseRenderTexture()
    {
        if (!rt) return;
        if (isActive) RenderTexture.ReleaseTemporary(rt);
        rt = null;
        isActive = false;
    }
}
