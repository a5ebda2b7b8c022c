namespace Scripting.Tests;

public sealed class BindingTests : IDisposable
{
    private readonly LuaState lua = new();
    private readonly List<LuaException> failures = [];

    public BindingTests()
    {
        ScriptBindings.Register(lua);
        lua.Failed = failures.Add;
    }

    public void Dispose() => lua.Dispose();

    [Fact]
    public void A_script_reaches_what_is_marked()
    {
        var results = lua.DoString("""
            local Sample = Scripting.Tests.Sample
            local s = Sample(5)
            s.count = s.count + 1
            s.Place = { 1, 2, 3 }
            s.Next = Sample()
            Sample.volume = Sample.volume * 2
            local half, rest = s:TryHalf(7)
            return s.count, s.title, s.Place.Y + (s.Place * 2).X, s.Next.count, Sample.volume, Sample.Most, s:Add(1, 2), half, rest, s.Next == s.Next
            """);

        Assert.Empty(failures);
        Assert.Equal([6L, "sample", 4.0, 3L, 1.0, 7L, 3.0, false, 3L, true], results);
    }

    [Theory]
    [InlineData("s:Describe(3)", "number 3")]
    [InlineData("s:Describe(1.5)", "fraction 1.5")]
    [InlineData("s:Describe('x')", "text x")]
    [InlineData("s:Describe(s)", "sample")]
    [InlineData("s:Describe(s, true)", "SAMPLE")]
    public void The_arguments_choose_among_overloads(string call, string expected) =>
        Assert.Equal(expected, lua.DoString($"local s = Scripting.Tests.Sample() return {call}")?[0]);

    [Theory]
    [InlineData("Sample.Fail('no')", "InvalidOperationException: no", "at Scripting.Tests.Sample.Fail")]
    [InlineData("s:Add(1)", "argument 2 of 'Add' should be a number, not nil", "in method 'Add'")]
    [InlineData("s.Add(1, 2)", "the object is missing", "")]
    [InlineData("s:Describe({})", "no form of this takes (a table)", "")]
    [InlineData("return s.cuont", "Scripting.Tests.Sample has no 'cuont'", "")]
    [InlineData("s.title = 'x'", "Scripting.Tests.Sample has no 'title' that scripts can set", "")]
    [InlineData("return s.Hidden", "has no 'Hidden'", "")]
    [InlineData("s.Next = 5", "", "")]
    public void A_mistake_is_told_with_its_line_and_both_stacks(string statement, string message, string stack)
    {
        Assert.Null(lua.DoString($"local Sample = Scripting.Tests.Sample\nlocal s = Sample()\n{statement}", "=test"));

        var failure = Assert.Single(failures);
        Assert.StartsWith("test:3: ", failure.Message);
        Assert.Contains(message, failure.Message);
        Assert.Contains(stack, failure.StackTrace);
        Assert.Contains("test:3: in main chunk", failure.StackTrace);
    }
}
