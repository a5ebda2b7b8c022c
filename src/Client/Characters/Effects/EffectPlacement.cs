using Engine.UI;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>The transforms to which the effects of one entity can be attached.</summary>
/// <param name="View">The parent of effects that don't move with the entity.</param>
/// <param name="ModelRoot">Has the position and rotation of the entity.</param>
/// <param name="PositionRoot">Follows the position of the entity, but not its rotation.</param>
/// <param name="GetBone">Finds a bone of the entity by its name.</param>
/// <param name="GetWeaponBone">Finds a bone of a weapon by the index of its equipment slot and the name of the bone.</param>
internal sealed record EffectAnchors(Transform View, Transform? ModelRoot, Transform? PositionRoot, Func<string, Transform?>? GetBone, Func<int, string, Transform?>? GetWeaponBone);

/// <summary>Sets the parent, position, rotation and scale of an effect at its start, as its Lua table describes.</summary>
internal static class EffectPlacement
{
    public static void Place(Transform effect, LuaTable table, EffectMountType type, EffectAnchors anchors)
    {
        var root = anchors.ModelRoot;
        switch (type)
        {
            case EffectMountType.World:
                effect.SetParent(anchors.View);
                effect.Position = table.Get("position", root.OrNull()?.Position ?? default);
                effect.EulerAngles = table.Get("rotation", root.OrNull()?.EulerAngles ?? default);
                effect.LocalScale = table.Get("scale", Vector3.One);
                break;
            case EffectMountType.Camera:
                AttachTo(effect, table, WorldCamera.Current.OrNull()?.Transform);
                break;
            case EffectMountType.UICamera:
                if (root) root.LocalScale = table.Get("parentScale", new Vector3(1, 1, 0));
                (root as RectTransform).OrNull()?.AnchorTo((AnchorType)table.Get("anchorType", 0), table.Get("anchorOffset", Vector2.Zero));
                AttachTo(effect, table, root);
                break;
            case EffectMountType.HangWeapon:
                AttachToWeapon("Hp_Effect_Hang");
                break;
            case EffectMountType.HangWeapon_Top:
                AttachToWeapon("Hp_Effect_Hang_Top");
                break;
            case EffectMountType.HangWeapon_Center:
                AttachToWeapon("Hp_Effect_Hang_Center");
                break;
            case EffectMountType.HangWeapon_Bottom:
                AttachToWeapon("Hp_Effect_Hang_Bottom");
                break;
            default:
                PlaceOnCharacter(effect, table, anchors, type);
                break;
        }

        void AttachToWeapon(string bone) => AttachTo(effect, table, anchors.GetWeaponBone?.Invoke(table.Get("equipId", 0), bone).OrNull() ?? root);
    }

    /// <summary>Attaches an effect to a parent, at the local position, rotation and scale in its table.</summary>
    /// <param name="parent">Null to keep the current one.</param>
    private static void AttachTo(Transform effect, LuaTable table, Transform? parent)
    {
        if (parent) effect.SetParent(parent, keepWorldPlacement: false);
        effect.LocalPosition = table.Get("position", Vector3.Zero);
        effect.LocalEulerAngles = table.Get("rotation", Vector3.Zero);
        effect.LocalScale = table.Get("scale", Vector3.One);
    }

    private static void PlaceOnCharacter(Transform effect, LuaTable table, EffectAnchors anchors, EffectMountType type)
    {
        var (root, positionRoot) = (anchors.ModelRoot.OrNull(), anchors.PositionRoot.OrNull());
        var (position, rotation, scale) = (table.Get("position", Vector3.Zero), table.Get("rotation", Vector3.Zero), table.Get("scale", Vector3.One));
        bool isInWorld = table.Get("keepWorldPos", false);
        string bone = table.Get("useHitBone", false) ? "" : table.Get("bone", "");
        var anchor = (bone.Length > 0 ? anchors.GetBone?.Invoke(bone).OrNull() : null) ?? root;

        // The effect keeps the rotation of its prefab relative to the anchor, but its scale is in world units.
        if (anchor is not null) effect.SetParent(anchor, keepWorldPlacement: false);
        else GameLog.LogError("targetTransform is null");
        effect.LocalScale = anchor is not null ? Mathx.DivideOrZero(scale, anchor.WorldScale) : scale;
        if (isInWorld) effect.Position = position;
        else effect.LocalPosition = position.Y != 0 && table.Get("EffectSelfMoveBase", false) ? position with { Y = 0 } : position;

        if (positionRoot is not null && root is not null) positionRoot.Position = root.Position;
        switch (type)
        {
            case EffectMountType.Local:
                effect.SetParent(anchors.View);
                if (!isInWorld && root is not null) effect.SetPositionAndRotation(root.TransformPoint(position), root.Rotation);
                break;
            case EffectMountType.FollowPosition:
                effect.SetParent(positionRoot);
                break;
            case EffectMountType.FollowPositionAndRotation:
                effect.SetParent(root);
                break;
            case EffectMountType.FollowBoneHeight:
                effect.SetParent(positionRoot);
                (effect.LocalPosition, effect.LocalRotation, effect.LocalScale) = (new Vector3(0, effect.LocalPosition.Y, 0), Quaternion.Identity, Vector3.One);
                break;
            case EffectMountType.HangTarget when table.Get("followTarget", false) && table.Get<IModelOwner>("hangTarget")?.positionAgent.OrNull() is { } target:
                effect.SetParent(target);
                break;
        }

        if (table.Get("useModelSize", false)) effect.LocalScale = scale;
        if (rotation != Vector3.Zero) effect.LocalEulerAngles = rotation;
        if (table.Get("faceToSource", false)) effect.LookAt(table.Get("sourcePosition", Vector3.Zero) with { Y = effect.Position.Y });
    }
}
