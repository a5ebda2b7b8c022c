using KX.Profiler;

namespace Client.Tests.DevTools;

public sealed class ProfilerTests
{
    [Theory]
    [InlineData("a/b.c.bundle", "a/b.c", "b")]
    [InlineData("a/b.bundle", "a/b.bundle", "a/b.bundle")]
    [InlineData("b.c.bundle", "b.c.bundle", "b.c.bundle")]
    public void Assets_are_named_by_their_bundles(string bundle, string path, string name) => Assert.Equal((path, name), ProfilerStart.Describe(bundle));
}
