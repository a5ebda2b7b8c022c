/*
 * Passes an IOException with code 28, ENOSPC on Unix, bare and as an inner exception, and expects
 * the same verdict and explanation for both.
 */
namespace Engine.Tests.Platform;

public sealed class FileProblemTests
{
    [Fact]
    public void A_full_disk_is_explained_even_if_another_exception_wraps_the_error()
    {
        var full = new IOException("No space left on device", 28);
        foreach (var exception in (IOException[])[full, new IOException("news.lua did not arrive", full)])
            Assert.Equal((true, "The disk is full. Make some room where /data is, then try again."), (FileProblem.IsLasting(exception), FileProblem.Explain(exception, "/data")));
    }
}
