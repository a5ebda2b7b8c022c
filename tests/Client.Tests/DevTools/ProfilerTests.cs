/*
 * Checks how a bundle path is split: the ending is dropped only if a folder and a second extension
 * are present, otherwise path and name both stay the whole input.
 */
using KX.Profiler;

namespace Client.Tests.DevTools;

public sealed class ProfilerTests
{
    [Theory]
    [InlineData("a/b.c.bundle", "a/b.c", "b")]
    [InlineData("a/b.bundle", "a/b.bundle", "a/b.bundle")]
    [InlineData("b.c.bundle", "b.c.bundle", "b.c.bundle")]
    public void Asset_path_and_name_are_derived_from_the_bundle_path(string bundle, string path, string name) => Assert.Equal((path, name), ProfilerStart.GetAssetPathAndName(bundle));
}
