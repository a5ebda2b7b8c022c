/*
 * Tests the packer from source files to loaded assets: values and references, error messages, the
 * rules in bundles.json, repacking and atlases. A test typically writes sources through
 * PackedGame, calls Pack, and compares the sorted errors, the number of files written or the
 * assets in the opened bundles. Between calls of Pack the temporary folder keeps the output and
 * the packer's record, and the tests of repacking depend on that: they change a source and pack
 * again. Disposing PackedGame unloads the open bundles and destroys the scene objects, so loaded
 * assets must be checked before a test returns.
 */
using Crafts;
using Engine.Graphics;
using Engine.Rendering;
using Mono.Cecil;
using Recipes.Countryside;

namespace Packer.Tests;

public sealed class PackingTests
{
    /// <summary>
    /// Needs a Common.glsl that defines shift when it is packed into a bundle. The test with
    /// ignored and copied shaders provides none, and expects no error about it. _ZWrite is not
    /// among the properties, yet a material can set it.
    /// </summary>
    private const string Shader = """
        include "Common.glsl"
        properties
        {
            texture _MainTex
            color _Color
        }
        pass "UniversalForward"
        {
            zwrite _ZWrite
            vertex
            {
                void main() { gl_Position = vec4(shift(vertexPosition), 1.0); }
            }
            fragment
            {
                out vec4 color;
                void main() { color = _Color; }
            }
        }
        """;

    [Fact]
    public void Packed_assets_keep_their_values_and_references()
    {
        // The sources also use what strict JSON forbids: a comma before a closing brace in
        // bundles.json and a comment in the prefab. Files that match no rule get a bundle of their
        // own, named after their path.
        using var game = new PackedGame(
            ("bundles.json", """{ "shader/**": "shader/lib/**", }"""),
            ("shader/RV/Plain.shader", Shader),
            ("shader/RV/Common.glsl", "code\n{\nvec3 shift(vec3 at) { return at; }\n}\n"),
            ("look/wood.mat", """{ "shader": "RV/Plain", "_Color": "#FF0000", "_ZWrite": 0, "_MainTex": { "texture": "./wood.png", "scale": 2 }, "queue": 2450 }"""),
            ("look/pictures.json", """{ "*.png": { "sprite": true, "readable": true, "filter": "point" } }"""),
            ("props/lamp.prefab", """
                {
                  // The light is where the bulb is.
                  "layer": 7, "tag": "lamp",
                  "components": { "MeshRenderer": { "SharedMaterials": ["look/wood.mat"] } },
                  "children": [{ "name": "Bulb", "position": [0, 2, 0], "components": { "Light": { "Range": 5, "Kind": "Point" } } }]
                }
                """),
            ("level/town.scene", """
                {
                  "objects": [
                    { "name": "First", "template": "props/lamp.prefab", "rotation": 90, "components": { "MeshRenderer": { "SortingOrder": 3 } } },
                    { "template": "props/lamp.prefab", "scale": 2 }
                  ]
                }
                """));
        game.Write("look/wood.png", Picture(2, 1));

        Assert.Empty(game.Pack());
        // Open follows the manifest and opens the bundles with the prefab's material, shader and
        // picture first.
        game.Open("level/town.scene.bundle");
        var roots = SceneLoader.Load("town")!.Roots;
        // The second object has no name of its own and takes that of its template, which is the
        // file name because lamp.prefab sets none.
        Assert.Equal(["First", "lamp"], roots.Select(root => root.Name));
        // A single number as rotation turns about the vertical axis: 90 degrees bring the forward
        // direction from Z to X.
        Assert.Equal(Vector3.UnitX.X, roots[0].Transform.Forward.X, 5);
        // Position is in world space: the bulb's height of 2 in the prefab times the object's
        // scale of 2 gives 4.
        Assert.Equal((7, "lamp", new Vector3(0, 4, 0)), (roots[1].Layer, roots[1].Tag, roots[1].Transform.Find("Bulb")!.Position));
        Assert.Equal((5, LightKind.Point), (roots[1].GetComponentInChildren<Light>()!.Range, roots[1].GetComponentInChildren<Light>()!.Kind));

        var material = roots[0].GetComponent<MeshRenderer>()!.SharedMaterial!;
        // Both lamps must refer to one loaded material, not to a copy for each object.
        Assert.Same(material, roots[1].GetComponent<MeshRenderer>()!.SharedMaterial);
        Assert.Equal(("wood", "RV/Plain", Color.Red, 2450), (material.Name, material.Shader.Name, material.Color, material.RenderQueue));
        Assert.Equal((0, new Vector2(2)), (material.GetFloat("_ZWrite"), material.MainTextureScale));
        var texture = (Texture2D)material.MainTexture!;
        // Column 0 of the picture is green and column 1 blue, so this pixel would also show a
        // mirrored image.
        Assert.Equal((2, 1, TextureFilter.Point, Color.Blue), (texture.Width, texture.Height, texture.Filter, texture.GetPixel(1, 0)));
        // The sprite and the material come from different bundles but must share one texture;
        // packing the picture into both would give two.
        Assert.Same(texture, AssetStore.FindBundle("look/wood.png.bundle")!.Load<Sprite>("wood")!.Texture);
    }

    [Fact]
    public void All_errors_are_reported_in_one_run_with_file_object_and_field()
    {
        // good.txt and list.asset are valid by themselves. They serve as references of the wrong
        // type, and good.txt also shows that a sound file is packed while others have errors.
        using var game = new PackedGame(
            ("good.txt", "fine"),
            ("list.asset", """{ "type": "ShaderVariants" }"""),
            ("broken.prefab", "{ \"name\": \n }"),
            ("lamp.prefab", """
                {
                  "name": "Lamp", "layr": 3,
                  "components": {
                    "Light": { "Intensty": 1, "Kind": "Sunny", "Range": "far", "Color": "#12" },
                    "Lightt": {},
                    "MeshRenderer": { "Mesh": "good.txt", "SharedMaterials": ["none.mat"] },
                    "SkinnedMeshRenderer": { "RootBone": "Hips" },
                    "Animator": { "Controller": "list.asset" },
                    "ParticleSystem": { "StartColor": { "colors": [[]] }, "SizeOverLife": { "before": "Loop" } }
                  }
                }
                """));
        Assert.Equal(
            [
                "broken.prefab: line 2: '}' is an invalid start of a value.",
                "lamp.prefab: Lamp: Animator: Controller: list.asset contains ShaderVariants, but AnimatorController is needed.",
                "lamp.prefab: Lamp: Light: Color: \"#12\" is no colour like \"#FFCC00\".",
                "lamp.prefab: Lamp: Light: Intensty: Light has no such field; did you mean Intensity?",
                "lamp.prefab: Lamp: Light: Kind: LightKind has no Sunny; it has Spot, Directional, Point.",
                "lamp.prefab: Lamp: Light: Range: \"far\" is no number that fits.",
                "lamp.prefab: Lamp: MeshRenderer: Mesh: good.txt is no Mesh.",
                "lamp.prefab: Lamp: MeshRenderer: SharedMaterials: [0]: there is no file none.mat.",
                "lamp.prefab: Lamp: ParticleSystem: SizeOverLife: { \"before\": \"Loop\" } is no AnimationCurve.",
                "lamp.prefab: Lamp: ParticleSystem: StartColor: { \"colors\": [[]] } is no Gradient.",
                "lamp.prefab: Lamp: SkinnedMeshRenderer: RootBone: there is no Transform at \"Hips\".",
                "lamp.prefab: Lamp: components: there is no Component called Lightt; did you mean Light?",
                "lamp.prefab: Lamp: layr: an object has no such field; did you mean layer?",
            ],
            game.Pack());
        Assert.Equal("fine", game.Open("good.txt.bundle").Load<TextAsset>("good")!.Text);

        // Errors must vanish together with their causes, whether a file is deleted or rewritten.
        // An empty object is a valid prefab.
        game.Delete("broken.prefab");
        game.Write("lamp.prefab", "{}");
        Assert.Empty(game.Pack());
    }

    /// <summary>
    /// The cases cover wrong types, numbers out of range, null, and files whose content belongs to
    /// another format. 1e99, for instance, is valid JSON but exceeds the largest float, about
    /// 3.4e38. Some messages continue with text from a library, so only their start is given.
    /// </summary>
    [Theory]
    [InlineData("paint.mat", """{ "shader": "Engine/Lit", "_Color": "#12" }""", "_Color: \"#12\" is no colour like \"#FFCC00\".")]
    [InlineData("song.sound", """{ "recipe": "Tune", "chords": ["C", 7] }""", "Tune: chords: [1]: 7 is no text.")]
    [InlineData("song.sound", """{ "recipe": "Tune", "chords": ["C", ""] }""", "Tune: \"\" is no chord.")]
    [InlineData("bar.texture", """{ "recipe": "Pill", "width": 0, "height": -8 }""", "Pill: height: -8 is no value that fits.")]
    [InlineData("hills.texture", """{ "recipe": "HillLine", "trees": 0 }""", "HillLine: trees: 0 is no value that fits.")]
    [InlineData("song.sound", """{ "recipe": "Tune", "chords": null }""", "Tune: chords: null is no value that fits.")]
    [InlineData("rock.mesh", """{ "recipe": "Rock", "size": 1e99 }""", "Rock: size: 1e99 is no number that fits.")]
    [InlineData("wave.anim", """{ "parts": { "Hand": [] } }""", "Hand: The requested operation requires an element of type 'Object'")]
    [InlineData("nod.anim", """{ "parts": { "Head": { "scale": [null] } } }""", "Head: scale: it takes a list of keys in order of time")]
    [InlineData("bell.ogg", "RIFF", "it is no Vorbis file, or damaged.")]
    [InlineData("bell.wav", "OggS", "This is not a WAV file.")]
    [InlineData("leaf.gltf", """{ "asset": { "version": "2.0" }, "buffers": [{ "byteLength": 42, "uri": "leaf.bin" }] }""", "it is no model, or damaged: there is no file leaf.bin.")]
    [InlineData("yard.scene", """{ "objects": ["lamp.prefab"] }""", "\"lamp.prefab\" is no GameObject.")]
    public void An_invalid_value_or_damaged_file_is_reported_as_a_single_error_without_a_stack_trace(string file, string content, string error)
    {
        using var game = new PackedGame((file, content));
        // Single also fails if one mistake leads to further errors, for example in the recipe that
        // receives the bad value.
        string reported = Assert.Single(game.Pack());
        Assert.StartsWith($"{file}: {error}", reported);
        // A stack trace would span several lines, and so would an exception text passed on
        // unchanged with line breaks.
        Assert.DoesNotContain('\n', reported);
    }

    [Fact]
    public void An_invalid_value_in_a_file_that_a_recipe_reads_is_reported_without_a_stack_trace()
    {
        // The number 5 stands where the recipe reads an array. The plan is ignored by the rules
        // and so not packed itself, but recipes can still read it.
        using var game = new PackedGame(
            ("bundles.json", """{ "*.land": "ignore" }"""), ("flat.land", """{ "heights": [[0, 4, 0], [20, 4, 0], [0, 4, 20]] }"""), ("evening.txt", """{ "lanterns": 5 }"""),
            ("lamps.prefab", """{ "template": { "recipe": "Lanterns", "plan": "flat.land", "evening": "evening.txt" } }"""));
        string reported = Assert.Single(game.Pack());
        // The error is filed under the prefab that uses the recipe, not under evening.txt, which
        // is a valid text asset.
        Assert.StartsWith("lamps.prefab: lamps: Lanterns: The requested operation requires an element of type 'Array'", reported);
        Assert.DoesNotContain('\n', reported);
    }

    [Fact]
    public void Rules_in_bundles_json_decide_how_files_are_packed()
    {
        // The four rules give four outcomes: a zip archive, plain copies, a bundle outside of the
        // bundles folder, and nothing. The part of the path before ** is dropped, so raw/a.dat
        // becomes a.dat.
        using var game = new PackedGame(
            ("bundles.json", """{ "scripts/**": "lua.zip", "raw/**": "copy", "resources/**": "built-in", "*.md": "ignore" }"""),
            ("scripts/main.lua", "print(1)"), ("raw/a.dat", "a"), ("resources/Data/words.txt", "hello"), ("notes.md", ""));
        Assert.Empty(game.Pack());
        Assert.Equal((true, true, true), (File.Exists(game.PathOf("lua.zip")), File.Exists(game.PathOf("a.dat")), File.Exists(game.PathOf("built-in.bundle"))));
        using var scripts = System.IO.Compression.ZipFile.OpenRead(game.PathOf("lua.zip"));
        // Order matters here: the packer adds its list after the scripts, and the next lines read
        // it as entry 1.
        Assert.Equal(["main.lua", "lua_files.json"], scripts.Entries.Select(entry => entry.FullName));
        using var list = new StreamReader(scripts.Entries[1].Open());
        // The list names the script but not itself. The size is in bytes: print(1) has 8.
        Assert.Equal("""{"main.lua":{"md5":"186bdbe41e79ea696410ba0a9e8d2762","size":8}}""", list.ReadToEnd());
    }

    [Fact]
    public void Invalid_layer_numbers_duplicate_packed_paths_and_references_to_files_outside_of_bundles_are_reported()
    {
        // JSON below scripts becomes Lua, so cfg.json and cfg.lua both claim cfg.lua. The two copy
        // rules drop their folders, so both a.dat files claim one path. Materials name shaders
        // without a folder or extension.
        using var game = new PackedGame(
            ("bundles.json", """{ "scripts/**": "lua.zip", "raw/**": "copy", "more/**": "copy", "drafts/**": "ignore", "shaders/**": "copy" }"""),
            ("layers.json", """{ "Water": 4, "Far": 32 }"""),
            ("scripts/cfg.json", "{}"), ("scripts/cfg.lua", "return {}"), ("raw/a.dat", "a"), ("more/a.dat", "b"), ("raw/res_files.json", "{}"),
            ("drafts/Sketch.shader", Shader), ("shaders/Plain.shader", Shader),
            ("one.mat", """{ "shader": "Sketch" }"""), ("two.mat", """{ "shader": "Plain" }"""));
        // A clash is reported once, under the path that sorts later, and names the other file.
        string[] errors =
        [
            "layers.json: Far: a layer is a number from 0 to 31.",
            "one.mat: shader: drafts/Sketch.shader does not go into a bundle, so nothing can refer to it.",
            "raw/a.dat: more/a.dat is packed as a.dat too.",
            "raw/res_files.json: the packer creates another res_files.json.",
            "scripts/cfg.lua: scripts/cfg.json is packed as cfg.lua too.",
            "two.mat: shader: shaders/Plain.shader does not go into a bundle, so nothing can refer to it.",
        ];
        Assert.Equal(errors, game.Pack());
        // Nothing has changed since the first run, but a run without changes must not hide errors
        // that remain.
        Assert.Equal(errors, game.Pack());
    }

    [Fact]
    public void Packing_again_updates_only_the_bundles_whose_sources_were_changed_or_deleted()
    {
        // whole.prefab uses part.prefab as a template, while other.prefab is independent. Together
        // they show which bundles a change reaches.
        using var game = new PackedGame(
            ("bundles.json", """{ "scripts/**": "lua.zip", "raw/**": "copy", "resources/**": "built-in" }"""),
            ("scripts/main.lua", "print(1)"), ("raw/a.dat", "a"), ("resources/Data/words.txt", "hello"),
            ("part.prefab", "{}"), ("whole.prefab", """{ "children": [{ "template": "part.prefab" }] }"""), ("other.prefab", "{}"));
        Assert.Empty(game.Pack());
        game.Pack();
        // Written holds the count of the latest run only. With unchanged sources not even the
        // manifest may be written again.
        Assert.Equal(0, game.Written);

        // The part, the template that contains it, the manifest and the list of bundles.
        game.Write("part.prefab", """{ "tag": "new" }""");
        game.Pack();
        Assert.Equal(4, game.Written);
        // The template's tag is stored within the bundle of whole.prefab, which would keep the old
        // value if only part.prefab were repacked.
        Assert.Equal("new", game.Open("whole.prefab.bundle").Load<GameObject>("whole")!.Transform.GetChild(0).Tag);

        game.Delete("other.prefab");
        game.Pack();
        // Deleting a source must remove its bundle too, or the game could still load the asset.
        Assert.False(File.Exists(game.PathOf("bundles/other.prefab.bundle")));
    }

    [Fact]
    public void Packed_files_are_kept_while_their_sources_have_errors()
    {
        (string Path, string Content)[] sources =
        [
            ("bundles.json", """{ "scripts/**": "lua.zip", "raw/**": "copy", "more/**": "copy", "*.land": "ignore" }"""),
            ("layers.json", """{ "Water": 4, "Ground": 10, "AirWall": 16 }"""),
            ("flat.land", """{ "size": 20, "margin": 0, "heights": [[0, 4, 0], [20, 4, 0], [0, 4, 20]] }"""),
            ("field.scene", """
                {
                  "land": "flat.land", "footholds": "land/field.heights",
                  "objects": [{ "name": "Land", "template": { "recipe": "Land", "plan": "flat.land" } }, { "components": { "NavigationSurface": {} } }]
                }
                """),
            ("hill.prefab", """{ "template": { "recipe": "Land", "plan": "flat.land" } }"""),
            ("shade.mat", """{ "shader": "Engine/Lit" }"""),
            ("lamp.prefab", """{ "components": { "MeshRenderer": { "SharedMaterials": ["shade.mat"] } } }"""),
            ("scripts/main.lua", "print(1)"), ("scripts/game.proto", """syntax = "proto3"; message Give { int32 id = 1; }"""), ("raw/a.dat", "a"),
        ];
        // The sources cover bundles, a zip archive, a copied file and the footholds that the scene
        // writes as a separate file. They stay in an array so that single files, and finally the
        // whole set, can be restored.
        using var game = new PackedGame(sources);
        Assert.Empty(game.Pack());
        // Everything below is compared with this snapshot, which maps paths to contents. It
        // therefore detects missing and additional files as well as changed ones.
        var packed = game.ReadPacked();
        Assert.Contains("land/field.heights", packed);

        // Two bundles use this file.
        game.Write("flat.land", "{");
        // The broken plan must give one error, not one for each bundle that depends on it.
        Assert.StartsWith("flat.land: line 1: ", Assert.Single(game.Pack()));
        Assert.Equal(packed, game.ReadPacked());
        game.Write("flat.land", sources.Single(static file => file.Path == "flat.land").Content);

        // Four sources change at once and four errors are expected. The new more/a.dat is valid by
        // itself but claims the same packed path as raw/a.dat.
        game.Write("field.scene", "{}");
        game.Write("lamp.prefab", "{");
        game.Write("scripts/main.lua", "if");
        game.Write("more/a.dat", "b");
        string[] errors = game.Pack();
        Assert.Equal(4, errors.Length);
        Assert.Equal(packed, game.ReadPacked());
        // The second run starts from a failed one. It must report the same errors again and still
        // not touch the older output.
        Assert.Equal(errors, game.Pack());
        Assert.Equal(packed, game.ReadPacked());

        // The script is valid again but the protocol is not, so the count stays at 4 and lua.zip
        // must be kept for a different reason.
        game.Write("scripts/main.lua", "print(1)");
        game.Write("scripts/game.proto", "message");
        Assert.Equal(4, game.Pack().Length);
        Assert.Equal(packed, game.ReadPacked());

        game.Write("bundles.json", "{ \"scripts/**\"");
        // Without readable rules the packer can't tell where files go. It reports only this error,
        // although the other broken sources are still there, and must not take the packed files
        // for leftovers.
        Assert.StartsWith("bundles.json: line 1: ", Assert.Single(game.Pack()));
        Assert.Equal(packed, game.ReadPacked());

        // This file is not among the sources, so writing them back would leave the clash over
        // a.dat in place.
        game.Delete("more/a.dat");
        foreach (var (path, content) in sources) game.Write(path, content);
        Assert.Empty(game.Pack());
        // After all those failed runs the output must equal the first one byte for byte.
        Assert.Equal(packed, game.ReadPacked());
    }

    [Fact]
    public void Files_written_by_an_interrupted_run_are_packed_again_or_deleted()
    {
        using var game = new PackedGame(("bundles.json", """{ "raw/**": "copy" }"""), ("raw/a.dat", "a"), ("words.txt", "hello"));
        Assert.Empty(game.Pack());
        var packed = game.ReadPacked();

        // Opens the same output folder from a second thread to show that it has to wait. As a
        // background thread it can't keep the process alive if it never gets the folder.
        var other = new Thread(() => new PackedFolder(game.PathOf("")).Dispose()) { IsBackground = true };
        using (var interrupted = new PackedFolder(game.PathOf("")))
        {
            // Imitates a run that stops halfway: two packed files are replaced, one has no source,
            // and below a temporary file is left half written. The sources stay as they were, so
            // comparing sources alone would not reveal the damage.
            foreach (string file in (string[])["a.dat", "new.dat", "bundles/words.txt.bundle"]) interrupted.Write(interrupted.PathOf(file), "newer"u8.ToArray());
            File.WriteAllText(game.PathOf("a.dat.0123.new"), "half");
            other.Start();
            // The thread must still be waiting after 100 ms, because the first PackedFolder is
            // open until the end of this block.
            Assert.False(other.Join(100));
        }

        // Returns once the second PackedFolder has been opened and closed, which shows that
        // disposing the first one released the folder.
        other.Join();
        Assert.Empty(game.Pack());
        // Equality covers both outcomes: a.dat and the bundle are packed again, and new.dat and
        // the temporary file are gone.
        Assert.Equal(packed, game.ReadPacked());
    }

    [Fact]
    public void Next_run_reports_unfixed_errors_and_references_to_deleted_files()
    {
        // The protocol uses a message Item that is defined nowhere. The lamp is valid until its
        // material is deleted.
        using var game = new PackedGame(
            ("bundles.json", """{ "scripts/**": "lua.zip" }"""), ("scripts/game.proto", """syntax = "proto3"; message Give { Item item = 1; }"""),
            ("shade.mat", """{ "shader": "Engine/Lit" }"""), ("lamp.prefab", """{ "components": { "MeshRenderer": { "SharedMaterials": ["shade.mat"] } } }"""));
        Assert.StartsWith("scripts/game.proto: ", Assert.Single(game.Pack()));

        game.Delete("shade.mat");
        // Neither the lamp nor the protocol has changed since the last run. The lamp must be
        // checked again because of the deleted file, and the protocol's error must be repeated.
        string[] errors = game.Pack();
        Assert.Equal("lamp.prefab: lamp: MeshRenderer: SharedMaterials: [0]: there is no file shade.mat.", errors[0]);
        Assert.StartsWith("scripts/game.proto: ", Assert.Single(errors[1..]));
    }

    [Fact]
    public void Changed_code_of_a_recipe_repacks_only_the_assets_that_it_generates_with_the_same_result_as_a_full_repack()
    {
        using var game = new PackedGame(("rock.mesh", """{ "recipe": "Rock" }"""), ("mote.texture", """{ "recipe": "Mote" }"""), ("plain.txt", ""));
        Assert.Empty(game.Pack());

        // Edits a copy beside the packed folder, since the other tests pack with the same
        // Recipes.dll.
        string changed = game.PathOf("../Changed.dll");
        using (var module = ModuleDefinition.ReadModule(game.Recipes))
        {
            module.Assembly.Name.Name = "Changed";
            var rock = module.GetType(typeof(Rock).FullName);
            // Doubles a number that the constructor of Rock sets. Single makes the test fail if
            // Rock gets a second constructor or its constructor has no 0.7, or more than one;
            // adjust this line together with Rock.
            rock.Methods.Single(static method => method.IsConstructor).Body.Instructions.Single(static line => line.Operand is 0.7f).Operand = 1.4f;
            module.Write(changed);
        }

        // The rock, the manifest and the list of bundles.
        game.Recipes = changed;
        Assert.Empty(game.Pack());
        // The mote comes from the same assembly but its code is unchanged. It must not be written,
        // so comparing whole assemblies would be too coarse.
        Assert.Equal(3, game.Written);
        var packed = game.ReadPacked();

        // Without its record the packer can't know what is up to date and writes all five files:
        // three bundles, the manifest and the list. Equal content then shows that the partial run
        // missed nothing.
        File.Delete(game.PathOf("../packed.record"));
        Assert.Empty(game.Pack());
        Assert.Equal(5, game.Written);
        Assert.Equal(packed, game.ReadPacked());
    }

    [Fact]
    public void Unknown_field_set_by_the_code_of_a_recipe_is_reported()
    {
        using var game = new PackedGame(("smoke.scene", """{ "objects": [{ "template": { "recipe": "MisspeltSmoke" } }] }"""));
        // Takes the recipes from this test assembly, where the packer finds MisspeltSmoke by its
        // class name.
        game.Recipes = typeof(MisspeltSmoke).Assembly.Location;
        Assert.Equal(["smoke.scene: GameObject: MisspeltSmoke: ParticleShape stores no Radios."], game.Pack());
    }

    [Fact]
    public void Errors_in_scripts_and_JSON_tables_are_reported_and_Lua_can_load_the_packed_files()
    {
        using var game = new PackedGame(
            ("scripts/cfg/items.json", """{ "sword": { "name": "a \"sharp\"\none", "harm": [1.5, -2] },, }"""),
            ("bundles.json", """{ "scripts/**": "lua.zip" }"""), ("scripts/main.lua", "print(1)\nif"),
            ("scripts/protocol/game.proto", """syntax = "proto3"; import "item.proto"; message Give { Item item = 1; }"""),
            ("scripts/protocol/item.proto", """syntax = "proto3"; message Item { int32 id = 1; }"""));
        string[] errors = game.Pack();
        Assert.StartsWith("scripts/cfg/items.json: line 1: ", errors[0]);
        // The rest of the list must be this one error, so the two valid protocols add none.
        Assert.Equal(["scripts/main.lua:2: unexpected symbol near <eof>"], errors[1..]);
        // The errors are also stored one per line in packed.mistakes beside the output folder. A
        // run without errors deletes that file, as checked below.
        Assert.Equal(errors, File.ReadAllLines($"{game.PathOf("")}.mistakes"));

        game.Write("scripts/cfg/items.json", """{ "sword": { "name": "a \"sharp\"\none", "harm": [1.5, -2] }, }""");
        // The script loads only game.pb but encodes an Item too, so the packed protocol must
        // include what it imports.
        game.Write("scripts/main.lua", """
            local pb = require 'pb'
            pb.loadfile('protocol/game.pb')
            local sword = require 'cfg.items'.sword
            return #pb.encode('Give', { item = { id = 5 } }), sword.harm[2], sword.name
            """);
        Assert.Empty(game.Pack());
        Assert.False(File.Exists($"{game.PathOf("")}.mistakes"));
        System.IO.Compression.ZipFile.ExtractToDirectory(game.PathOf("lua.zip"), game.PathOf("lua"));
        using var lua = new Scripting.LuaState();
        lua.AddSearchPath(game.PathOf("lua"));
        // The message takes 4 bytes: tag and length of item, then tag and value of id. Lua counts
        // from 1, so harm[2] is -2, which must arrive as an integer. The name shows that quotes
        // and line breaks survive the conversion to Lua.
        Assert.Equal([4L, -2L, "a \"sharp\"\none"], lua.DoFile("main"));
    }

    [Fact]
    public void The_placeholder_of_a_referenced_sound_can_be_garbage_collected_without_an_exception()
    {
        // The sound and the bank go into separate bundles, so the bank is packed with a reference
        // to a sound that lies elsewhere.
        using var game = new PackedGame(
            ("bell.sound", """{ "recipe": "Bell", "fall": 0.1 }"""),
            ("bank.asset", """{ "type": "SoundBank", "events": [{ "path": "event:/Bell", "choices": [{ "clips": ["bell.sound"] }] }] }"""));
        Assert.Empty(game.Pack());

        // An exception in a finalizer ends the process.
        GC.Collect();
        // Waits so that a failing finalizer ends the process here and not during some later test.
        GC.WaitForPendingFinalizers();
    }

    [Fact]
    public void Atlas_combines_images_and_finds_sprites_by_name()
    {
        // {1} stands for what the star matched, here common. The atlas file matches both rules and
        // the first one counts. The images are ignored as files of their own but still get into
        // the atlas.
        using var game = new PackedGame(
            ("bundles.json", """{ "gui/*.atlas": "gui/{1}", "gui/**": "ignore" }"""),
            ("gui/common.atlas", """{ "pictures": "common/*.png" }"""),
            ("gui/pictures.json", """{ "wide*": { "border": [1, 2, 3, 4] } }"""));
        game.Write("gui/common/wide.png", Picture(9, 1));
        game.Write("gui/common/small.png", Picture(2, 1));
        game.Write("gui/common/tall.png", Picture(1, 5));
        Assert.Empty(game.Pack());

        var bundle = game.Open("gui/common.bundle");
        var atlas = bundle.Load<SpriteAtlas>("common")!;
        // Names are found regardless of case, and the atlas returns the same sprite that the
        // bundle contains under that name.
        Assert.Equal((3, bundle.Load<Sprite>("wide")), (atlas.Count, atlas.Get("WIDE")));
        Assert.Equal(new Vector4(1, 2, 3, 4), atlas.Get("wide")!.Border);
        foreach (var sprite in atlas.Sprites)
        {
            var texture = (Texture2D)sprite.Texture;
            // The first column of the pictures is green, so this fails if an area starts too far
            // to the right or in another image.
            Assert.Equal(Color.Green, texture.GetPixel((int)sprite.Area.X, (int)sprite.Area.Y));
            // The pixel to the right of a sprite must be empty, or filtering could mix in its
            // neighbour. A sprite that ends at the edge of the atlas has no such pixel.
            if (sprite.Area.XMax < texture.Width) Assert.Equal(Color.Clear, texture.GetPixel((int)sprite.Area.XMax, (int)sprite.Area.Y));
        }
    }

    [Fact]
    public void An_atlas_image_divided_into_0_sprites_is_an_error()
    {
        using var game = new PackedGame(
            ("bundles.json", """{ "gui/*.atlas": "gui/{1}", "gui/**": "ignore" }"""),
            ("gui/emoji.atlas", """{ "pictures": "*.texture" }"""), ("gui/smile.texture", """{ "recipe": "Mote" }"""),
            ("gui/pictures.json", """{ "*": { "moments": 0 } }"""));
        // The error names the file and pattern with the setting, not the image to which it
        // applies, and the atlas adds no second error.
        Assert.Equal(["gui/pictures.json: *: moments: 0 is no value that fits."], game.Pack());
    }

    [Fact]
    public void Images_generated_by_equal_recipes_get_separate_areas_in_an_atlas()
    {
        // Both files get exactly this text. If equal recipes were reduced to one image, the two
        // names could end up with the same area.
        const string recipe = """{ "recipe": "Pill", "width": 8, "height": 4 }""";
        using var game = new PackedGame(
            ("bundles.json", """{ "gui/*.atlas": "gui/{1}", "gui/**": "ignore" }"""),
            ("gui/bars.atlas", """{ "pictures": "bars/*.texture" }"""),
            ("gui/bars/health.texture", recipe),
            ("gui/bars/mana.texture", recipe));
        Assert.Empty(game.Pack());

        var atlas = game.Open("gui/bars.bundle").Load<SpriteAtlas>("bars")!;
        Assert.NotEqual(atlas.Get("health")!.Area, atlas.Get("mana")!.Area);
    }

    /// <summary>Creates a PNG image whose first column is green and the rest blue.</summary>
    private static byte[] Picture(int width, int height)
    {
        var texture = new Texture2D(width, height);
        // i counts row by row: the remainder is the column and the quotient the row. A picture of
        // width 1 is therefore entirely green.
        for (int i = 0; i < width * height; i++) texture.SetPixel(i % width, i / width, i % width == 0 ? Color.Green : Color.Blue);
        return texture.EncodePng();
    }
}

/// <summary>
/// A recipe with a deliberate mistake, for the test of unknown fields. It compiles because fields
/// are given by name, so the misspelling only shows when the recipe runs.
/// </summary>
public sealed class MisspeltSmoke : Recipe<GameObject>
{
    protected override GameObject Build(RecipeContext context)
    {
        var smoke = context.CreateObject("Smoke");
        // Shape itself exists. The wrong name is one level deeper, so the error must name
        // ParticleShape and not ParticleSystem.
        context.AddComponent(smoke, "ParticleSystem", ("Shape", new Dictionary<string, object?> { ["Radios"] = 2f }));
        return smoke;
    }
}
