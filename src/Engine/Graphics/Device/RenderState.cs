/*
 * Remembers what was last bound or set in the OpenGL context, and calls OpenGL only when a request
 * differs. This works only if the cached state is changed nowhere else, and if Reset runs first
 * for a new context, as GraphicsDevice.Start does. Draw settings arrive together in Apply, which
 * hands them to one method each for blending, depth and stencil. GlHandle.Free reports each
 * deleted object to Forget, so that a reused name isn't mistaken for the old object. The fields
 * are static and unsynchronised, and describe a single context.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A cache of the OpenGL state, which skips redundant state changes.</summary>
internal static class RenderState
{
    private const int TextureUnits = 32;
    private const int BufferSlots = 16;

    private readonly record struct BufferRange(uint Buffer, nint Offset, nuint Size);

    /// <summary>
    /// The index is the texture unit and the value the name of its texture, 0 for none. A unit of
    /// 32 or more throws.
    /// </summary>
    private static readonly uint[] textures = new uint[TextureUnits];
    private static readonly BufferRange[] uniforms = new BufferRange[BufferSlots];
    private static readonly BufferRange[] storages = new BufferRange[BufferSlots];
    /// <summary>
    /// The settings requested last. While blending or the stencil test is off, OpenGL may still
    /// hold older values for that stage.
    /// </summary>
    private static FixedState current;
    private static uint program;
    private static uint drawFramebuffer;
    private static uint readFramebuffer;
    private static (int X, int Y, int Width, int Height) viewport;
    private static (int X, int Y, int Width, int Height) scissor;
    private static bool scissorOn;
    private static bool mirrored;
    private static bool encodes;

    private static GL Gl => GraphicsDevice.Gl;

    /// <summary>Brings a new OpenGL context and this cache to the same initial state.</summary>
    public static void Reset()
    {
        Array.Clear(textures);
        Array.Clear(uniforms);
        Array.Clear(storages);
        program = drawFramebuffer = readFramebuffer = 0;
        // No real rectangle has these values, so the first SetViewport and SetScissor reach
        // OpenGL.
        viewport = scissor = (-1, -1, -1, -1);
        scissorOn = false;
        mirrored = encodes = false;
        // The calls below must set what this constructor sets. Otherwise Apply would take a
        // setting for current that OpenGL doesn't have, and skip it.
        current = new FixedState();

        Gl.Disable(EnableCap.ScissorTest);
        Gl.Disable(EnableCap.Blend);
        Gl.Disable(EnableCap.StencilTest);
        Gl.Disable(EnableCap.Dither);
        Gl.Disable(EnableCap.FramebufferSrgb);
        Gl.Disable(EnableCap.PolygonOffsetFill);
        Gl.Enable(EnableCap.DepthTest);
        Gl.Enable(EnableCap.CullFace);
        Gl.Enable(EnableCap.TextureCubeMapSeamless);
        Gl.DepthFunc(DepthFunction.Lequal);
        Gl.DepthMask(true);
        Gl.ColorMask(true, true, true, true);
        Gl.CullFace(TriangleFace.Back);
        // Clockwise triangles are the front faces as long as mirrored is false.
        Gl.FrontFace(FrontFaceDirection.CW);
        // This target binds the framebuffer for both drawing and reading, hence both fields are 0
        // above.
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Gl.UseProgram(0);
        VertexArray.Start();
    }

    /// <summary>Sets whether linear colours are converted to sRGB when they are written to the target.</summary>
    public static void SetEncoding(bool on)
    {
        if (encodes == on) return;
        encodes = on;
        if (on) Gl.Enable(EnableCap.FramebufferSrgb);
        else Gl.Disable(EnableCap.FramebufferSrgb);
    }

    /// <summary>Removes a deleted object from the cache. OpenGL may reuse its name, which must not count as bound.</summary>
    public static void Forget(GlKind kind, uint name)
    {
        switch (kind)
        {
            case GlKind.Buffer:
                for (int i = 0; i < BufferSlots; i++)
                {
                    // If buffer 7 was bound with offset 0 and size 256, and a new buffer gets the
                    // name 7, the same range would look bound already and BindBuffer would skip
                    // it.
                    if (uniforms[i].Buffer == name) uniforms[i] = default;
                    if (storages[i].Buffer == name) storages[i] = default;
                }

                VertexArray.Forget();
                break;
            case GlKind.Texture:
                for (int i = 0; i < TextureUnits; i++)
                    if (textures[i] == name) textures[i] = 0;
                // Frees the framebuffers that contain the texture. Each of them comes back to this
                // method through GlHandle.Free, as a GlKind.Framebuffer.
                Framebuffers.Forget(name);
                break;
            case GlKind.Framebuffer:
                // OpenGL itself returns to framebuffer 0 when a bound one is deleted, so the cache
                // follows.
                if (drawFramebuffer == name) drawFramebuffer = 0;
                if (readFramebuffer == name) readFramebuffer = 0;
                break;
            case GlKind.Program when program == name:
                // Makes the next UseProgram with a real program reach OpenGL.
                program = 0;
                break;
        }
    }

    // ---- Bindings --------------------------------------------------------------------------------------------

    public static void UseProgram(uint name)
    {
        if (program == name) return;
        program = name;
        Gl.UseProgram(name);
    }

    /// <summary>
    /// One name per unit is enough for all kinds of texture, because BindTextureUnit takes the kind
    /// from the texture itself. The name 0 unbinds.
    /// </summary>
    public static void BindTexture(int unit, uint name)
    {
        if (textures[unit] == name) return;
        textures[unit] = name;
        Gl.BindTextureUnit((uint)unit, name);
    }

    /// <summary>
    /// Uniform and storage buffers have separate slots in OpenGL, so slot 2 here and slot 2 of
    /// BindStorage don't displace each other.
    /// </summary>
    public static void BindUniforms(uint slot, in BufferSlice slice) => BindBuffer(BufferTargetARB.UniformBuffer, uniforms, slot, slice);

    public static void BindStorage(uint slot, in BufferSlice slice) => BindBuffer(BufferTargetARB.ShaderStorageBuffer, storages, slot, slice);

    public static void BindDrawFramebuffer(uint name)
    {
        if (drawFramebuffer == name) return;
        drawFramebuffer = name;
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, name);
    }

    /// <summary>
    /// Separate from the draw framebuffer, so that reading from one target leaves the other bound
    /// for drawing.
    /// </summary>
    public static void BindReadFramebuffer(uint name)
    {
        if (readFramebuffer == name) return;
        readFramebuffer = name;
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, name);
    }

    public static void SetViewport(int x, int y, int width, int height)
    {
        if (viewport == (x, y, width, height)) return;
        viewport = (x, y, width, height);
        // Negative sizes become 0, since a cast of -1 to uint would give 4294967295.
        Gl.Viewport(x, y, (uint)Math.Max(0, width), (uint)Math.Max(0, height));
    }

    public static void SetScissor(int x, int y, int width, int height)
    {
        if (!scissorOn) Gl.Enable(EnableCap.ScissorTest);
        scissorOn = true;
        // The rectangle stays known while the test is off. Turning it on again with the same
        // rectangle needs no second call of Gl.Scissor.
        if (scissor == (x, y, width, height)) return;
        scissor = (x, y, width, height);
        Gl.Scissor(x, y, (uint)Math.Max(0, width), (uint)Math.Max(0, height));
    }

    /// <summary>Sets depth clamping: geometry before the near plane or behind the far plane is flattened onto it instead of clipped.</summary>
    public static void SetDepthClamp(bool on) => Switch(EnableCap.DepthClamp, on);

    public static void DisableScissor()
    {
        if (scissorOn) Gl.Disable(EnableCap.ScissorTest);
        scissorOn = false;
    }

    /// <summary>Copies a region of a framebuffer to a region of another one. Neither the scissor rectangle nor the colour conversion of the current
    /// target affects the copy, and both still apply to later draws.</summary>
    /// <param name="encodes">Whether the copied colours are sRGB in the other framebuffer.</param>
    public static void Copy(uint from, Rect part, uint to, Rect area, ClearBufferMask buffers, BlitFramebufferFilter filter, bool encodes)
    {
        // The parameter hides the field of the same name, which is therefore read through the
        // class.
        bool wasEncoding = RenderState.encodes;
        SetEncoding(encodes);
        // The scissor test would cut off the copy. It is switched without changing scissorOn,
        // which still tells afterwards whether to turn it on again.
        if (scissorOn) Gl.Disable(EnableCap.ScissorTest);
        // Takes the edges of the rectangles, not their sizes, and cuts fractions off: 10.7 becomes
        // 10. The framebuffers are passed by name, so the cached bindings stay valid.
        Gl.BlitNamedFramebuffer(from, to, (int)part.X, (int)part.Y, (int)part.XMax, (int)part.YMax, (int)area.X, (int)area.Y, (int)area.XMax, (int)area.YMax, buffers, filter);
        if (scissorOn) Gl.Enable(EnableCap.ScissorTest);
        SetEncoding(wasEncoding);
    }

    // ---- Fixed state -----------------------------------------------------------------------------------------

    /// <summary>Sets the fixed-function state for the following draws.</summary>
    /// <param name="mirrors">Whether the matrices mirror the geometry, which swaps front and back faces.</param>
    public static void Apply(in FixedState wanted, bool mirrors)
    {
        // The winding isn't part of FixedState, so it is compared before the early return. Two
        // draws with equal settings may differ only in this.
        if (mirrored != mirrors)
        {
            mirrored = mirrors;
            Gl.FrontFace(mirrors ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        }

        if (current == wanted) return;
        // The methods compare with the current settings, which may therefore be replaced only at
        // the end.
        ApplyBlending(wanted);
        ApplyDepth(wanted);
        ApplyStencil(wanted);
        if (current.Cull != wanted.Cull)
        {
            Switch(EnableCap.CullFace, wanted.Cull != CullMode.Off);
            // The culled face needs no value while culling is off. Turning it on again counts as a
            // change and sets the face.
            if (wanted.Cull != CullMode.Off) Gl.CullFace(wanted.Cull == CullMode.Front ? TriangleFace.Front : TriangleFace.Back);
        }

        if (current.ColorMask != wanted.ColorMask)
            Gl.ColorMask((wanted.ColorMask & 1) != 0, (wanted.ColorMask & 2) != 0, (wanted.ColorMask & 4) != 0, (wanted.ColorMask & 8) != 0);
        current = wanted;
    }

    /// <summary>Enables writing of all colour, depth and stencil bits, since clearing would otherwise leave some unchanged.</summary>
    public static void AllowClearing()
    {
        // Only the three masks change; the rest, including the winding, stays as the last draw
        // left it. The next Apply restores masks that differ.
        Apply(current with { ColorMask = 15, DepthWrite = true, StencilWriteMask = 255 }, mirrored);
        // Apply doesn't pass the mask on while the stencil test is off. After a draw with a write
        // mask of 15 and one without stencil, OpenGL still has 15, and clearing would keep the
        // upper four bits.
        Gl.StencilMask(255);
    }

    private static void ApplyBlending(in FixedState wanted)
    {
        if (current.Blends != wanted.Blends) Switch(EnableCap.Blend, wanted.Blends);
        // Factors have no effect while blending is off. They aren't compared one by one below, so
        // the next settings that blend set them all, whatever OpenGL still holds.
        if (!wanted.Blends) return;
        Gl.BlendFuncSeparate(Factor(wanted.Source), Factor(wanted.Target), Factor(wanted.SourceOfAlpha), Factor(wanted.TargetOfAlpha));
        Gl.BlendEquation(wanted.Blending switch
        {
            BlendOperation.Subtract => BlendEquationModeEXT.FuncSubtract,
            BlendOperation.ReverseSubtract => BlendEquationModeEXT.FuncReverseSubtract,
            BlendOperation.Min => BlendEquationModeEXT.Min,
            BlendOperation.Max => BlendEquationModeEXT.Max,
            _ => BlendEquationModeEXT.FuncAdd,
        });
    }

    private static void ApplyDepth(in FixedState wanted)
    {
        // The depth test itself stays enabled even for Comparison.Disabled, which becomes Always.
        // OpenGL writes no depth when the test is off, so DepthWrite would otherwise be ignored.
        if (current.DepthTest != wanted.DepthTest) Gl.DepthFunc((DepthFunction)Test(wanted.DepthTest));
        if (current.DepthWrite != wanted.DepthWrite) Gl.DepthMask(wanted.DepthWrite);
        if (current.OffsetFactor == wanted.OffsetFactor && current.OffsetUnits == wanted.OffsetUnits) return;
        // One value other than 0 is enough to need the offset. With both at 0 it is switched off.
        Switch(EnableCap.PolygonOffsetFill, wanted.OffsetFactor != 0 || wanted.OffsetUnits != 0);
        Gl.PolygonOffset(wanted.OffsetFactor, wanted.OffsetUnits);
    }

    private static void ApplyStencil(in FixedState wanted)
    {
        if (current.UsesStencil != wanted.UsesStencil) Switch(EnableCap.StencilTest, wanted.UsesStencil);
        // Leaves the function, mask and operations of an earlier draw in OpenGL. They are set in
        // full by the next settings that use the stencil, and AllowClearing sets the mask itself.
        if (!wanted.UsesStencil) return;
        Gl.StencilFunc((StencilFunction)Test(wanted.StencilTest), wanted.StencilReference, wanted.StencilReadMask);
        Gl.StencilMask(wanted.StencilWriteMask);
        // OpenGL expects the operations in the order stencil failed, depth failed, both passed,
        // unlike the order of the fields in FixedState.
        Gl.StencilOp(Operation(wanted.StencilFail), Operation(wanted.StencilDepthFail), Operation(wanted.StencilPass));
    }

    /// <summary>
    /// Compares the whole range, so another part of the same buffer is bound anew. The slot must be
    /// below 16, and OpenGL demands an aligned offset, see GraphicsDevice.UniformAlignment.
    /// </summary>
    private static void BindBuffer(BufferTargetARB target, BufferRange[] bound, uint slot, in BufferSlice slice)
    {
        var wanted = new BufferRange(slice.Buffer, slice.Offset, (nuint)slice.Size);
        if (bound[slot] == wanted) return;
        bound[slot] = wanted;
        Gl.BindBufferRange(target, slot, wanted.Buffer, wanted.Offset, wanted.Size);
    }

    /// <summary>
    /// Calls OpenGL each time; a caller that wants to avoid redundant calls compares first.
    /// </summary>
    private static void Switch(EnableCap what, bool on)
    {
        if (on) Gl.Enable(what);
        else Gl.Disable(what);
    }

    /// <summary>
    /// Returns the general enumeration, because depth and stencil tests share these values and each
    /// caller casts them to its own type. Disabled falls through to Always.
    /// </summary>
    private static GLEnum Test(Comparison comparison) => comparison switch
    {
        Comparison.Never => GLEnum.Never,
        Comparison.Less => GLEnum.Less,
        Comparison.Equal => GLEnum.Equal,
        Comparison.LessEqual => GLEnum.Lequal,
        Comparison.Greater => GLEnum.Greater,
        Comparison.NotEqual => GLEnum.Notequal,
        Comparison.GreaterEqual => GLEnum.Gequal,
        _ => GLEnum.Always,
    };

    /// <summary>
    /// The target is the destination in OpenGL's terms. A number without a case, which a material
    /// might store, counts as One.
    /// </summary>
    private static BlendingFactor Factor(BlendFactor factor) => factor switch
    {
        BlendFactor.Zero => BlendingFactor.Zero,
        BlendFactor.TargetColor => BlendingFactor.DstColor,
        BlendFactor.SourceColor => BlendingFactor.SrcColor,
        BlendFactor.OneMinusTargetColor => BlendingFactor.OneMinusDstColor,
        BlendFactor.SourceAlpha => BlendingFactor.SrcAlpha,
        BlendFactor.OneMinusSourceColor => BlendingFactor.OneMinusSrcColor,
        BlendFactor.TargetAlpha => BlendingFactor.DstAlpha,
        BlendFactor.OneMinusTargetAlpha => BlendingFactor.OneMinusDstAlpha,
        BlendFactor.SourceAlphaSaturate => BlendingFactor.SrcAlphaSaturate,
        BlendFactor.OneMinusSourceAlpha => BlendingFactor.OneMinusSrcAlpha,
        _ => BlendingFactor.One,
    };

    /// <summary>
    /// The clamping operations stop at the ends of the range, while the wrapping ones go on at the
    /// other end: with 8 bits, 255 is followed by 0. Numbers without a case keep the stored value.
    /// </summary>
    private static StencilOp Operation(StencilOperation operation) => operation switch
    {
        StencilOperation.Zero => StencilOp.Zero,
        StencilOperation.Replace => StencilOp.Replace,
        StencilOperation.IncrementClamp => StencilOp.Incr,
        StencilOperation.DecrementClamp => StencilOp.Decr,
        StencilOperation.Invert => StencilOp.Invert,
        StencilOperation.IncrementWrap => StencilOp.IncrWrap,
        StencilOperation.DecrementWrap => StencilOp.DecrWrap,
        _ => StencilOp.Keep,
    };
}
