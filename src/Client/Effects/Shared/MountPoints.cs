namespace KX.Game;

/// <summary>The predefined bones at which link effects and projectiles can start and end. Content can also name any other bone.</summary>
public enum ZhangXinLeiBoneNameType
{
    None = 0,
    HP_hand_right_item1 = 1,
    HP_hand_left_item1 = 2,
    Hp_ZhangXinLeiEffect = 3,
    Hp_monster_hand_left_item1 = 4,
    Hp_monster_hand_right_item1 = 5,
    Hp_Effect_Hang_Top = 6,
    Hp_Effect_Hang_Center = 7,
    Hp_Effect_Hang_Bottom = 8,
}

/// <summary>The names of the <see cref="ZhangXinLeiBoneNameType">predefined bones</see> for link effects and projectiles.</summary>
internal static class MountPoints
{
    public const string Default = nameof(ZhangXinLeiBoneNameType.Hp_ZhangXinLeiEffect);

    private static readonly string[] names = Enum.GetNames<ZhangXinLeiBoneNameType>();

    /// <summary>Returns the given bone name or, if it is empty, that of the type; <see cref="Default"/> for <c>None</c>.</summary>
    public static string GetName(string name, ZhangXinLeiBoneNameType type) =>
        name.Length > 0 ? name : type > 0 && (int)type < names.Length ? names[(int)type] : Default;

    /// <summary>Whether the bone belongs to a weapon, not to the character.</summary>
    public static bool IsWeaponBone(string name) =>
        name is nameof(ZhangXinLeiBoneNameType.Hp_Effect_Hang_Top) or nameof(ZhangXinLeiBoneNameType.Hp_Effect_Hang_Center) or nameof(ZhangXinLeiBoneNameType.Hp_Effect_Hang_Bottom);
}
