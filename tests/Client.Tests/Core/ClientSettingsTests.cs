/*
 * Writes a settings file, empties the loaded settings and checks which port the next read of
 * ClientSettings.Current gives.
 */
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

    /// <summary>
    /// Comments and a trailing comma are accepted. A text as ChannelId discards even the valid port
    /// 9000 beside it, which leaves the default 8890.
    /// </summary>
    [Theory]
    [InlineData("""{ /* mine */ "consolePort": 9000, }""", 9000)]
    [InlineData("""{ "ConsolePort": 9000, "ChannelId": "many" }""", 8890)]
    [InlineData("""{ "ConsolePort": 1, "ConsolePort": 2 }""", 8890)]
    [InlineData("null", 8890)]
    [InlineData("", 8890)]
    public void A_settings_file_with_an_invalid_value_is_ignored_as_a_whole(string settings, int port)
    {
        game.Write("client_settings.json", settings);
        ClientSettings.Current = null!;
        Assert.Equal(port, ClientSettings.Current.ConsolePort);
    }
}
