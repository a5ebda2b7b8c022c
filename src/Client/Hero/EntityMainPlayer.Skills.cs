using Scripting;

namespace KX.Entites;

// Data of the hero's skills for the interface. Each member calls the function of the hero's Lua table that provides it.
public partial class EntityMainPlayer
{
    [Exposed] public int playerSchool() => CallLua<int>("getPlayerSchool");

    [Exposed] public int SkillId(int slotId) => CallLua<int>("getSkillId", slotId);

    [Exposed] public string? SkillIcon(int skillId) => CallLua<string>("getSkillIcon", skillId);

    [Exposed] public double SkillNt(int skillId) => CallLua<double>("getSkillNt", skillId);

    [Exposed] public string? SkillName(int skillId) => CallLua<string>("getSkillName", skillId);

    [Exposed] public bool SkillEnable(int skillId) => CallLua<bool>("getSkillEnable", skillId);

    [Exposed] public string? SkillDescribe(int skillId) => CallLua<string>("getSkillDescribe", skillId);

    public T? GetSkillData<T>(int skillId, string key, T def) => CallLua<T>("getSkillData", skillId, key, LuaValue.From(def));

    public T? GetQteSkillData<T>(int skillId, string key, T def) => CallLua<T>("getQteSkillData", skillId, key, LuaValue.From(def));
}
