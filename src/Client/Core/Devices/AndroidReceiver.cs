using KX.Core;

namespace KX.Manager;

/// <summary>Receives the player's location from the device, and sends it on as a message.</summary>
[Exposed]
public class AndroidReceiver : Behaviour
{
    public void OnLocationChanged(string locationInfo) => Facade.instance?.SendMessageCommand("ON_LOCATION_CHANGED", locationInfo);
}
