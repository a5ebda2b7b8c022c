namespace Nimbrel;

/// <summary>The network to which the device is connected.</summary>
public class DetailNetworkInfo : CorvaleBufferBase
{
    public DetailNetworkState DetailState;
    public Carrier Carrier;
    public string CarrierCode = "";
    public string SSID = "";
    public string BSSID = "";
    public string CurrentAPN = "";

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref DetailState);
        fields.PassEnum(ref Carrier);
        fields.Pass(ref CarrierCode);
        fields.Pass(ref SSID);
        fields.Pass(ref BSSID);
        fields.Pass(ref CurrentAPN);
    }
}
