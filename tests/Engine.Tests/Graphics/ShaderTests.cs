/*
 * Checks how shader text is parsed, compiled and supplied with values, by drawing and reading back
 * one pixel. Most tests parse a shader under a name of their own, wrap it in a Material and pass
 * it to DrawOver, which returns the picture for AssertColor. Include files come from the callback
 * given to Shader.Parse, so nothing is read from disk. ShaderGlobals is shared by all materials,
 * so the order of the calls that set it matters within a test.
 */
using Engine.Graphics;

namespace Engine.Tests.Graphics;

public sealed class ShaderTests : GraphicsTest
{
    /// <summary>
    /// Ignores the matrices and scales the mesh position straight into clip space. The text ends
    /// with a line break because some tests put "fragment" directly behind it; others return it as
    /// the include file "Vertex".
    /// </summary>
    private const string Vertex = "vertex\n{\nvoid main() { gl_Position = vec4(vertexPosition.xy * 2.0, 0.0, 1.0); }\n}\n";

    [Theory]
    [InlineData("pass \"A\"\n{\nnonsense 1\n}", "Test:3: \"nonsense\" is not known here.")]
    [InlineData("properties\n{\nfloat _A = many\n}", "Test:3: \"many\" is not a number.")]
    [InlineData("code\n{\nfloat a;", "A closing brace is missing.")]
    [InlineData("pass \"A\"\n{\ncode\n{\n#include \"Nowhere\"\n}\n}", "Test:5: There is no file \"Nowhere\"")]
    [InlineData("include \"Circle\"", "Circle:1: \"Circle\" includes itself.")]
    [InlineData("", "Test has no pass.")]
    public void Parse_errors_name_file_and_line(string text, string complaint)
    {
        // The callback knows only "Circle", whose text includes itself; null for other names means
        // that there is no such file, which the "Nowhere" case needs.
        var thrown = Assert.Throws<ShaderException>(() => Shader.Parse("Test", text, static file => file == "Circle" ? "include \"Circle\"" : null));
        Assert.Contains(complaint, thrown.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void A_shader_that_does_not_compile_is_logged_once_and_drawn_in_pink()
    {
        // Parsing succeeds, since the undeclared name "missing" is found only when the shader is
        // compiled for drawing. It is on the second line of the included text, so the log must say
        // "Part:2" instead of a line of the assembled shader.
        var shader = Shader.Parse("Test/Broken", $"pass \"A\"\n{{\n{Vertex}fragment\n{{\n#include \"Part\"\n}}\n}}", static _ => "out vec4 color;\nvoid main() { color = missing; }");
        var material = new Material(shader);
        AssertColor(new Color(1, 0, 0.6f), DrawOver(material), 32, 32);
        // The second draw uses the failed shader again; the single error below shows that it isn't
        // logged twice.
        AssertColor(new Color(1, 0, 0.6f), DrawOver(material), 32, 32);
        Assert.Contains("Part:2", Assert.Single(Errors), StringComparison.Ordinal);

        // A material without a shader is drawn in the same pink and adds an error of its own,
        // which makes two.
        AssertColor(new Color(1, 0, 0.6f), DrawOver(new Material((Shader?)null)), 32, 32);
        Assert.Equal(2, Errors.Count);
    }

    [Fact]
    public void Shader_keywords_select_a_compiled_variant_or_set_a_run_time_flag()
    {
        // RED is declared under "variants" and tested by the preprocessor, so it needs separately
        // compiled code. GREEN is declared under "switches" and read as a bool while the shader
        // runs.
        const string text = """
            variants RED

            pass "A"
            {
                switches GREEN
                include "Vertex"

                fragment
                {
                    out vec4 color;

                    void main()
                    {
                        color = vec4(0.0, GREEN ? 1.0 : 0.0, 0.0, 1.0);
            #ifdef RED
                        color.r = 1.0;
            #endif
                    }
                }
            }
            """;
        var shader = Shader.Parse("Test/Keywords", text, static file => file == "Vertex" ? Vertex : null);
        var material = new Material(shader);
        AssertColor(Color.Black, DrawOver(material), 32, 32);
        material.EnableKeyword("RED");
        AssertColor(Color.Red, DrawOver(material), 32, 32);
        // One keyword is set on the material and the other globally; both must reach the same draw
        // call, and red plus green gives (1, 1, 0).
        ShaderGlobals.EnableKeyword("GREEN");
        AssertColor(new Color(1, 1, 0), DrawOver(material), 32, 32);
        material.DisableKeyword("RED");
        // The global keyword outlives the material, so it is switched off again here.
        ShaderGlobals.DisableKeyword("GREEN");
        AssertColor(Color.Black, DrawOver(material), 32, 32);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_fragment_shader_can_use_80_material_properties()
    {
        var names = Enumerable.Range(0, 80).Select(static number => $"_Value{number}").ToArray();
        // Each of the 80 vectors adds 0.0125 to green: 80 * 0.0125 = 1, so full green appears only
        // if their values arrive together.
        string properties = string.Join('\n', names.Select(static name => $"vector {name} = 0 0.0125 0 0"));
        string code = $"out vec4 color;\nvoid main() {{ color = vec4(0.0, 0.0, 0.0, 1.0) + {string.Join(" + ", names)}; }}";
        var shader = Shader.Parse("Test/Many", $"properties\n{{\n{properties}\n}}\npass \"A\"\n{{\n{Vertex}fragment\n{{\n{code}\n}}\n}}", static _ => null);
        AssertColor(Color.Green, DrawOver(new Material(shader)), 32, 32);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_draw_call_overrides_shader_values_of_the_material_which_overrides_globals_and_defaults()
    {
        // The alpha of _B is 0 in its default and in the global value, so the sum keeps the alpha
        // of 1 from _A. Red shows which source supplied _A: 0.2 default, 0.4 global, 0.6 material,
        // 0.8 draw call.
        const string text = """
            properties
            {
                vector _A = 0.2 0 0 1
            }

            pass "A"
            {
                include "Vertex"

                fragment
                {
                    global vec4 _B = 0 0.5 0 0;
                    out vec4 color;

                    void main()
                    {
                        color = _A + _B;
                    }
                }
            }
            """;
        var material = new Material(Shader.Parse("Test/Order", text, static _ => Vertex));
        var block = new MaterialBlock();
        AssertColor(new Color(0.2f, 0.5f, 0), DrawOver(material), 32, 32);
        ShaderGlobals.SetVector("_A", new Vector4(0.4f, 0, 0, 1));
        ShaderGlobals.SetVector("_B", new Vector4(0, 0, 1, 0));
        AssertColor(new Color(0.4f, 0, 1), DrawOver(material), 32, 32);
        material.SetVector("_A", new Vector4(0.6f, 0, 0, 1));
        AssertColor(new Color(0.6f, 0, 1), DrawOver(material), 32, 32);
        block.SetVector("_A", new Vector4(0.8f, 0, 0, 1));
        AssertColor(new Color(0.8f, 0, 1), DrawOver(material, block), 32, 32);
        // Neither the material nor the block may write its value through to the globals.
        Assert.Equal(new Vector4(0.4f, 0, 0, 1), ShaderGlobals.GetVector("_A"));
    }

    [Fact]
    public void A_material_keeps_its_colour_as_set_and_passes_it_to_shaders_in_linear_light()
    {
        var material = FlatMaterial(new Color(0.5f, 0.5f, 0.5f));
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), material.Color);
        // Decoding sRGB 0.5 gives ((0.5 + 0.055) / 1.055) ^ 2.4, about 0.214. The conversion
        // happens on the way to the shader, so the getter above still returns 0.5.
        AssertColor(new Color(0.214f, 0.214f, 0.214f), DrawOver(material), 32, 32);
    }

    [Fact]
    public void A_copied_material_keeps_its_colour_and_can_have_its_own_render_queue_and_tags()
    {
        var material = FlatMaterial(new Color(0.5f, 0.5f, 0.5f));
        var copy = new Material(material) { RenderQueue = 2454 };
        copy.SetTag("RenderType", "Transparent");
        Assert.Equal((new Color(0.5f, 0.5f, 0.5f), 2454, "Transparent"), (copy.Color, copy.RenderQueue, copy.GetTag("RenderType")));
        // -1 drops the material's own queue, and reading it then gives 2000 instead of -1.
        copy.RenderQueue = -1;
        Assert.Equal(2000, copy.RenderQueue);
    }

    /// <summary>
    /// Draws a quad with the material into a new target, so nothing remains from earlier draws. No
    /// test here expects the blue of the cleared target, so a mesh that isn't drawn makes the
    /// colour check fail.
    /// </summary>
    private static Texture2D DrawOver(Material material, MaterialBlock? block = null)
    {
        var target = new RenderTexture(Size, Size);
        var commands = new CommandBuffer();
        commands.SetRenderTarget(target);
        commands.ClearTarget(false, true, Color.Blue);
        commands.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
        commands.DrawMesh(BuiltInMeshes.Quad, Matrix4x4.Identity, material, block: block);
        return Draw(commands, target);
    }
}
