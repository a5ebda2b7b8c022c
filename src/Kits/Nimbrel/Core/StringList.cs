namespace Nimbrel;

/// <summary>A list of strings.</summary>
public class StringList : CorvaleBufferBase
{
    public List<string> Slist = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(Slist);
    }
}
