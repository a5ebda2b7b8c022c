namespace Nimbrel.Vantkit;

/// <summary>What every answer of the kit holds.</summary>
public class VantkitBaseRet : JsonSerializable
{
    /// <summary>Which operation is answered; see <see cref="VantkitMethodNameID"/>.</summary>
    [Wire("methodNameID")] public int MethodNameId { get; set; }

    /// <summary>How it went; see <see cref="VantkitError"/>.</summary>
    [Wire("retCode")] public int RetCode { get; set; }

    [Wire("retMsg")] public string? RetMsg { get; set; }

    /// <summary>The code and the words of the service behind the channel.</summary>
    [Wire("ret")] public int ThirdCode { get; set; }

    [Wire("msg")] public string? ThirdMsg { get; set; }

    [Wire("extraJson")] public string? ExtraJson { get; set; }
}
