namespace KX.Entites;

/// <summary>The hero whom the player leads.</summary>
[Exposed]
public class EntityMainPlayer : EntityPlayer
{
    [Exposed] public static EntityMainPlayer? p { get; private set; }
}
