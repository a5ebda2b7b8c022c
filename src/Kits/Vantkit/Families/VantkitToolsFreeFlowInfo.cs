namespace Nimbrel.Vantkit;

/// <summary>The mobile carrier's terms for free data traffic.</summary>
public class VantkitToolsFreeFlowInfo : JsonSerializable
{
    [Wire("ip_all")] public string? IPAll { get; set; }

    [Wire("ipConnect")] public string? IPConnect { get; set; }

    [Wire("is_free")] public int ISFree { get; set; }

    [Wire("cc_type")] public int CCType { get; set; }
}
