/*
 * Collects message names from two sources and looks for each, in backticks, in the Markdown files
 * directly in docs. Handled asks the view classes of the client's assembly for their messages, and
 * Sent searches the text of the client's sources for calls with a literal name. All missing names
 * are reported together.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using KX.Core;

namespace Client.Tests.Architecture;

public sealed partial class MessageNamesTests
{
    /// <summary>The documentation is the reference of all messages that the client sends and handles, with their content.</summary>
    [Fact]
    public void The_documentation_lists_every_message_that_the_client_sends_or_handles()
    {
        string docs = string.Concat(Directory.GetFiles(Path.Combine(ArchitectureTests.Root(), "docs"), "*.md").Select(File.ReadAllText));
        string[] missing = [.. Handled().Concat(Sent()).Distinct().Where(name => !docs.Contains($"`{name}`"))];
        Assert.True(missing.Length == 0, string.Join(", ", missing));
    }

    /// <summary>
    /// The objects are created without running a constructor, so the messages property must not
    /// rely on fields that a constructor or initializer sets.
    /// </summary>
    private static IEnumerable<string> Handled() => typeof(Facade).Assembly.GetTypes()
        .Where(static type => type is { IsAbstract: false, IsGenericTypeDefinition: false } && type.IsAssignableTo(typeof(IView)))
        .SelectMany(static type => ((IView)RuntimeHelpers.GetUninitializedObject(type)).messages);

    private static IEnumerable<string> Sent() => Directory.GetFiles(Path.Combine(ArchitectureTests.Root(), "src/Client"), "*.cs", SearchOption.AllDirectories)
        .SelectMany(static file => SendCall().Matches(File.ReadAllText(file))).Select(static match => match.Groups[1].Value);

    /// <summary>
    /// Group 1 is the name. It must follow the parenthesis as a literal; a constant or variable in
    /// its place does not match.
    /// </summary>
    [GeneratedRegex("SendMessageCommand\\(\"(\\w+)\"")]
    private static partial Regex SendCall();
}
