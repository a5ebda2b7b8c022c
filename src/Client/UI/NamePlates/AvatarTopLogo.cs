/*
 * Ties a name plate to an EntityPlayer and stores the scale of the main player's plate in
 * TopLogoDepthSort, from which NpcTopLogo takes it.
 */
using Engine.UI;
using KX.Entites;
using Scripting;

namespace KX.Manager;

/// <summary>The name plate of a player.</summary>
[Exposed]
public class AvatarTopLogo : TopLogo
{
    [Exposed][Runtime] public EntityPlayer? entityAvatar;

    [Exposed] public Label? topLogoSecondTitle;
    [Exposed] public Label? topLogoGuildName;
    [Exposed] public Vector3 modelCameraOne = new(10.6f);
    [Exposed] public Vector3 modelCameraTwo = new(16.5f);

    /// <summary>
    /// Assigning an entity of another type stores null instead of throwing.
    /// </summary>
    [Exposed] public override Entity? entity { get => entityAvatar; set => entityAvatar = value as EntityPlayer; }

    [Exposed]
    public void SetLuaToplogoHeight(LuaTable proxy)
    {
        // Replaces the whole offset: X and Z become 0, as does Y without the key.
        offset = Vector3.UnitY * proxy.Get("topLogoOffset", 0f);
        UpdateToplogoPosition();
    }

    public override void SetLocalScale()
    {
        if (entityAvatar && entityAvatar == EntityMainPlayer.p) TopLogoDepthSort.instance.mainPlayerLocal = Transform.LocalScale;
    }
}
