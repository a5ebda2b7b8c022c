/*
 * Creates a framebuffer when a combination of textures is first requested, and returns the same
 * one from then on. The combination of texture names is the key, with 0 for an unused place, and
 * the dictionary owns the handles. When a texture is deleted, RenderState.Forget calls Forget
 * here, which frees the framebuffers that contain it.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A cache of framebuffers, one for each combination of render targets.</summary>
internal static class Framebuffers
{
    private readonly record struct Key(uint Color0, uint Color1, uint Color2, uint Color3, uint Depth)
    {
        /// <summary>
        /// Must not be asked for 0, which also marks unused places. GlHandle.Free returns early for
        /// that name.
        /// </summary>
        public bool Holds(uint texture) => texture == Color0 || texture == Color1 || texture == Color2 || texture == Color3 || texture == Depth;
    }

    private static readonly Dictionary<Key, GlHandle> all = [];
    /// <summary>
    /// Scratch list of Forget, empty between calls.
    /// </summary>
    private static readonly List<Key> leaving = [];

    /// <summary>Returns the framebuffer for a single colour or depth target.</summary>
    public static uint Get(uint texture, bool isDepth) => isDepth ? Get([], texture) : Get([texture], 0);

    /// <summary>
    /// Takes at most four colours, since the key holds no more. Their order counts: textures 5 and
    /// 7 make another framebuffer than 7 and 5.
    /// </summary>
    public static uint Get(ReadOnlySpan<uint> colors, uint depth)
    {
        var key = new Key(At(colors, 0), At(colors, 1), At(colors, 2), At(colors, 3), depth);
        return all.TryGetValue(key, out var found) ? found.Name : (all[key] = Create(colors, depth)).Name;
    }

    /// <summary>Deletes all framebuffers that contain a deleted texture.</summary>
    public static void Forget(uint texture)
    {
        // The keys are collected first, so that the dictionary doesn't change while it is
        // enumerated.
        foreach (var key in all.Keys)
            if (key.Holds(texture)) leaving.Add(key);
        foreach (var key in leaving)
            if (all.Remove(key, out var framebuffer)) framebuffer.Free();
        leaving.Clear();
    }

    private static uint At(ReadOnlySpan<uint> colors, int index) => index < colors.Length ? colors[index] : 0;

    private static unsafe GlHandle Create(ReadOnlySpan<uint> colors, uint depth)
    {
        var gl = GraphicsDevice.Gl;
        uint name = gl.CreateFramebuffer();
        var buffers = stackalloc GLEnum[Math.Max(1, colors.Length)];
        // Without colours, the single entry None remains, so that a framebuffer with only depth
        // neither draws nor reads colour.
        buffers[0] = GLEnum.None;
        for (int i = 0; i < colors.Length; i++)
        {
            gl.NamedFramebufferTexture(name, FramebufferAttachment.ColorAttachment0 + i, colors[i], 0);
            buffers[i] = GLEnum.ColorAttachment0 + i;
        }

        gl.NamedFramebufferDrawBuffers(name, (uint)Math.Max(1, colors.Length), buffers);
        gl.NamedFramebufferReadBuffer(name, (ColorBuffer)buffers[0]);
        if (depth != 0)
        {
            // A texture with stencil bits must be attached for both uses, or stencil tests would
            // find no buffer.
            gl.GetTextureLevelParameter(depth, 0, GLEnum.TextureStencilSize, out int stencilBits);
            gl.NamedFramebufferTexture(name, stencilBits > 0 ? FramebufferAttachment.DepthStencilAttachment : FramebufferAttachment.DepthAttachment, depth, 0);
        }

        var status = gl.CheckNamedFramebufferStatus(name, FramebufferTarget.Framebuffer);
        // An incomplete framebuffer is still cached, so the error isn't repeated each time it is
        // bound.
        if (status != GLEnum.FramebufferComplete) Log.Error($"These render targets can't be combined in a framebuffer: {status}.");
        return new GlHandle(GlKind.Framebuffer, name);
    }
}
