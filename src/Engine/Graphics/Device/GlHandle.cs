/*
 * Ties the lifetime of an OpenGL object to a managed handle, which deletes it once and then
 * removes its name from the cached state.
 */
namespace Engine.Graphics;

internal enum GlKind
{
    Buffer,
    Texture,
    Framebuffer,
    Program,
}

/// <summary>Owns an OpenGL object. It is deleted by <see cref="Free"/>, or after the garbage collection of this handle.</summary>
internal sealed class GlHandle(GlKind kind, uint name)
{
    /// <summary>
    /// The finalizer thread has no OpenGL context, so the handle is only queued, and
    /// GraphicsDevice.FreeAbandoned calls Free later.
    /// </summary>
    ~GlHandle() => GraphicsDevice.Abandon(this);

    public uint Name { get; private set; } = name;

    public void Free()
    {
        GC.SuppressFinalize(this);
        // A name of 0 marks a freed handle, which makes repeated calls harmless.
        if (Name == 0) return;
        var gl = GraphicsDevice.Gl;
        switch (kind)
        {
            case GlKind.Buffer:
                gl.DeleteBuffer(Name);
                break;
            case GlKind.Texture:
                gl.DeleteTexture(Name);
                break;
            case GlKind.Framebuffer:
                gl.DeleteFramebuffer(Name);
                break;
            case GlKind.Program:
                gl.DeleteProgram(Name);
                break;
        }

        RenderState.Forget(kind, Name);
        Name = 0;
    }
}
