/*
 * Checks that names spelled in different alphabets and letter cases count as alike.
 */
namespace GameServer.Tests;

public sealed class NameTests
{
    [Theory]
    [InlineData("Соко", "COKO")]
    [InlineData("ΝΙΚΟ", "niko")]
    public void Names_that_look_alike_count_as_one(string name, string other) => Assert.True(Names.LookAlike(name, other));
}
