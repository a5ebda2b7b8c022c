/*
 * Feeds small Lua scripts to ScriptChecker under invented file names and compares what it reports
 * with an exact expectation. Each test opens its own LuaState, adds the scripts as UTF-8 bytes and
 * asks for results only after the last one, because a name defined in one script counts for the
 * others. Where scripts use exposed C# types, ScriptBindings.Register runs before the checker is
 * created. The tests cover real mistakes, values that are known only at run time, and table fields
 * that no script reads.
 */
using System.Text;
using Scripting.Checking;

namespace Scripting.Tests;

public sealed class CheckerTests
{
    [Fact]
    public void Static_check_finds_syntax_errors_and_undefined_names()
    {
        using var lua = new LuaState();
        ScriptBindings.Register(lua);
        var checker = new ScriptChecker(lua);
        // Defines the globals kx and start for the other scripts. bad.lua calls start and reads
        // kx.anything, and neither may be reported, although no script sets that field.
        checker.Add("good.lua", """
            kx = kx or {}
            function start() return Scripting.Tests.Sample.Most, Vector3.One, LogLevel.Error end
            local Sample = Scripting.Tests.Sample
            if Sample(1).count > 0 then Sample.Fail("x") end
            """u8);
        checker.Add("bad.lua", """
            start()
            local function f(x)
              print(x, kx.anything)
              return strat(), Scripting.Tests.Smaple
            end
            Scripting.Tests.Sample.Fial()
            """u8);
        // The first line assigns boots before the syntax error in the second. user.lua reads boots
        // and must stay without a problem, so a script that doesn't compile still counts as
        // defining its globals.
        checker.Add("broken/with/a/path/that/Lua/would/shorten/in/its/error/message.lua", "boots = 1\nif boots then"u8);
        // More constants than the short operands of instructions can index.
        checker.Add("long.lua", Encoding.UTF8.GetBytes($"local t = {{ {string.Join(", ", Enumerable.Range(0, 300).Select(i => $"'c{i}'"))} }}\nlate = unknown"));
        checker.Add("user.lua", "return late, boots"u8);
        // 300 open braces nest deeper than Lua's parser allows. The checker has to list this as a
        // problem of the script instead of failing itself.
        checker.Add("nested.lua", Encoding.UTF8.GetBytes("return " + new string('{', 300)));

        Assert.Equal(
            [
                "bad.lua:4: 'strat' is not defined",
                "bad.lua:4: there is no 'Scripting.Tests.Smaple' that scripts can reach",
                "bad.lua:6: there is no 'Scripting.Tests.Sample.Fial' that scripts can reach",
                "broken/with/a/path/that/Lua/would/shorten/in/its/error/message.lua:2: 'end' expected near <eof>",
                "long.lua:2: 'unknown' is not defined",
                "nested.lua:1: C stack overflow",
            ],
            checker.FindProblems().Select(problem => problem.ToString()));
    }

    [Fact]
    public void Static_check_finds_undefined_members_across_functions_and_modules()
    {
        using var lua = new LuaState();
        ScriptBindings.Register(lua);
        var checker = new ScriptChecker(lua);
        // open reads shop.later, which is assigned only further down. That is no problem because
        // the function can run after the assignment, while prise is set nowhere.
        checker.Add("scripts/town/shop.lua", """
            local Sample = Scripting.Tests.Sample
            local shop = { price = Sample.Most }
            for _, name in ipairs { "one", "two" } do print(name) end
            function shop.open()
              return shop.price, shop.later, shop.prise, Sample.Mots
            end
            shop.later = true
            return shop
            """u8);
        // Neither odd read here may be reported: prices gets its keys from a variable, so
        // prices.bread in main.lua may exist, and kind is reassigned after find captures it, so
        // its type isn't fixed.
        checker.Add("scripts/town/prices.lua", """
            local prices, kind = {}, Scripting.Tests.Sample
            for _, name in ipairs { "bread", "wine" } do prices[name] = 1 end
            function prices.find() return kind.anything end
            kind = prices
            return prices
            """u8);
        // Both spellings of a module name, with a dot and with a slash, lead to a file below
        // scripts. The field owner is added to the module from outside and then counts as present.
        checker.Add("scripts/main.lua", """
            local shop, prices, pb = require "town.shop", require "town/prices", require "pb"
            shop.owner = "Mia"
            print(shop.owner, shop.open(), prices.bread, pb.encode)
            local function close() shop.close() end
            require "town.shp".open()
            require "unfinished".start()
            """u8);
        checker.Add("scripts/unfinished.lua", "local unfinished = {} function unfinished.start() return 1 end"u8);
        checker.Add("scripts/pair.lua", """
            local first, second = Scripting.Tests.Sample, Vector3
            return function() return first.Most, second.Tow end
            """u8);

        // Problems are sorted by file, not by the order of adding: shop.lua was added first but
        // comes last. Two problems of one line keep their order in the source.
        Assert.Equal(
            [
                "scripts/main.lua:4: 'town/shop.lua' has no 'close'",
                "scripts/main.lua:5: there is no script 'town/shp.lua'",
                "scripts/main.lua:6: 'unfinished.lua' returns nothing",
                "scripts/pair.lua:2: there is no 'Vector3.Tow' that scripts can reach",
                "scripts/town/shop.lua:5: this module has no 'prise'",
                "scripts/town/shop.lua:5: there is no 'Scripting.Tests.Sample.Mots' that scripts can reach",
            ],
            checker.FindProblems().Select(problem => problem.ToString()));
    }

    /// <summary>
    /// shop has only the field price, so a checker that took any of these values for a fixed 'wine'
    /// would report a problem. The cases hide the value behind a second call result, a local that
    /// follows one of a closed block, a branch, a loop, a closure that assigns it, or a module with
    /// two different returns.
    /// </summary>
    [Theory]
    [InlineData("local first, second = tostring('wine') return shop[second]")]
    [InlineData("do local first, second = 1, 'wine' end local first, second = ... return shop[second]")]
    [InlineData("do local first, second = 1, shop end local first, second return second.wine")]
    [InlineData("local name = print and 'price' or 'wine' return shop[name]")]
    [InlineData("local kind = shop if print then kind = Vector3 end return kind.price")]
    [InlineData("local name = 'wine' while print do print(shop[name]) name = 'price' end")]
    [InlineData("local name = 'wine' pcall(function() name = 'price' end) return shop[name]")]
    [InlineData("return require('either').price")]
    public void Static_check_reports_no_error_for_a_value_that_is_only_known_at_run_time(string script)
    {
        using var lua = new LuaState();
        ScriptBindings.Register(lua);
        var checker = new ScriptChecker(lua);
        checker.Add("shop.lua", "return { price = 1 }"u8);
        checker.Add("either.lua", "if print then return { wine = 1 } end return print()"u8);
        checker.Add("main.lua", Encoding.UTF8.GetBytes($"local shop = require 'shop' {script}"));
        Assert.Empty(checker.FindProblems());
    }

    [Fact]
    public void Static_check_finds_table_fields_that_no_script_reads()
    {
        using var lua = new LuaState();
        var checker = new ScriptChecker(lua);
        checker.Add("looks.lua", """
            local hands = { hihgt = 1 }
            return {
              skills = {
                heron = { cast = { at = hands, delya = 0.2 } },
              },
            }
            """u8);
        checker.Add("effects.lua", """
            local looks = require "looks"
            return function(name) return looks.skills[name].cast.at, looks.skills.heron.cast.delay end
            """u8);
        // Fields are matched by name alone, whatever their path. Reading delay doesn't cover
        // delya, so that one remains. ExceptBy also drops repeated names, so a misspelling in two
        // tables would be listed once.
        Assert.Equal(
            [new TableField("looks.lua", 1, "skills.heron.cast.at", "hihgt"), new TableField("looks.lua", 4, "skills.heron.cast", "delya")],
            checker.FindFields().ExceptBy(checker.FindNamesFor("looks.lua"), static field => field.Name));
    }
}
