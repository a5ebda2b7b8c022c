namespace Nimbrel;

/// <summary>Several trees of the server directory.</summary>
public class TreeCollection : CorvaleBufferBase
{
    public List<TreeInfo> Trees = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(Trees);
    }
}
