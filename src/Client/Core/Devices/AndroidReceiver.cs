using KX.Core;

namespace KX.Manager;

/// <summary>Hears from the device where the player is, and passes it on.</summary>
[Exposed]
public class AndroidReceiver : Behaviour
{
    public void OnLocationChanged(string locationInfo) => Facade.instance?.SendMessageCommand("ON_LOCATION_CHANGED", locationInfo);
}
