using KX.Core;

namespace KX.Manager;

/// <summary>Sends the message "ON_LOCATION_CHANGED" when the device reports its location.</summary>
[Exposed]
public class AndroidReceiver : Behaviour
{
    public void OnLocationChanged(string locationInfo) => Facade.instance?.SendMessageCommand("ON_LOCATION_CHANGED", locationInfo);
}
