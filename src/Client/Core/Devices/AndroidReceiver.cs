using KX.Core;

namespace KX.Manager;

/// <summary>Sends the location that the device reports to the game, as the message "ON_LOCATION_CHANGED".</summary>
[Exposed]
public class AndroidReceiver : Behaviour
{
    public void OnLocationChanged(string locationInfo) => Facade.instance?.SendMessageCommand("ON_LOCATION_CHANGED", locationInfo);
}
