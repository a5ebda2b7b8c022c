using KX.Core;

namespace KX.Manager;

/// <summary>Sends the message "ON_LOCATION_CHANGED" with the device's location. Desktop computers don't report one.</summary>
[Exposed]
public class AndroidReceiver : Behaviour
{
    public void OnLocationChanged(string locationInfo) => Facade.instance?.SendMessageCommand("ON_LOCATION_CHANGED", locationInfo);
}
