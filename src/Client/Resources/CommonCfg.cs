using System.Collections;
using System.Text.Json;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The access keys of an object storage (OSS). Only stored: log files are uploaded without them. Not accessible to scripts.</summary>
public sealed class CommonCfg
{
    private static readonly JsonSerializerOptions withFields = new() { IncludeFields = true };

    public string? ossAccessKeyId;
    public string? ossAccessKeySecret;

    /// <summary>The access keys of the object storage; null until <see cref="Load"/> has finished.</summary>
    public static CommonCfg? Current { get; set; }

    /// <summary>Reads "commonCfg.json". Keys from the client's own settings take precedence: packaged files should contain none.</summary>
    public static IEnumerator Load()
    {
        string address = $"{PackagedFiles.Address}/commonCfg.json";
        using var loader = new BuildInFileLoader(address);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        var read = new CommonCfg();
        if (loader.state == BuildInFileLoader.RequestState.Success) read = Parse(address, loader.text ?? "");
        else GameLog.LogError(address, loader.error);

        var settings = ClientSettings.Current;
        if (settings.OssAccessKeyId.Length > 0) read.ossAccessKeyId = settings.OssAccessKeyId;
        if (settings.OssAccessKeySecret.Length > 0) read.ossAccessKeySecret = settings.OssAccessKeySecret;
        Current = read;
    }

    private static CommonCfg Parse(string address, string text)
    {
        try
        {
            return JsonSerializer.Deserialize<CommonCfg>(text, withFields) ?? new CommonCfg();
        }
        catch (JsonException exception)
        {
            GameLog.LogError(address, exception.Message);
            return new CommonCfg();
        }
    }
}
