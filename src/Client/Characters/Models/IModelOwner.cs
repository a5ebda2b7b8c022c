using Engine.Animation;
using Scripting;

namespace KX.Game;

/// <summary>Whose figure it is, as far as the figure, its effects and its sounds have to know.</summary>
public interface IModelOwner
{
    long id { get; }

    /// <summary>Its object, which stays at the world's origin.</summary>
    Transform Transform { get; }

    /// <summary>Carries its place and the direction it faces.</summary>
    Transform? positionAgent { get; }

    ModelView? modelView { get; }

    SkeletonView? skeletonView { get; }

    EquipModelLoader? equipModelLoader { get; }

    /// <summary>That of the wings on its back, which moves with its own.</summary>
    Animator? wingAnim { get; set; }

    /// <summary>A value of its Lua table.</summary>
    T GetField<T>(string key, T missing);

    /// <summary>Calls a function of its Lua table, when there is one.</summary>
    void CallLua(string function, params ReadOnlySpan<LuaValue> arguments);

    Transform? GetBone(string boneName);

    Transform? GetWeaponBoneByEquipId(int equipId, string weaponBoneName);

    /// <summary>Its skeleton has this bone for wings.</summary>
    void InitWingBone(Transform wingBone);

    /// <summary>The body that its movements were played on is gone.</summary>
    void ForgetBody();
}
