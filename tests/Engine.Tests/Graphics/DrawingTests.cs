using Engine.Graphics;

namespace Engine.Tests.Graphics;

public sealed class DrawingTests : GraphicsTest
{
    private const string Plain = """
        properties
        {
            color _Color = 1 1 1 1
            float _Bright = 1
        }

        pass "Test"
        {
            vertex
            {
                void main()
                {
                    gl_Position = toClip(toWorld(vertexPosition));
                }
            }

            fragment
            {
                out vec4 color;

                void main()
                {
                    color = _Color * _Bright;
                }
            }
        }
        """;

    [Fact]
    public void A_triangle_is_drawn_where_its_matrix_puts_it()
    {
        var shader = Shader.Parse("Test/Plain", Plain, static _ => null);
        var material = new Material(shader) { Color = Color.Red };
        var mesh = new Mesh { Vertices = [new Vector3(-1, -1, 0), new Vector3(-1, 1, 0), new Vector3(1, 1, 0)] };
        mesh.SetTriangles([0, 1, 2]);

        var target = new RenderTexture(Size, Size, depthBits: 24);
        var commands = new CommandBuffer();
        commands.SetRenderTarget(target);
        commands.ClearTarget(true, true, Color.Blue);
        commands.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
        commands.DrawMesh(mesh, Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0, 0), material);
        var picture = Draw(commands, target);

        Assert.Empty(Errors);
        AssertColor(Color.Red, picture, 40, 40);
        AssertColor(Color.Blue, picture, 56, 20);
        AssertColor(Color.Blue, picture, 8, 40);
    }
}
