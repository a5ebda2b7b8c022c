/*
 * Describes one character record in a single Exchange method, which serves both encoding and
 * decoding.
 */
namespace Nimbrel;

/// <summary>A character of the player on a server.</summary>
public class RoutlanRoleInfo : CorvaleBufferBase
{
    public string OpenId = "";
    public int TreeId;
    public int LeafId;
    public ulong LastLoginTime;
    public ulong RoleId;
    public int RoleLevel;
    public string RoleName = "";
    public string UserData = "";

    protected override void Exchange(CorvaleFields fields)
    {
        // The calls fix the order of the fields in the record; ref lets decoding assign them.
        // Change the order only together with the kit's.
        fields.Pass(ref OpenId);
        fields.Pass(ref TreeId);
        fields.Pass(ref LeafId);
        fields.Pass(ref LastLoginTime);
        fields.Pass(ref RoleId);
        fields.Pass(ref RoleLevel);
        fields.Pass(ref RoleName);
        fields.Pass(ref UserData);
    }
}
