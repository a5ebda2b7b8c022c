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
        if (loader.state != BuildInFileLoader.RequestState.Success) GameLog.LogError(address, loader.error);

        var read = new CommonCfg();
        try
        {
            read = JsonSerializer.Deserialize<CommonCfg>(loader.text ?? "", withFields) ?? read;
            mobilName = Device.Model;
        }
        catch (JsonException exception)
        {
            GameLog.LogError(address, exception.Message);
        }

        var settings = ClientSettings.Current;
        if (settings.OssAccessKeyId.Length > 0) read.ossAccessKeyId = settings.OssAccessKeyId;
        if (settings.OssAccessKeySecret.Length > 0) read.ossAccessKeySecret = settings.OssAccessKeySecret;
        commonCfg = read;
    }
}
