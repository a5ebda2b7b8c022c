namespace Nimbrel.Vantkit;

/// <summary>The country of the client's IP address.</summary>
public class VantkitLBSIPInfoRet : VantkitBaseRet
{
    [Wire("country")] public string? Country { get; set; }

    [Wire("timestamp")] public long TimeStamp { get; set; }

    [Wire("is_query_by_request_header")] public bool IsByHeader { get; set; }
}
