namespace KX.Manager;

/// <summary>A category of game servers in the account service's directory.</summary>
[Exposed]
public class VantkitServernode
{
    [Exposed] public int id;
    [Exposed] public string? name;
    [Exposed] public int tag;
    [Exposed] public int channel;
}
