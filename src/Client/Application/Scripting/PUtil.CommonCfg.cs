using System.Collections;
using System.Text.Json;
using KX.Const;
using KX.Manager;

namespace KX.Utility;

// The common configuration, which the start reads once.
public static partial class PUtil
{
    private static readonly JsonSerializerOptions withFields = new() { IncludeFields = true };

    /// <summary>Null until <see cref="InitCommonCfg"/> is through.</summary>
    public static CommonCfg? commonCfg;

    /// <summary>What opens the store that log files are sent to. Scripts and logs never see it.</summary>
    public sealed class CommonCfg
    {
        public string? ossAccessKeyId;
        public string? ossAccessKeySecret;
    }

    /// <summary>Reads "commonCfg.json". Keys that the client's own settings hold go before those in the file, where none belong.</summary>
    public static IEnumerator InitCommonCfg()
    {
        string address = $"{PackagedFiles.Address}/commonCfg.json";
        using var loader = new BuildInFileLoader(address);
        yield return FrameworkFacade.asyncManager.StartRequest(loader);
        var read = new CommonCfg();
        if (loader.state == BuildInFileLoader.RequestState.Success) read = ParseCommonCfg(address, loader.text ?? "");
        else GameLog.LogError(address, loader.error);

        var settings = ClientSettings.Current;
        if (settings.OssAccessKeyId.Length > 0) read.ossAccessKeyId = settings.OssAccessKeyId;
        if (settings.OssAccessKeySecret.Length > 0) read.ossAccessKeySecret = settings.OssAccessKeySecret;
        commonCfg = read;
    }

    private static CommonCfg ParseCommonCfg(string address, string text)
    {
        try
        {
            var read = JsonSerializer.Deserialize<CommonCfg>(text, withFields);
            return read ?? new CommonCfg();
        }
        catch (JsonException exception)
        {
            GameLog.LogError(address, exception.Message);
            return new CommonCfg();
        }
    }
}
