/*
 * Checks that a running game can be patched to behave like its changed source, and that changes
 * which can't be patched are refused with a reason. Each row of Changes holds both versions in one
 * text, and Side extracts one of them for CompiledGame, which compiles both and loads the released
 * one. The first test compares the outputs of Run before the patch, with it and after its removal.
 * The second makes a patch from changes that must be refused and reads the reasons.
 */
namespace Remendo.Tests;

/// <summary>
/// A new row needs a Run whose text differs between the two versions. In the closure row, the
/// released game returns "3,6,9" and "2,3", the changed one "3,6,9" and "-1,0". In the iterator
/// row, the finally block raises n from 3 to 4, so "a0a1a2" becomes "b0b1b2b3".
/// </summary>
public sealed class PatchTests
{
    /// <summary>Source code with changes of the form "{-released→changed-}".</summary>
    public static TheoryData<string, string> Changes => new()
    {
        { "a changed closure beside an unchanged one", """
            public static string Run() { int n = 3; return Join([1, 2, 3], x => x * n) + Join([1, 2], x => x {-+ 1→- 2-}); }
            static string Join(int[] all, Func<int, int> f) => string.Join(",", all.Select(f));
            """ },
        { "an iterator with a finally block", """
            public static string Run() => string.Concat(Steps(3));
            static IEnumerable<string> Steps(int n) { for (int i = 0; i < n; i++) { try { yield return "{-a→b-}" + i; } finally { n += i == 0 ? {-0→1-} : 0; } } }
            """ },
        { "an async method", """
            public static string Run() => Count(4).Result;
            static async Task<string> Count(int n) { int sum = 0; for (int i = 0; i < n; i++) { await Task.Yield(); sum += {-i→i * i-}; } return sum.ToString(); }
            """ },
        { "generic methods of generic classes, with type constraints", """
            class Box<T>(T value) where T : IComparable<T> { public string With<U>(U other) where U : notnull { var all = new List<object> { value, other, Comparer<T>.Default.Compare(value, value), new Box<T>(value).GetType().Name }; return {-$"{value}"→$"{string.Join("+", all)} {typeof(T).Name} {typeof(U).Name}"-}; } }
            public static string Run() => new Box<int>(1).With("x") + new Box<string>("a").With(2.5) + new Box<string>("b").With(new object() is null);
            """ },
        { "a struct method that changes its fields", """
            struct Counter { public int Value; public void Step(in int by, out int old) { old = Value; Value += by {-→* 2-}; } }
            public static string Run() { var c = new Counter(); c.Step(3, out int a); c.Step(3, out int b); return $"{a} {b} {c.Value}"; }
            """ },
        { "new fields, also of existing objects", """
            class Lamp { public string Name = "l"; {-→int light = 5; static List<int> all = [7]; static int made;-} public string Tell() { {-return Name;→light++; made++; all.Add(light); return $"{Name}{light} {made} {string.Join(",", all)}";-} } }
            static Lamp old = new();
            public static string Run() => old.Tell() + old.Tell() + new Lamp().Tell();
            """ },
        { "new fields between old ones, with initial values of all kinds", """
            class Lamp { {-→volatile int light = DateTime.Now.Year > 2000 ? 7 : 8; List<string> parts = ["x", "y"]; Func<int> get = delegate { return 4; };-} public Func<int> Old = () => 3; public string Tell() => {-""→$"{light++} {light} {string.Join(",", parts)} {get()}"-} + Old(); }
            static string[] names = ["o", "p"]; {-→static List<int> more = [3, 4, 5]; static string[] fresh = ["a", "b"];-} static List<int> numbers = [1, 2];
            {-→static string word = Environment.GetEnvironmentVariable("nobody") ?? "w"; static Func<int, int> twice = x => x * 2; static volatile string nothing = null;-} static Func<int, int> plus = x => x + 1;
            static Lamp old = new();
            public static string Run() => string.Join(",", names) + string.Join(",", numbers) + plus(1) + old.Tell() + new Lamp().Tell() {-→+ string.Join(",", fresh) + string.Join(",", more) + word + twice(4) + (nothing ??= "n")-};
            """ },
        { "new records, with attributes and serialization", """
            {-→record Base(string Name); [Flags] enum Ways { None, Left = 1, Right = 2 }
            record Note(string Name, [property: JsonPropertyName("n")] int Count = 3) : Base(Name) { private int hidden = 2; public Ways To { get; init; } public int Twice => (Count * 2) + hidden; }-}
            public static string Run() => {-""→JsonSerializer.Serialize(new Note("a", 2)) + JsonSerializer.Deserialize<Note>("{\"Name\":\"b\",\"To\":3}") + JsonSerializer.Serialize(new { A = 1, B = new { C = "x" } }) + typeof(Note).Name-};
            """ },
        { "new classes, methods and constants", """
            {-→interface IVoice { string Say(string what); } abstract class Animal : IVoice { protected int[] numbers = [3, 1, 4, 1, 5]; public abstract string Say(string what); }
            sealed class Cat(string name) : Animal { public override string Say(string what) => name + what + numbers.Sum(); }
            enum Colour : byte { Red, Grey = 200 } const string Mark = "!";
            static string Ask(IVoice voice) => voice.Say("?") + Sort("three") + Colour.Grey + Mark + voice.Say("-") + "/" + Count(voice, "a", "b", "c") + (int)"xy"u8[1];
            static int Count(params ReadOnlySpan<object> all) => all.Length;
            static int Sort(string word) => word switch { "one" => 1, "two" => 2, "three" => 3, "four" => 4, "five" => 5, "six" => 6, "seven" => 7, _ => 0 };-}
            public static string Run() => {-""→Ask(new Cat("c")) + Local(2)-};
            {-→static string Local(int n) { return Inner(n); string Inner(int m) => m > 0 ? "i" + Inner(m - 1) : ""; }-}
            """ },
        { "calls of private members and of a base method", """
            class Base { protected virtual string Name() => "base"; }
            class Derived : Base { private int secret = 4; protected override string Name() => "derived"; public string Tell() => {-Name()→base.Name() + secret-}; }
            public static string Run() => new Derived().Tell();
            """ },
        { "jumps and exception handlers of all kinds", """
            static string Try(int n)
            {
                string text = "";
                for (long i = 0; i < n; i++)
                {
                    try { switch (i) { case 0: text += "a"; break; case 1: throw new ArgumentException("b"); case 2: continue; case 3: return text + 1.5 + 5_000_000_000L; } }
                    catch (ArgumentException e) when (e.Message == "b") { text += {-"c"→e.Message-}; }
                    finally { text += "f"; }
                }

                return text;
            }

            public static string Run() => Try(2) + Try(9);
            """ },
    };

    [Theory, MemberData(nameof(Changes))]
    public void Patched_code_behaves_like_the_changed_source_until_the_patch_is_removed(string what, string source)
    {
        // Side 1 is the released source, side 2 the changed one.
        using var game = new CompiledGame(Side(source, 1), Side(source, 2));
        // The released game must run before it is patched: this gives the text for the last check,
        // and creates static objects such as the old Lamp, which then have to receive the new
        // fields while they already exist. The changed game runs in a load context of its own,
        // because both assemblies have the same name.
        string before = game.Run(), wanted = game.RunChanged();
        // Without a visible difference, the check after the patch would pass even if the patch did
        // nothing.
        Assert.NotEqual(before, wanted);

        // Patch loads nothing if even one change is refused, so an empty result means that the
        // whole patch is active.
        Assert.Empty(game.Patch());
        // The first run after the patch is the one compared. That matters where static state
        // counts up: the Lamp with the new field light starts at 5 and tells 6, then 7, in a
        // single run.
        Assert.True(game.Run() == wanted, $"{what}: {wanted} was wanted, not {game.Run()}.");
        // Applies a patch made from the released assembly and itself, which contains no
        // differences.
        game.Restore();
        Assert.Equal(before, game.Run());
    }

    [Fact]
    public void Changes_that_cannot_be_patched_are_reported_with_their_member()
    {
        // These sources bring their own Game class and skip Side, since ExposedAttribute has to
        // stand outside the class. The game is only compiled and patched here, never run.
        using var game = new CompiledGame(
            "class ExposedAttribute : Attribute; class Game { struct Place { public int X; } class Old { } enum Way { On, Out } static int first = 5; [Flags] enum Ways { } class Kept { public int Size; } public static string Run() => new Old().ToString() + new Place().X; }",
            """
            class ExposedAttribute : Attribute;
            class Game
            {
                [Exposed] static void CallMe() { }
                struct Place { public int X, Y; } class Old { public override string ToString() => "new"; } enum Way { On, Off, Out } enum Ways { } class Kept { [JsonIgnore] public int Size; } [ThreadStatic] static int each;
                [System.ComponentModel.TypeConverter(typeof(Game))] class Marked;
                public static string Run() => new Old().ToString() + new Place().Y + new Marked() + each;
            }
            """);
        // Patch returns all reasons together, so one attempt covers all nine changes, in whatever
        // order they are reported.
        string refused = string.Join('\n', game.Patch());
        // A new field is refused in a struct, while the Lamp rows above show that classes can get
        // one.
        Assert.Contains("Game/Place::Y", refused);
        Assert.Contains("Game::CallMe() is new, and scripts would not find it", refused);
        // A new override in an existing class is refused, although new methods and whole new
        // classes are accepted above.
        Assert.Contains("Game/Old::ToString()", refused);
        // Other new static fields can be patched; this one is marked [ThreadStatic].
        Assert.Contains("Game::each", refused);
        // Off was inserted before Out, which moves Out from 1 to 2.
        Assert.Contains("Game/Way::Out has another value", refused);
        // The released Ways has [Flags] and the changed one lacks it. On a new enum, the same
        // attribute is accepted above.
        Assert.Contains("Game/Ways has other attributes", refused);
        Assert.Contains("Game/Kept::Size has other attributes", refused);
        // The released class sets first to 5 in its static constructor. Without that field, the
        // changed class has no static initial value left.
        Assert.Contains("Game has another static constructor", refused);
        // New types may have attributes, as the record row shows with [Flags], but not this one.
        Assert.Contains("Game/Marked has the attribute TypeConverterAttribute", refused);
    }

    /// <summary>
    /// Replaces each marked change with the text before the arrow (side 1) or after it (side 2),
    /// and wraps the result in the class Game. "x {-+ 1→- 2-}" becomes "x + 1" or "x - 2"; an empty
    /// side leaves nothing. The groups are lazy, so that several changes on one line stay separate,
    /// and Singleline lets a change span lines. A change can't itself contain an arrow or "-}".
    /// </summary>
    private static string Side(string source, int side) =>
        $"public class Game {{ {System.Text.RegularExpressions.Regex.Replace(source, "{-(.*?)→(.*?)-}", match => match.Groups[side].Value, System.Text.RegularExpressions.RegexOptions.Singleline)} }}";
}
