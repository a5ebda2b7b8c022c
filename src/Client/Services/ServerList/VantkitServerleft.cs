namespace KX.Manager;

/// <summary>A server in the account service's directory tree. Its <see cref="ServerList.sid"/> is the id of its leaf in that tree.</summary>
[Exposed]
public class VantkitServerleft : ServerList
{
    [Exposed] public int tag;
    [Exposed] public int attr2;
    [Exposed] public string? userData;
}
