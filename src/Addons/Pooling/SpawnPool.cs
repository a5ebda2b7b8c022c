namespace Addons.Pooling;

/// <summary>Hands out copies of templates and takes them back for the next one who asks.</summary>
[Exposed]
public class SpawnPool : Behaviour
{
}
