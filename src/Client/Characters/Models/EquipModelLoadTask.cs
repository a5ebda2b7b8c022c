using Engine.Animation;
using Scripting;

namespace KX.Game;

/// <summary>The names of the bones that hold an item of equipment.</summary>
/// <param name="Active">The bone while the item is in use.</param>
/// <param name="Inactive">The bone while the item is carried at rest.</param>
public readonly record struct HangPoints(string Active, string Inactive)
{
    /// <summary>Reads the two bone names from an item's table.</summary>
    /// <param name="ending">The end of their keys: "Hp1" for "attachHp1" and "hangHp1".</param>
    public static HangPoints Read(LuaTable table, string ending) => new(table.Get($"attach{ending}", ""), table.Get($"hang{ending}", ""));
}

/// <summary>An item of equipment, as a Lua table describes it.</summary>
public sealed class Equip
{
    private Equip(LuaTable table, LuaTable hangData, int scrollLayer, bool isSecond)
    {
        modelId = table.Get("modelId", 0);
        intensifyLv = table.Get("intensifyLv", 0);
        quality = table.Get("quality", 0);
        addCount = table.Get("addCount", 0);
        isWing = table.Get("isWing", false);
        isDevilPet = table.Get("isDevilPet", false);
        bool isFirstPair = (table.Get("primary", false) || isWing || isDevilPet || table.Get("isTempWeapon", false)) != isSecond;
        Normal = HangPoints.Read(hangData, isFirstPair ? "Hp" : "Hp1");
        Riding = HangPoints.Read(hangData, isFirstPair ? "MountHp" : "MountHp1");
        if (isSecond) return;
        (isSpecial, this.scrollLayer) = (table.Get("isSpecial", false), scrollLayer);
        if (hangData.Get("type", 0) == 1) Second = new Equip(table, hangData, 0, isSecond: true);
        if (!isFirstPair) return;
        (Skill, Special) = (HangPoints.Read(hangData, "Hp2"), HangPoints.Read(hangData, "Hp3"));
    }

    public int modelId { get; }

    public int intensifyLv { get; }

    public int quality { get; }

    public int addCount { get; }

    public int scrollLayer { get; }

    public bool isSpecial { get; }

    public bool isWing { get; }

    public bool isDevilPet { get; }

    /// <summary>Whether the item is wings or a pet. Their models are stored with those of the characters.</summary>
    public bool IsAlive => isWing || isDevilPet;

    public HangPoints Normal { get; }

    public HangPoints Riding { get; }

    /// <summary>
    /// The bones that hold the item during a skill that moves it (active), and after that skill (inactive). Without an active bone, the skill
    /// hides the item.
    /// </summary>
    public HangPoints Skill { get; } = new("", "");

    /// <summary>Like <see cref="Skill"/>, but the active bone is first searched below "HP_special_mountpoint".</summary>
    public HangPoints Special { get; } = new("", "");

    /// <summary>A second copy of the item, for the other hand; null for a single item.</summary>
    public Equip? Second { get; }

    /// <summary>Reads an item of equipment from a table; null when the table describes none.</summary>
    /// <param name="scrollLayer">1 or 2 for a model inside a scroll view, which clips it at its edge; otherwise 0.</param>
    public static Equip? Read(LuaTable table, int scrollLayer) =>
        table.Get("modelId", 0) != 0 && table.Get<LuaTable>("hangData") is { } hangData ? new Equip(table, hangData, scrollLayer, isSecond: false) : null;
}

/// <summary>Loads the model of an item of equipment.</summary>
public sealed class EquipModelLoadTask(Equip equip) : PrefabLoadTask(
    equip.IsAlive ? $"character/{equip.modelId}/prefabs/{equip.modelId}_skeleton.prefab" : $"Item/{equip.modelId}/prefabs/{equip.modelId}.prefab",
    equip.IsAlive ? $"{equip.modelId}_skeleton" : $"{equip.modelId}",
    null)
{
    /// <summary>The item to show. May be replaced by one with the same model, but other materials or bones.</summary>
    internal Equip Equip { get; set; } = equip;

    /// <summary>The animator of an item with animations of its own, such as wings and some weapons; null for other items.</summary>
    public Animator? weaponAnimator => modelObj.OrNull()?.GetComponentInChildren<Animator>(includeInactive: true);

    public override string ToString() => $"EquipModelInfo {{ modelId={Equip.modelId} }}";
}
