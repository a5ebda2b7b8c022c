namespace Nimbrel.Vantkit;

/// <summary>The fields that all answers of the account kit have in common.</summary>
public class VantkitBaseRet : JsonSerializable
{
    /// <summary>The id of the answered operation; see <see cref="VantkitMethodNameID"/>.</summary>
    [Wire("methodNameID")] public int MethodNameId { get; set; }

    /// <summary>The result of the operation; see <see cref="VantkitError"/>.</summary>
    [Wire("retCode")] public int RetCode { get; set; }

    [Wire("retMsg")] public string? RetMsg { get; set; }

    /// <summary>The result code of the external service, such as a login provider; its message is in <see cref="ThirdMsg"/>.</summary>
    [Wire("ret")] public int ThirdCode { get; set; }

    [Wire("msg")] public string? ThirdMsg { get; set; }

    [Wire("extraJson")] public string? ExtraJson { get; set; }
}
