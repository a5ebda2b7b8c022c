namespace KX.Game;

/// <summary>Where an effect is attached, and what it follows.</summary>
public enum EffectMountType
{
    Local = 0,
    FollowBone = 1,
    FollowPosition = 2,
    FollowPositionAndRotation = 3,
    World = 4,
    Camera = 5,
    FollowBoneHeight = 6,
    UICamera = 7,
    HangWeapon = 8,
    HangTarget = 9,
    HangWeapon_Top = 10,
    HangWeapon_Center = 11,
    HangWeapon_Bottom = 12,
}
