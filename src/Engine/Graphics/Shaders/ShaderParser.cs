/*
 * Turns the text of a shader file into a ShaderSource by recursive descent. ReadItems takes one
 * line at a time and stores settings in a Scope; it calls itself with the same scope for an
 * included file, and with a copy for a pass. At the end of a pass or kernel, Build has Assemble
 * join the collected code into two stages, where GLSL includes are expanded and the lines for
 * variants, switches and globals are taken out. A parser serves one Parse call, since its result
 * and its include tables belong to a single shader. Errors leave as ShaderException, with file and
 * line where a position is known.
 */
using System.Globalization;

namespace Engine.Graphics;

/// <summary>Parses shader files: declarations of properties, state and passes, with GLSL code in braces.</summary>
/// <remarks>Settings outside the passes are defaults for all passes that follow.</remarks>
internal sealed class ShaderParser
{
    /// <summary>
    /// Queue, tags and properties go straight in here and not into a Scope, so they apply to the
    /// whole shader even if they stand inside a pass.
    /// </summary>
    private readonly ShaderSource result = new();
    private readonly Func<string, string?> include;
    /// <summary>
    /// The setting files being read right now, from the outermost to the innermost. A name is
    /// removed when its file ends, so a file may be included twice in a row, but not from within
    /// itself. GLSL includes don't use this set.
    /// </summary>
    private readonly HashSet<string> openIncludes = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>A cache of the included files, since the stages of a shader include mostly the same ones.</summary>
    private readonly Dictionary<string, List<CodeLine>> included = new(StringComparer.OrdinalIgnoreCase);

    private ShaderParser(Func<string, string?> include) => this.include = include;

    /// <summary>The settings of a pass while it is parsed. A new pass starts with a copy of those of the whole shader.</summary>
    private sealed record Scope
    {
        public StateRules State { get; init; } = new();
        public List<string> Variants { get; init; } = [];
        public List<string> Switches { get; init; } = [];
        public List<CodeLine> Code { get; init; } = [];
        public List<CodeLine> Varyings { get; init; } = [];
        /// <summary>
        /// The stage bodies have setters because a new block replaces the old one, while the lists
        /// above are extended.
        /// </summary>
        public List<CodeLine> Vertex { get; set; } = [];
        public List<CodeLine> Fragment { get; set; } = [];

        /// <summary>
        /// The expression copies references only, so the state and the growing lists need copies of
        /// their own; otherwise a setting in one pass would leak into the following ones. Vertex
        /// and Fragment can stay shared, because they are replaced and not modified.
        /// </summary>
        public Scope Copy() => this with
        {
            State = State with { },
            Variants = [.. Variants],
            Switches = [.. Switches],
            Code = [.. Code],
            Varyings = [.. Varyings],
        };
    }

    /// <summary>
    /// The name also stands for the file in error messages. Without a pass there would be nothing
    /// to draw with, so that is an error too.
    /// </summary>
    public static ShaderSource Parse(string name, string text, Func<string, string?> include)
    {
        var parser = new ShaderParser(include);
        parser.ReadItems(new Lines(name, text), new Scope());
        if (parser.result.Passes.Count == 0) throw new ShaderException($"{name} has no pass.");
        return parser.result;
    }

    /// <summary>
    /// Reads items up to a line that is just "}" or the end of the text. The closing brace is
    /// consumed here, so after a pass the caller continues with the line behind it.
    /// </summary>
    private void ReadItems(Lines lines, Scope scope)
    {
        while (lines.Next() is { } line && line != "}")
        {
            // The equals sign separates words like a space does: "queue = 3000" and "queue 3000"
            // both give the words "queue" and "3000".
            var words = line.Split([' ', '\t', '='], StringSplitOptions.RemoveEmptyEntries);
            // This check comes first because the cases below index into the words without looking
            // at their number.
            if (words.Length < LeastWords(words[0])) throw lines.Error($"\"{line}\" is incomplete.");
            switch (words[0])
            {
                case "include":
                    string file = words[1].Trim('"');
                    if (!openIncludes.Add(file)) throw lines.Error($"\"{file}\" includes itself.");
                    // The same scope is passed on, so settings in the included file act as if they
                    // were written here, also for passes that follow the include.
                    ReadItems(new Lines(file, Include(file, lines)), scope);
                    openIncludes.Remove(file);
                    break;
                case "queue":
                    result.RenderQueue = (int)Number(words[1], lines);
                    break;
                case "tag":
                    result.Tags[words[1]] = words[2];
                    break;
                case "properties":
                    foreach (string entry in lines.Entries()) AddProperty(ReadProperty(entry, lines));
                    break;
                case "pass":
                    // The brace must be consumed before the copy is filled, or ReadItems would
                    // take a brace on its own line for an item.
                    lines.OpenBlock();
                    // The copy is taken at this point of the file, so defaults that are set
                    // further down don't reach this pass.
                    var inner = scope.Copy();
                    ReadItems(lines, inner);
                    result.Passes.Add(Build(words[1].Trim('"'), inner));
                    break;
                case "kernel":
                    // The sizes are inserted as text without being parsed. "kernel Blur 8 8 1"
                    // gives local_size_x = 8, local_size_y = 8 and local_size_z = 1.
                    string size = $"layout(local_size_x = {words[2]}, local_size_y = {words[3]}, local_size_z = {words[4]}) in;\n";
                    var work = scope.Copy();
                    // A kernel has one body, which travels in the place of the fragment code. It
                    // still gets the shared code and switches of the scope through Build.
                    work.Fragment = lines.Block();
                    result.Passes.Add(Build(words[1], work) with { GroupSize = size });
                    break;
                case "variants":
                    scope.Variants.AddRange(words.AsSpan(1));
                    break;
                case "switches":
                    scope.Switches.AddRange(words.AsSpan(1));
                    break;
                case "code":
                    scope.Code.AddRange(lines.Block());
                    break;
                case "varyings":
                    scope.Varyings.AddRange(lines.Block());
                    break;
                case "vertex":
                    scope.Vertex = lines.Block();
                    break;
                case "fragment":
                    scope.Fragment = lines.Block();
                    break;
                default:
                    ReadState(words, scope.State, lines);
                    break;
            }
        }
    }

    /// <summary>
    /// Counts the first word too: a kernel needs its name and three sizes, which makes 5. Unknown
    /// words pass with 1, because ReadState makes its own check.
    /// </summary>
    private static int LeastWords(string first) => first switch
    {
        "include" or "queue" or "pass" => 2,
        "tag" => 3,
        "kernel" => 5,
        _ => 1,
    };

    // ---- Properties ------------------------------------------------------------------------------------------

    /// <summary>Adds a property, and for a texture also the vector with its scale and offset.</summary>
    private void AddProperty(ShaderProperty property)
    {
        // A later declaration replaces an earlier one of the same name, so a shader can override a
        // property from an include. The scale and offset vector goes as well: if a texture is
        // redeclared as another type, no stale vector remains, and if it is a texture again, the
        // vector isn't added twice.
        result.Properties.RemoveAll(known => known.Id == property.Id || known.Id == BuiltInIds.PlacementOf(property.Id));
        result.Properties.Add(property);
        if (property.Kind == ShaderPropertyKind.Texture)
            result.Properties.Add(new ShaderProperty(BuiltInIds.PlacementOf(property.Id), ShaderPropertyKind.Vector, new Vector4(1, 1, 0, 0)));
    }

    /// <summary>
    /// Parses an entry such as "instanced color _Tint = 1, 0, 0". Commas, semicolons and the equals
    /// sign only separate, which leaves the type, the name and then the default values.
    /// </summary>
    private static ShaderProperty ReadProperty(string entry, Lines lines)
    {
        var words = entry.Split([' ', '\t', '=', ',', ';'], StringSplitOptions.RemoveEmptyEntries).AsSpan();
        bool instanced = words[0] == "instanced";
        if (instanced) words = words[1..];
        if (words.Length < 2) throw lines.Error("A property needs a type and a name.");

        string kind = words[0], name = words[1];
        int length = 1;
        // For "_Weights[8]", the length is 8 and the name "_Weights". The range up to ^1 leaves
        // out the closing bracket.
        if (name.IndexOf('[') is > 0 and var bracket)
        {
            length = (int)Number(name[(bracket + 1)..^1], lines);
            name = name[..bracket];
        }

        var values = words[2..];
        // A color without values is white, but a vector without values is zero. A texture takes
        // its default from a single extra word, and is "white" otherwise. A buffer or image must
        // have exactly one extra word, its GLSL type or format; if not, it falls through to the
        // error. Textures, buffers and images ignore an array length and "instanced".
        return kind switch
        {
            "float" => new ShaderProperty(name, ShaderPropertyKind.Float, ReadVector(values, lines), length, instanced),
            "int" => new ShaderProperty(name, ShaderPropertyKind.Int, ReadVector(values, lines), length, instanced),
            "vector" => new ShaderProperty(name, ShaderPropertyKind.Vector, ReadVector(values, lines), length, instanced),
            "color" => new ShaderProperty(name, ShaderPropertyKind.Color, values is [] ? Color.White : ReadVector(values, lines), length, instanced),
            "matrix" => new ShaderProperty(name, ShaderPropertyKind.Matrix, default, length, instanced),
            "texture" => new ShaderProperty(name, ShaderPropertyKind.Texture, DefaultTexture: values is [var texture] ? texture : "white"),
            "cube" => new ShaderProperty(name, ShaderPropertyKind.CubeTexture, DefaultTexture: "black"),
            "buffer" when values is [var type] => new ShaderProperty(name, ShaderPropertyKind.Buffer) { CodeType = type },
            "image" when values is [var format] => new ShaderProperty(name, ShaderPropertyKind.Image) { CodeType = format },
            _ => throw lines.Error($"\"{entry}\" is not a valid property. The types are float, int, vector, color, matrix, texture, cube, buffer and image."),
        };
    }

    private static Vector4 ReadVector(ReadOnlySpan<string> words, Lines lines)
    {
        // Missing numbers are 0, except that the fourth is 1 after exactly three: "1, 0, 0"
        // becomes (1, 0, 0, 1), an opaque color, while "0.5" becomes (0.5, 0, 0, 0). Numbers after
        // the fourth are ignored.
        Span<float> numbers = [0, 0, 0, words.Length == 3 ? 1 : 0];
        for (int i = 0; i < Math.Min(4, words.Length); i++) numbers[i] = Number(words[i], lines);
        return new Vector4(numbers);
    }

    // ---- Fixed-function state --------------------------------------------------------------------------------

    private static void ReadState(string[] words, StateRules state, Lines lines)
    {
        // Misspelled items end up here as well, since ReadItems sends whatever it doesn't know to
        // this method.
        if (words.Length < 2) throw lines.Error($"\"{words[0]}\" is unknown here, or has no value.");
        switch (words[0])
        {
            case "blend":
                state.Source = Value<BlendFactor>(words[1], lines);
                state.Target = words.Length > 2 ? Value<BlendFactor>(words[2], lines) : (float)BlendFactor.Zero;
                // Separate factors for alpha are read only if both are given. With fewer words,
                // the alpha factors already in the state stay.
                if (words.Length <= 4) break;
                state.SourceOfAlpha = Value<BlendFactor>(words[3], lines);
                state.TargetOfAlpha = Value<BlendFactor>(words[4], lines);
                break;
            case "blendop":
                state.Blending = Value<BlendOperation>(words[1], lines);
                break;
            case "ztest":
                state.DepthTest = Value<Comparison>(words[1], lines);
                break;
            case "zwrite":
                // Besides "on" and "off", this takes a number or the name of a material property,
                // so that a material can decide.
                state.DepthWrite = words[1] switch { "on" => 1, "off" => 0, _ => Value<Comparison>(words[1], lines) };
                break;
            case "cull":
                state.Cull = Value<CullMode>(words[1], lines);
                break;
            case "offset":
                // Offsets are numbers or property names. The type argument matters only for a word
                // that names a member of the enumeration.
                state.OffsetFactor = Value<Comparison>(words[1], lines);
                state.OffsetUnits = words.Length > 2 ? Value<Comparison>(words[2], lines) : 0;
                break;
            case "colormask":
                // The underscore tells a property name from channel letters, and has to be tested
                // first, because a name may contain the letters r, g, b and a.
                state.ColorMask = words[1].StartsWith('_') ? Value<Comparison>(words[1], lines) : ReadChannels(words[1]);
                break;
            case "stencil":
                ReadStencil(words, state, lines);
                break;
            default:
                throw lines.Error($"\"{words[0]}\" is not known here.");
        }
    }

    private static void ReadStencil(string[] words, StateRules state, Lines lines)
    {
        // The words after "stencil" are pairs of name and value, in any order, as in "stencil
        // reference 1 read 255". The condition i + 1 keeps the value inside the array.
        for (int i = 1; i + 1 < words.Length; i += 2)
        {
            string value = words[i + 1];
            switch (words[i])
            {
                case "reference":
                    state.StencilReference = Value<Comparison>(value, lines);
                    break;
                case "test":
                    state.StencilTest = Value<Comparison>(value, lines);
                    break;
                case "read":
                    state.StencilReadMask = Value<Comparison>(value, lines);
                    break;
                case "write":
                    state.StencilWriteMask = Value<Comparison>(value, lines);
                    break;
                case "pass":
                    state.StencilPass = Value<StencilOperation>(value, lines);
                    break;
                case "fail":
                    state.StencilFail = Value<StencilOperation>(value, lines);
                    break;
                case "depthfail":
                    state.StencilDepthFail = Value<StencilOperation>(value, lines);
                    break;
                default:
                    throw lines.Error($"A stencil has no \"{words[i]}\".");
            }
        }
    }

    private static float ReadChannels(string letters)
    {
        // Red is bit 0 and alpha bit 3, so "rgb" gives 1 + 2 + 4 = 7 and "a" gives 8. Other
        // characters add nothing, so "0" gives an empty mask.
        int mask = 0;
        foreach (char letter in letters)
            if ("rgba".IndexOf(letter) is >= 0 and var bit) mask |= 1 << bit;
        return mask;
    }

    /// <summary>Parses a value of a render state: a number, a name from the enumeration, or the name of a float property of the material.</summary>
    private static StateNumber Value<T>(string word, Lines lines) where T : struct, Enum
    {
        // The name is stored with the number 0 instead of being resolved, since the parser knows
        // no material.
        if (word.StartsWith('_')) return new StateNumber(0, word);
        // TryParse also accepts whole numbers that fit the enumeration's underlying type, so "5"
        // is usually converted here. A fraction like "1.5" fails and goes on to Number.
        if (Enum.TryParse(word, ignoreCase: true, out T named)) return Convert.ToSingle(named, CultureInfo.InvariantCulture);
        return Number(word, lines);
    }

    /// <summary>
    /// The invariant culture keeps the point as decimal separator, whatever the system's language
    /// is.
    /// </summary>
    private static float Number(string word, Lines lines) =>
        float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : throw lines.Error($"\"{word}\" is not a number.");

    // ---- Code ------------------------------------------------------------------------------------------------

    private PassSource Build(string tag, Scope scope)
    {
        // The varyings are written once and declared twice: "vec2 uv;" becomes "out vec2 uv;" in
        // the vertex stage and "in vec2 uv;" in the fragment stage, so the two sides can't differ.
        var vertex = Assemble(scope, "out ", scope.Vertex);
        var fragment = Assemble(scope, "in ", scope.Fragment);
        // Union drops duplicates, so a keyword that both stages name counts once. The pass keeps
        // the scope's state object itself, which is why the scope must be a copy of its own.
        return new PassSource(tag, scope.State, [.. scope.Variants.Union(vertex.Variants).Union(fragment.Variants)], vertex, fragment);
    }

    private StageSource Assemble(Scope scope, string direction, List<CodeLine> body)
    {
        var stage = new StageSource();
        stage.Switches.AddRange(scope.Switches);
        // Remembers the files already added to this stage. It is shared by the common code and the
        // body, so a file included by both appears once, but each stage starts anew.
        var files = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        // Only the text is changed, so the line keeps its file and number for the compiler's
        // messages.
        foreach (var line in scope.Varyings)
            if (!string.IsNullOrWhiteSpace(line.Text)) stage.Add(line with { Text = direction + line.Text.Trim() });
        // The common code goes before the body, because GLSL needs declarations ahead of their
        // use.
        Add(stage, scope.Code, files);
        Add(stage, body, files);
        return stage;
    }

    /// <summary>
    /// Copies code into the stage and acts on the directive lines, which don't reach the GLSL. It
    /// takes no notice of #if, so a directive in a disabled branch counts too.
    /// </summary>
    private void Add(StageSource stage, List<CodeLine> code, HashSet<string> files)
    {
        foreach (var line in code)
        {
            var text = line.Text.AsSpan().Trim();
            if (text.StartsWith("#include"))
            {
                string file = text["#include".Length..].Trim().Trim('"').ToString();
                // A file that was added before is skipped silently. This works like an include
                // guard, and also ends the recursion when files include each other.
                if (files.Add(file)) Add(stage, Include(file, line), files);
            }
            else if (text.StartsWith("variants "))
            {
                stage.Variants.AddRange(text["variants ".Length..].ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            else if (text.StartsWith("switches "))
            {
                stage.Switches.AddRange(text["switches ".Length..].ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            else if (text.StartsWith("global "))
            {
                stage.Globals.Add(GlobalValues.Declare(text["global ".Length..].ToString(), line));
            }
            else
            {
                // The untrimmed line is added; the trimmed text serves only to recognize
                // directives.
                stage.Add(line);
            }
        }
    }

    /// <summary>
    /// Returns the lines of a GLSL include and splits each file once per parser. The cached list is
    /// handed out itself, so callers may read but not change it.
    /// </summary>
    private List<CodeLine> Include(string file, CodeLine from)
    {
        if (included.TryGetValue(file, out var known)) return known;
        string text = include(file) ?? throw new ShaderException($"{from.File}:{from.Number}: There is no file \"{file}\" to include.");
        return included[file] = Lines.Split(file, text);
    }

    /// <summary>
    /// Serves the includes between settings, which need the whole text for a new Lines object. It
    /// bypasses the cache.
    /// </summary>
    private string Include(string file, Lines from) => include(file) ?? throw from.Error($"There is no file \"{file}\" to include.");

    /// <summary>Reads a text line by line, and knows the position for error messages.</summary>
    private sealed class Lines(string file, string text)
    {
        private readonly List<CodeLine> all = Split(file, text);
        /// <summary>
        /// The index of the first unread line. The line read last is therefore at next - 1, which
        /// OpenBlock relies on.
        /// </summary>
        private int next;

        /// <summary>The number of the current line, for error messages.</summary>
        private int current;

        /// <summary>
        /// Unifying the line endings first makes the numbers, which start at 1, agree with an
        /// editor's for files from any system.
        /// </summary>
        public static List<CodeLine> Split(string file, string text)
        {
            var lines = new List<CodeLine>();
            foreach (string line in text.ReplaceLineEndings("\n").Split('\n')) lines.Add(new CodeLine(line, file, lines.Count + 1));
            return lines;
        }

        /// <summary>Returns the next line that isn't empty, without its comment; null at the end.</summary>
        public string? Next()
        {
            while (next < all.Count)
            {
                current = next + 1;
                string line = WithoutComment(all[next++].Text).Trim();
                if (line.Length > 0) return line;
            }

            return null;
        }

        /// <summary>Skips the opening brace of a block, at the end of this line or on the next.</summary>
        public void OpenBlock()
        {
            // Looks back at the line read last, so a line must have been read before. After 'pass
            // "Main" {' nothing is left to do; otherwise the next line with content must be a lone
            // brace.
            if (WithoutComment(all[next - 1].Text).TrimEnd().EndsWith('{')) return;
            if (Next() != "{") throw Error("A block in braces is expected here.");
        }

        /// <summary>Reads the next block in braces, and returns the lines between them.</summary>
        public List<CodeLine> Block()
        {
            OpenBlock();
            var block = new List<CodeLine>();
            // The depth starts at 1 for the brace that OpenBlock consumed. An inner "{" raises it
            // to 2 and its "}" lowers it to 1 again; the line that brings it to 0 ends the block
            // and isn't returned.
            for (int depth = 1; next < all.Count;)
            {
                var line = all[next++];
                // Comments are cut only for counting, so that a brace in one doesn't matter. The
                // block keeps the full lines.
                foreach (char letter in WithoutComment(line.Text)) depth += letter switch { '{' => 1, '}' => -1, _ => 0 };
                if (depth <= 0) return block;
                block.Add(line);
            }

            // The loop doesn't move the current line, so this error points to where the block was
            // opened, not to the end of the file.
            throw Error("A closing brace is missing.");
        }

        /// <summary>Reads the next block in braces, and returns its lines without comments and empty lines.</summary>
        public IEnumerable<string> Entries()
        {
            foreach (var line in Block())
            {
                // Block has already read to the closing brace, so the position is set back for
                // each entry. Because entries are yielded one at a time, an error that the caller
                // raises while handling one names its line; collecting them in a list first would
                // lose that.
                current = line.Number;
                if (WithoutComment(line.Text).Trim() is { Length: > 0 } entry) yield return entry;
            }
        }

        public ShaderException Error(string message) => new($"{file}:{current}: {message}");

        /// <summary>
        /// Cuts at the first "//", even between quotes, so names in settings can't contain it.
        /// </summary>
        private static string WithoutComment(string line) => line.IndexOf("//", StringComparison.Ordinal) is >= 0 and var start ? line[..start] : line;
    }
}
