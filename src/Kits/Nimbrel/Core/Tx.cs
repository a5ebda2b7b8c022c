namespace Nimbrel;

/// <summary>Updates the cloud kit every frame, so that it delivers its answers, and reports the network state.</summary>
public sealed class Tx : CorvaleObject
{
    private Tx() => AcceptUpdate = true;

    public static Tx Instance { get; } = new();

    public event Action<NetworkState>? TXNetworkChangedEvent;

    public void Initialize()
    {
        init();
        Nimbrel.Library.tolbase_target_host_enable_ui_update();
        Nimbrel.Library.tolbase_network_SetNetworkChangedCallback(state => TXNetworkChangedEvent?.Invoke((NetworkState)state));
    }

    public override void OnUpdate() => Nimbrel.Library.tolbase_target_host_update();

    public NetworkState GetNetworkState() => (NetworkState)Nimbrel.Library.tolbase_network_GetNetworkState();

    public DetailNetworkInfo GetDetailNetworkInfo()
    {
        var info = new DetailNetworkInfo();
        info.Decode(Nimbrel.Library.tolbase_network_GetDetailNetworkInfo());
        return info;
    }
}
