using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Full-screen draws: copies a texture to a target, or draws a material over the whole target.</summary>
internal static class Blitter
{
    private static readonly PropertyId blitTexture = "_BlitTex";
    private static readonly MaterialBlock source = new();
    private static Mesh? triangle;
    private static Material? copy;

    /// <summary>A single triangle that covers the whole target: cheaper than two, whose pixels along the diagonal are processed twice.</summary>
    public static Mesh Triangle => triangle ? triangle! : triangle = CreateTriangle();

    private static Material Copy => copy = copy.OrNull() ?? new Material(Shader.Find("Engine/Blit"));

    /// <summary>Draws a texture over a whole target with a material, which reads it as "_MainTex" and "_BlitTex".</summary>
    /// <param name="from">If it is null, the material reads its own textures.</param>
    /// <param name="to">The target, or null for the window.</param>
    /// <param name="material">If it is null, the texture is copied.</param>
    public static void Blit(Texture? from, RenderTexture? to, Material? material = null, int pass = 0)
    {
        source.Clear();
        source.SetTexture(BuiltInIds.MainTexture, from);
        source.SetTexture(blitTexture, from);
        // Without the depth buffer, whose test could discard pixels.
        if (to is { IsDepth: false } && to) Targets.Bind([to], null);
        else Targets.Bind(to);

        // Identity matrices, for shaders that transform their vertices by the view.
        var view = Drawing.View;
        Drawing.SetView(Matrix4x4.Identity, Matrix4x4.Identity);
        DrawFullScreen(material.OrNull() ?? Copy, pass, source);
        Drawing.View = view;
    }

    /// <summary>Copies a region of a rendered frame, in pixels from the lower left corner, to the same region of the window.</summary>
    public static void Show(RenderTexture texture, Rect part) => Show(texture, part, null, part);

    /// <summary>Copies a region of a texture to a region of a target, scaled to its size. Both in pixels from the lower left corner.</summary>
    /// <param name="to">The target, or null for the window.</param>
    public static void Show(RenderTexture texture, Rect part, RenderTexture? to, Rect area)
    {
        if (GraphicsDevice.IsSoftware && !to && part == new Rect(0, 0, texture.Width, texture.Height))
        {
            // As a draw call it runs on all threads of the renderer.
            source.Clear();
            source.SetTexture(blitTexture, texture);
            Targets.Bind(null);
            RenderState.SetViewport((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
            DrawFullScreen(Copy, 0, source);
            return;
        }

        uint target = to ? Framebuffers.Get(to!.DrawnName, to.IsDepth) : 0;
        to.OrNull()?.MarkDrawn();
        var filter = part.Size == area.Size || texture.IsDepth ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        var buffers = texture.IsDepth ? ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit : ClearBufferMask.ColorBufferBit;
        RenderState.Copy(texture.ReadyFramebuffer(), part, target, area, buffers, filter, encodes: to.OrNull()?.Description.IsEncoded == true);
    }

    /// <summary>Draws a material over the whole current target.</summary>
    public static void DrawFullScreen(Material material, int pass, MaterialBlock? block)
    {
        if (pass < 0 || pass >= material.Shader.Passes.Count || !Drawing.BindPass(material, pass, block, Drawing.InvertCulling)) return;
        var slice = StreamBuffer.TakeObjects(1, out var objects);
        objects[0] = new ObjectRecord(Matrix4x4.Identity);
        Drawing.Draw(Triangle, 0, slice, 0, 1);
    }

    private static Mesh CreateTriangle()
    {
        var mesh = new Mesh
        {
            Name = "Full screen",
            Vertices = [new Vector3(-1, -1, 0), new Vector3(-1, 3, 0), new Vector3(3, -1, 0)],
            Uvs = [new Vector2(0, 0), new Vector2(0, 2), new Vector2(2, 0)],
        };
        mesh.SetTriangles([0, 1, 2]);
        return mesh;
    }
}
