namespace Nimbrel;

/// <summary>The player's id, and the address of the directory of game servers.</summary>
public class RoutlanInitInfo : CorvaleBufferBase
{
    public string OpenID = "";
    public string Url = "";
    public bool EnableManualUpdate;
    public int MaxIdleTime = 3;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref OpenID);
        fields.Pass(ref Url);
        fields.Pass(ref EnableManualUpdate);
        fields.Pass(ref MaxIdleTime);
    }
}
