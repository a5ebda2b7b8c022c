namespace KX.Manager;

/// <summary>The ids and server addresses of one distribution channel, for the publisher's update kit and download kit.</summary>
public sealed class SurgelTorrinConfig
{
    public uint surgel_ChannelId;
    public uint torrin_ChannelId;
    public string surgel_url = "";
    public string torrin_url = "";

    internal void Apply()
    {
        (SurgelUpdater.surgelChannelId, SurgelUpdater.gameUpdateUrl) = (surgel_ChannelId, surgel_url);
        (TorrinUpDater.torrinChannelId, TorrinUpDater.torrinServerUrl) = (torrin_ChannelId, torrin_url);
    }
}
