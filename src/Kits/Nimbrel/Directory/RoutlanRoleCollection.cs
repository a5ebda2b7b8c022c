namespace Nimbrel;

/// <summary>The player's characters on a server.</summary>
public class RoutlanRoleCollection : CorvaleBufferBase
{
    public List<RoutlanRoleInfo> RoleInfos = [];

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(RoleInfos);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadNew(RoleInfos);
    }
}
