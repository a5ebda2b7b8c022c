namespace Nimbrel;

/// <summary>The player's characters on a server.</summary>
public class RoutlanRoleCollection : CorvaleBufferBase
{
    public List<RoutlanRoleInfo> RoleInfos = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(RoleInfos);
    }
}
