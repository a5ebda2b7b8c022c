namespace Nimbrel;

/// <summary>Who asks the directory, and where it is.</summary>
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
