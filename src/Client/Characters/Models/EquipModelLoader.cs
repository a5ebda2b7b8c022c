using Scripting;

namespace KX.Game;

/// <summary>Shows what a figure carries: weapons on the back and in the hand, wings, a pet.</summary>
public class EquipModelLoader(Figure figure)
{
    internal Figure Figure { get; } = figure;

    /// <param name="equips">Null takes everything away.</param>
    public void InitEquipsModel(LuaTable? equips)
    {
    }

    /// <summary>In the hand, or where it hangs at rest.</summary>
    public void ChangeEquipState(int equipId, bool active)
    {
    }

    public void SkillChangeEquipInfo(int equipId, bool state)
    {
    }

    public void SkillChangeEquipSpecialMountPoint(int equipId, bool state)
    {
    }

    public void SetEquipVisible(int equipId, bool active)
    {
    }

    public void SetModelVisible(bool visible)
    {
    }

    public GameObject? GetEquipWeaponObj(int equipId) => null;

    public Transform? GetEquipBoneTransformByWeaponId(int equipId, string equipBoneName) => null;

    public void DestroyAllModel()
    {
    }

    // ---- Weapons that move by themselves ---------------------------------------------------------------------

    public bool JudgeHaveWeaponAnimator() => false;

    public void PlayWeaponSkillAnim(string animName, int equipId, float transition, float speed)
    {
    }

    public void BreakWeaponSkillAnim()
    {
    }

    public void StopWeaponSkillAnim()
    {
    }

    public void SetWeaponAnimTrigger(string paramName, int equipId)
    {
    }

    public void SetWeaponAnimFloat(string paramName, float value, int equipId)
    {
    }

    public void SetWeaponAnimInt(string paramName, int value, int equipId)
    {
    }

    public void SetWeaponAnimBool(string paramName, bool value, int equipId)
    {
    }
}
