namespace Nimbrel;

/// <summary>The network that the device is in.</summary>
public class DetailNetworkInfo : CorvaleBufferBase
{
    public DetailNetworkState DetailState;
    public Carrier Carrier;
    public string CarrierCode = "";
    public string SSID = "";
    public string BSSID = "";
    public string CurrentAPN = "";

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(DetailState);
        writer.Write(Carrier);
        writer.Write(CarrierCode);
        writer.Write(SSID);
        writer.Write(BSSID);
        writer.Write(CurrentAPN);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref DetailState);
        reader.ReadEnum(ref Carrier);
        reader.Read(ref CarrierCode);
        reader.Read(ref SSID);
        reader.Read(ref BSSID);
        reader.Read(ref CurrentAPN);
    }
}
