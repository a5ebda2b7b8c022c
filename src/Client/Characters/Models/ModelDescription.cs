using Scripting;

namespace KX.Game;

/// <summary>The requested appearance of a character or object, read from its Lua table.</summary>
public sealed record ModelDescription
{
    private ModelDescription(LuaTable table)
    {
        hideModel = table.Get("hideModel", false);
        modelId = table.Get("modelId", 0);
        isItem = table.Get("isItem", false);
        modelSubId = table.Get("modelSubId", 0);
        animatorInfo = table.Get<string>("animatorInfo");
        noAnim = table.Get("noAnim", false);
        isUI = table.Get("isUI", false);
        material = table.Get<int[]>("material");
        intensifyLv = table.Get("intensifyLv", 0);
        isEquip = table.Get("isEquip", false);
        physiqueId = table.Get("physiqueId", 0);
        key = table.Get("key", "");
        quality = table.Get("quality", 0);
        addCount = table.Get("addCount", 0);
        scrollLayer = table.Get("scrollLayer", 0);
        hasShadow = table.Get("hasShadow", true);
        isSpecial = table.Get("isSpecial", false);
        isNpc = table.Get("isNpc", false);
        isSceneHaveHigh = table.Get("isSceneHaveHigh", false);
        sortingOrder = table.Get("sortingOrder", 0);
        limitShader = table.Get("limitShader", false);
        modelInfo = table.Get<LuaTable>("modelInfo");
        physique = modelInfo?.Get("physique", 0) ?? 0;
        qualityLevel = table.Get("qualityLevel", 0);
        modelScale = table.Get("modelScale", 1f);
        flyAnime = table.Get("flyAnime", false);
        weaponsInfo = table.Get<LuaTable>("weaponsInfo");
    }

    // ---- Model -----------------------------------------------------------------------------------------------

    public bool hideModel { get; }

    /// <summary>Whether a model is requested, in one piece or as a modular character.</summary>
    public bool IsSomething => modelId != 0 || modelInfo is not null;

    /// <summary>The id of a model in one piece; 0 for a modular character.</summary>
    public int modelId { get; }

    public bool isItem { get; }

    public int modelSubId { get; }

    /// <summary>The table with the parts of a modular character.</summary>
    public LuaTable? modelInfo { get; }

    /// <summary>The id of a modular character's skeleton. A copy, since scripts may change <see cref="modelInfo"/> later.</summary>
    public int physique { get; }

    public LuaTable? weaponsInfo { get; }

    public float modelScale { get; }

    // ---- Animation -------------------------------------------------------------------------------------------

    /// <summary>The name of the animator controller, if it isn't the model's own.</summary>
    public string? animatorInfo { get; }

    public bool noAnim { get; }

    public bool flyAnime { get; }

    // ---- Materials -------------------------------------------------------------------------------------------

    public bool isUI { get; }

    public int[]? material { get; }

    public int intensifyLv { get; }

    public bool isEquip { get; }

    public int physiqueId { get; }

    public string key { get; }

    public int quality { get; }

    public int addCount { get; }

    public int scrollLayer { get; }

    public bool hasShadow { get; }

    public bool isSpecial { get; }

    public bool isNpc { get; }

    public bool isSceneHaveHigh { get; }

    public int sortingOrder { get; }

    public bool limitShader { get; }

    public int qualityLevel { get; }

    public static ModelDescription Read(LuaTable table) => new(table);

    public bool isAvatar => modelId == 0 && modelInfo is not null;

    /// <summary>Whether two descriptions request the same model or, for modular characters, the same skeleton.</summary>
    public bool IsSameModelAs(ModelDescription? other) =>
        other is not null && isAvatar == other.isAvatar && physique == other.physique && modelId == other.modelId && isItem == other.isItem && isUI == other.isUI
        && physiqueId == other.physiqueId && (physiqueId == 0 || key == other.key);
}
