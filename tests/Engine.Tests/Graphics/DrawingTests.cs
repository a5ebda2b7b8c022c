/*
 * Draws small scenes and checks single pixels of the result. A test usually gets a command buffer
 * from Begin, records its commands, lets Draw execute them and compares pixels with AssertColor.
 * Begin clears the target to blue, so blue in the picture means that nothing was drawn there.
 * Since it also sets identity matrices for the view and projection, positions are given directly
 * in clip space, from -1 to 1. Other tests cover merged meshes, compute shaders, PNG files and
 * mipmaps, some of them without drawing.
 */
using Engine.Graphics;

namespace Engine.Tests.Graphics;

public sealed class DrawingTests : GraphicsTest
{
    [Fact]
    public void A_triangle_is_drawn_where_its_matrix_puts_it()
    {
        var mesh = new Mesh { Vertices = [new Vector3(-1, -1, 0), new Vector3(-1, 1, 0), new Vector3(1, 1, 0)] };
        mesh.SetTriangles([0, 1, 2]);
        var target = new RenderTexture(Size, Size, depthBits: 24);
        var commands = Begin(target);
        // The scale applies first and the translation second, so the corners land at (0, -0.5),
        // (0, 0.5) and (1, 0.5). The three pixels checked lie inside the triangle, below its
        // diagonal, and on the left, where the mesh would reach without the translation.
        commands.DrawMesh(mesh, Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0, 0), FlatMaterial(Color.Red));
        var picture = Draw(commands, target);

        Assert.Empty(Errors);
        AssertColor(Color.Red, picture, 40, 40);
        AssertColor(Color.Blue, picture, 56, 20);
        AssertColor(Color.Blue, picture, 8, 40);
    }

    [Fact]
    public void Merged_meshes_keep_the_topology_of_their_submeshes()
    {
        var (lines, triangles, merged) = (new Mesh { Vertices = new Vector3[3] }, new Mesh { Vertices = new Vector3[3] }, new Mesh());
        lines.SetIndices([0, 1, 1, 2], MeshTopology.Lines);
        triangles.SetTriangles([0, 1, 2]);
        // The indices of the second mesh are raised by 3, the number of vertices before it. The
        // first matrix mirrors its mesh, yet the order of the line indices stays the same.
        merged.Combine([(lines, Matrix4x4.CreateScale(-1)), (lines, Matrix4x4.Identity)]);
        Assert.Equal([new SubMesh(0, 8, 0, MeshTopology.Lines)], merged.SubMeshes);
        Assert.Equal([0, 1, 1, 2, 3, 4, 4, 5], merged.Indices.ToArray());

        // As separate parts, each mesh keeps its own topology. A single part has only one, so the
        // last call must refuse to mix lines and triangles.
        merged.Combine([(lines, Matrix4x4.Identity), (triangles, Matrix4x4.Identity)], asOnePart: false);
        Assert.Equal([new SubMesh(0, 4, 0, MeshTopology.Lines), new SubMesh(4, 3)], merged.SubMeshes);
        Assert.Throws<ArgumentException>(() => merged.Combine([(lines, Matrix4x4.Identity), (triangles, Matrix4x4.Identity)]));
    }

    [Fact]
    public void Instances_of_one_draw_call_can_have_different_shader_values()
    {
        var target = new RenderTexture(Size, Size);
        var commands = Begin(target);
        var block = new MaterialBlock();
        // One value for each of the three instances, while the colour set next applies to all of
        // them and overrides the red of the material.
        block.SetFloats("_Bright", [1, 0, 1]);
        block.SetColor("_Color", Color.Green);
        commands.DrawInstanced(BuiltInMeshes.Quad, 0, FlatMaterial(Color.Red), 0, [.. Enumerable.Range(-1, 3).Select(i => Matrix4x4.CreateTranslation(i * 0.6f, 0, 0))], block);
        // The draw is only recorded so far. Clearing the block before it is executed shows that
        // the command keeps its own values.
        block.Clear();
        var picture = Draw(commands, target);

        AssertColor(Color.Green, picture, 12, 32);
        // Black and not blue: the middle quad is drawn, but with brightness 0.
        AssertColor(Color.Black, picture, 32, 32);
        AssertColor(Color.Green, picture, 52, 32);
    }

    /// <summary>OpenGL reuses the names of deleted buffers. A cached binding must not mistake the new buffer for the old one.</summary>
    [Fact]
    public void Unused_stream_buffer_pages_are_freed_after_a_usage_peak_and_drawing_still_works()
    {
        var target = new RenderTexture(Size, Size);
        var material = FlatMaterial(Color.Green);
        // Later rounds can receive buffer names that an earlier round gave back, which is when an
        // outdated binding would show.
        for (int round = 0; round < 3; round++)
        {
            // Twelve pieces of 4 MiB make a peak of 48 MiB. The 700 frames after it take nothing,
            // so the pages count as unused, and fewer than four of the pieces may still lie in an
            // existing buffer.
            uint[] busy = [.. Enumerable.Range(0, 12).Select(static _ => StreamBuffer.Take(4 << 20, out nint _).Buffer)];
            for (int frame = 0; frame < 700; frame++) Drawing.EndFrame();
            Assert.True(busy.Count(GraphicsDevice.Gl.IsBuffer) < 4);

            var commands = Begin(target);
            commands.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.Identity, material);
            AssertColor(Color.Green, Draw(commands, target), 32, 32);
        }
    }

    /// <summary>
    /// The second case uses four samples per pixel, so the copy to the larger target must resolve
    /// the texture as well as stretch it.
    /// </summary>
    [Theory]
    [InlineData(TextureFormat.Rgba8, 1)]
    [InlineData(TextureFormat.R11G11B10F, 4)]
    public void A_temporary_render_target_can_be_cleared_inside_a_scissor_rectangle_and_copied_at_another_size(TextureFormat format, int samples)
    {
        var target = new RenderTexture(Size, Size);
        var commands = Begin(target);
        commands.GetTemporary("_Half", new RenderTextureDescription(Size / 2, Size / 2, format, 24, samples));
        commands.SetRenderTarget("_Half");
        commands.ClearTarget(true, true, Color.Green);
        // Covers the left half of the temporary target, so only that half turns red. The scissor
        // is switched off before the copy, which has to fill the whole target.
        commands.EnableScissor(new Rect(0, 0, 16, 32));
        commands.ClearTarget(false, true, Color.Red);
        commands.DisableScissor();
        commands.Blit("_Half", target);
        commands.ReleaseTemporary("_Half");
        var picture = Draw(commands, target);

        Assert.Empty(Errors);
        AssertColor(Color.Red, picture, 16, 32);
        AssertColor(Color.Green, picture, 48, 32);
    }

    [Fact]
    public void A_scissor_rectangle_still_clips_after_a_copy_and_when_drawing_resolves_a_multisampled_texture()
    {
        var target = new RenderTexture(Size, Size);
        var read = new RenderTexture(new RenderTextureDescription(Size, Size, TextureFormat.Rgba8, 0, 4));
        var reads = new Material(Shader.Find("Engine/Blit"));
        reads.SetTexture("_BlitTex", read);
        // With the copy, the scissor must survive the work done by Show. Without it, the draw is
        // the first to read the multisampled texture, so the resolve happens while the scissor is
        // on. In both rounds only the left half may turn red.
        foreach (bool copies in (ReadOnlySpan<bool>)[true, false])
        {
            var commands = new CommandBuffer();
            commands.SetRenderTarget(read);
            commands.ClearTarget(false, true, Color.Red);
            commands.SetRenderTarget(target);
            commands.ClearTarget(false, true, Color.Green);
            commands.EnableScissor(new Rect(0, 0, Size / 2, Size));
            if (copies) commands.Show(read, new RenderTexture(Size, Size), new Rect(0, 0, Size, Size));
            commands.DrawMesh(Blitter.Triangle, Matrix4x4.Identity, reads);
            var picture = Draw(commands, target);
            AssertColor(Color.Red, picture, 16, 32);
            AssertColor(Color.Green, picture, 48, 32);
        }
    }

    [Fact]
    public void Only_the_update_zones_of_a_texture_are_redrawn()
    {
        var texture = new UpdatingTexture(new RenderTextureDescription(Size, Size), FlatMaterial(Color.Red));
        texture.Initialize(Color.Blue);
        // The zone is given by its centre and size and covers 0 to 0.5 on both axes. Its vertical
        // axis runs against that of the picture: red is expected at y 48, and y 16 stays blue.
        texture.Zones.Add(new UpdateZone(new Vector2(0.25f, 0.25f), new Vector2(0.5f, 0.5f)));
        texture.Update();
        var picture = new Texture2D(Size, Size);
        picture.ReadFrom(texture.Texture);

        AssertColor(Color.Red, picture, 16, 48);
        AssertColor(Color.Blue, picture, 16, 16);
        AssertColor(Color.Blue, picture, 48, 48);
    }

    /// <summary>
    /// Two by two groups of 8 by 8 run the kernel once for each pixel of the 16 by 16 image. Only
    /// the row y = 0 writes to Sums, so each element has a single writer, and element 15 becomes
    /// 30.
    /// </summary>
    [Fact]
    public void A_compute_shader_writes_textures_and_buffers()
    {
        const string text = """
            properties
            {
                image Result = rgba8
                buffer Sums = float
                float _Share = 0.5
            }

            kernel Fill 8 8 1
            {
                void main()
                {
                    imageStore(Result, ivec2(gl_GlobalInvocationID.xy), vec4(_Share, 0.0, 1.0, 1.0));
                    if (gl_GlobalInvocationID.y == 0u) Sums[gl_GlobalInvocationID.x] = float(gl_GlobalInvocationID.x) * 2.0;
                }
            }
            """;
        var program = ComputeProgram.Parse("Test/Fill", text, static _ => null);
        var image = new RenderTexture(new RenderTextureDescription(16, 16) { RandomWrite = true });
        var sums = new GraphicsBuffer(16, sizeof(float));
        program.SetTexture("Result", image);
        program.SetBuffer("Sums", sums);
        // Replaces the default of 0.5 from the shader text, so the red channel must come out as 1.
        program.SetFloat("_Share", 1);
        program.Dispatch(program.FindKernel("Fill"), 2, 2, 1);

        Assert.Empty(Errors);
        float[] found = new float[16];
        sums.GetData<float>(found);
        Assert.Equal(30, found[15]);
        var picture = new Texture2D(16, 16);
        picture.ReadFrom(image);
        // The last pixel belongs to the last group, so it also proves that the dispatch covers the
        // whole image.
        AssertColor(new Color(1, 0, 1), picture, 15, 15);
    }

    [Fact]
    public void A_texture_decoded_from_PNG_equals_the_encoded_one_and_is_drawn_white_after_its_destruction()
    {
        var texture = new Texture2D(3, 2);
        // Only one corner is set. Checking the pixel above it as well would reveal rows swapped by
        // the encoder or decoder.
        texture.SetPixel(2, 0, Color.Red);
        var copy = Texture2D.Decode(texture.EncodePng())!;
        AssertColor(Color.Red, copy, 2, 0);
        AssertColor(Color.Clear, copy, 2, 1);
        Assert.Null(Texture2D.Decode([1, 2, 3]));

        var sprite = new Material(Shader.Find("Engine/Sprite")) { MainTexture = copy };
        // The material still refers to the destroyed texture when it is drawn.
        EngineObject.DestroyNow(copy);
        var target = new RenderTexture(Size, Size);
        var commands = Begin(target);
        commands.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.Identity, sprite);
        AssertColor(Color.White, Draw(commands, target), 32, 32);
    }

    [Fact]
    public void Mipmaps_average_colour_textures_in_linear_light_and_data_textures_without_conversion()
    {
        byte[] blackAndWhite = [0, 0, 0, 0, 255, 255, 255, 255];
        // Half of the light in linear terms is 188 as a stored colour value, while the alpha
        // channel is averaged directly: 127.5 becomes 128.
        Assert.Equal([188, 188, 188, 128], MipmapGenerator.Halve(blackAndWhite, 2, 1, 4, isColor: true));
        // The same bytes as a column one pixel wide: only the height is halved, and as data, all
        // four channels are averaged directly.
        Assert.Equal([128, 128, 128, 128], MipmapGenerator.Halve(blackAndWhite, 1, 2, 4, isColor: false));
        // The last column of an odd width is left out.
        Assert.Equal([10, 50], MipmapGenerator.Halve([0, 20, 99, 0, 20, 99, 40, 60, 99, 40, 60, 99], 3, 4, 1, isColor: false));
    }

    /// <summary>
    /// The target is set before the clear, which acts on the current target. Depth is cleared
    /// together with colour.
    /// </summary>
    private static CommandBuffer Begin(RenderTexture target)
    {
        var commands = new CommandBuffer();
        commands.SetRenderTarget(target);
        commands.ClearTarget(true, true, Color.Blue);
        commands.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
        return commands;
    }
}
