namespace Nimbrel;

/// <summary>Custom data that a game stores with a node of the server directory.</summary>
public class RoutlanCustomData : CorvaleBufferBase
{
    public int Attr1;
    public int Attr2;
    public string UserData = "";

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref Attr1);
        fields.Pass(ref Attr2);
        fields.Pass(ref UserData);
    }
}
