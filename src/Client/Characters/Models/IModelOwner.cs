using Engine.Animation;
using Scripting;

namespace KX.Game;

/// <summary>The entity that a model belongs to, with what the model and its effects need of it.</summary>
public interface IModelOwner
{
    long id { get; }

    /// <summary>The transform of the entity's game object. For the entity's position, use <see cref="positionAgent"/>.</summary>
    Transform Transform { get; }

    /// <summary>The transform with the entity's position and rotation.</summary>
    Transform? positionAgent { get; }

    ModelView? modelView { get; }

    SkeletonView? skeletonView { get; }

    EquipModelLoader? equipModelLoader { get; }

    /// <summary>The animator of the entity's wings. It gets the same flight parameters as the entity's own animator.</summary>
    Animator? wingAnim { get; set; }

    /// <summary>Returns a value of the entity's Lua table.</summary>
    /// <param name="missing">The result when the table has no such value.</param>
    T GetField<T>(string key, T missing);

    /// <summary>Calls a function of the entity's Lua table, if there is one.</summary>
    void CallLua(string function, params ReadOnlySpan<LuaValue> arguments);

    Transform? GetBone(string boneName);

    Transform? GetWeaponBoneByEquipId(int equipId, string weaponBoneName);

    /// <summary>Called when a skeleton with a bone for wings has been loaded.</summary>
    void InitWingBone(Transform wingBone);

    /// <summary>Called when the model has been removed, so that the entity no longer uses its animator.</summary>
    void ForgetBody();
}
