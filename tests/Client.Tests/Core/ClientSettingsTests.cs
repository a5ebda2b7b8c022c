using KX.Const;

namespace Client.Tests.Core;

public sealed class ClientSettingsTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose()
    {
        game.Dispose();
        ClientSettings.Current = new ClientSettings();
    }

    [Theory]
    [InlineData("""{ /* mine */ "consolePort": 9000, }""", 9000)]
    [InlineData("""{ "ConsolePort": "many" }""", 8890)]
    [InlineData("""{ "ConsolePort": 1, "ConsolePort": 2 }""", 8890)]
    [InlineData("null", 8890)]
    [InlineData("", 8890)]
    public void Only_valid_settings_replace_the_defaults(string settings, int port)
    {
        game.Write("client_settings.json", settings);
        ClientSettings.Current = null!;
        Assert.Equal(port, ClientSettings.Current.ConsolePort);
    }
}
