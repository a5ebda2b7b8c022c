/*
 * Builds a Material from a JSON object. Pack finds the shader first, because the material is
 * created from it and its declarations decide how other fields are read. ReadField then handles
 * the names that are common to materials and leaves the rest to SetValue, which chooses the type
 * by the shader's property. A value that can't be read is skipped and the remaining fields are
 * still read, so one run can report several errors.
 */
using System.Text.Json;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Materials: the name of a shader, and values for its properties.</summary>
internal sealed class MaterialSource : SourceKind
{
    /// <summary>
    /// These names only serve as suggestions for a misspelt field. They should match the cases in
    /// ReadField, so a new case there needs its name here as well.
    /// </summary>
    private static readonly string[] fields = ["shader", "queue", "instanced", "keywords", "tags"];

    public override IReadOnlyList<string> Extensions => [".mat"];

    public override IReadOnlyList<string> Kinds => ["material"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        if (!json.TryGetProperty("shader", out var name))
        {
            source.Report("it needs a \"shader\".");
            return;
        }

        source.Enter("shader");
        var shader = source.FindShader(name.ToString());
        // Leave comes before the null check, so that Enter stays paired on the early return too.
        source.Leave();
        if (shader is null) return;

        var material = new Material(shader);
        foreach (var field in json.EnumerateObject())
        {
            source.Enter(field.Name);
            ReadField(field, material, source);
            source.Leave();
        }

        source.Add(source.Name, material);
    }

    private static void ReadField(JsonProperty field, Material material, Source source)
    {
        var values = new SourceValues(source);
        switch (field.Name)
        {
            // Pack has already used this field. Without this case it would reach SetValue and be
            // taken for a property of the shader.
            case "shader":
                break;
            case "queue":
                if (values.TryRead(field.Value, out int queue)) material.RenderQueue = queue;
                break;
            case "instanced":
                if (values.TryRead(field.Value, out bool instanced)) material.IsInstanced = instanced;
                break;
            case "keywords":
                if (!values.TryRead(field.Value, out string[]? keywords)) break;
                foreach (string keyword in keywords!) material.EnableKeyword(keyword);
                break;
            case "tags":
                // Tags are text, so other values are converted: 1 becomes "1", and true becomes
                // "True".
                foreach (var tag in field.Value.EnumerateObject()) material.SetTag(tag.Name, tag.Value.ToString());
                break;
            default:
                SetValue(field, material, values, source);
                break;
        }
    }

    private static void SetValue(JsonProperty field, Material material, SourceValues values, Source source)
    {
        var property = material.Shader.FindProperty(field.Name);
        // For a name that the shader doesn't declare, the kind is null, which matches no case and
        // so leads to default. Vector and Color are kept apart because a colour may also be
        // written as "#FFCC00".
        switch (property?.Kind)
        {
            case ShaderPropertyKind.Float:
                if (values.TryRead(field.Value, out float number)) material.SetFloat(field.Name, number);
                break;
            case ShaderPropertyKind.Int:
                if (values.TryRead(field.Value, out int count)) material.SetInt(field.Name, count);
                break;
            case ShaderPropertyKind.Vector:
                if (values.TryRead(field.Value, out Vector4 vector)) material.SetVector(field.Name, vector);
                break;
            case ShaderPropertyKind.Color:
                if (values.TryRead(field.Value, out Color color)) material.SetColor(field.Name, color);
                break;
            case ShaderPropertyKind.Texture or ShaderPropertyKind.CubeTexture:
                SetTexture(field.Name, field.Value, material, values);
                break;
            default:
                // Render states may be set by numbers that are not declared as properties.
                if (material.Shader.Passes.Any(pass => StateNames(pass).Contains(field.Name)) && values.TryRead(field.Value, out float state))
                    material.SetFloat(field.Name, state);
                else
                    source.Report($"the shader has no such property{NearestName.Hint(field.Name, material.Shader.Properties.Select(static known => known.Name).Concat(fields))}");
                break;
        }
    }

    /// <summary>
    /// Goes through the properties of StateRules by reflection and keeps those whose value for this
    /// pass is a StateNumber; OfType drops nulls and other types. The result is the names of the
    /// material properties that those states refer to. A further StateNumber property in StateRules
    /// is thus found without a change here.
    /// </summary>
    private static IEnumerable<string> StateNames(ShaderPass pass) =>
        typeof(StateRules).GetProperties().Select(rule => rule.GetValue(pass.State)).OfType<StateNumber>().Select(static number => number.Property.Name);

    /// <summary>Sets a texture of a material, given by its path or as { "texture": path, "scale": [2, 2], "offset": [0, 0] }.</summary>
    private static void SetTexture(string name, JsonElement json, Material material, SourceValues values)
    {
        // Only an object with "texture" is unpacked. Anything else, including an object without
        // it, goes whole to TryRead below.
        if (json.ValueKind == JsonValueKind.Object && json.TryGetProperty("texture", out var path))
        {
            if (json.TryGetProperty("scale", out var scale) && values.TryRead(scale, out Vector2 size)) material.SetTextureScale(name, size);
            if (json.TryGetProperty("offset", out var offset) && values.TryRead(offset, out Vector2 shift)) material.SetTextureOffset(name, shift);
            // From here on both forms are alike: json is what describes the texture itself. Scale
            // and offset were set independently, so either may be missing.
            json = path;
        }

        if (values.TryRead(json, out Texture? texture)) material.SetTexture(name, texture);
    }
}
