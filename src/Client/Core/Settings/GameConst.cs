/*
 * Names the numbers, object names and path patterns that separate parts of the game have to agree
 * on, so a changed value must be matched wherever scripts or content repeat it. Nothing is
 * computed here: the constants are compiled into the code that uses them, and a path pattern
 * becomes a path only when a caller fills in its placeholders. The last group differs, since its
 * fields are mutable, shared by the whole process and filled in at run time. Texts reads LANGUAGES
 * from there whenever a text is asked for.
 */
namespace KX.Const;

/// <summary>Constants that code, scripts and content share, and a few values that are set at run time.</summary>
public static class GameConst
{
    // ---- Screen ----------------------------------------------------------------------------------------------

    public const int PORTAIT = 1001;
    public const int LANDSCAPE_3D = 1003;
    public const int LANDSCAPE_25D_NEAR = 1007;
    public const int LANDSCAPE_25D = 1008;
    public const int LANDSCAPE_25D_FAR = 1009;
    public const int ORIENTATION_LEFT = 0;
    public const int ORIENTATION_RIGHT = 1;
    /// <summary>
    /// The base of both design sizes below. As compile-time constants they already have their
    /// values when the vectors are initialized, wherever those are declared.
    /// </summary>
    public const int DESIGN_LAND_W = 1334;
    public const int DESIGN_LAND_H = 750;
    public const int SCREEN_BRIGHTNESS = 160;

    /// <summary>
    /// Readonly fields rather than constants, because a struct such as Vector2 can't be const.
    /// Portrait swaps the two numbers: 750 by 1334.
    /// </summary>
    public static readonly Vector2 DESIGN_LANDSCAPE = new(DESIGN_LAND_W, DESIGN_LAND_H);
    public static readonly Vector2 DESIGN_PORTRAIT = new(DESIGN_LAND_H, DESIGN_LAND_W);

    // ---- Interface -------------------------------------------------------------------------------------------

    public const string ROOT_CANVAS_PREFAB = "Prefabs/UICanvas";
    public const string ROOT_CANVAS_GO_NAME = "UICanvas";
    public const string ROOT_3D_CANVAS_PREFAB = "Prefabs/UI3DCanvas";
    public const string ROOT_3D_CANVAS_NAME = "UI3DCanvas";
    public const string DOWNLOAD_EX_NAME = "download_ex_panel";
    public const string HIERARCHY_NODEITEM = "gui/prefabs/hierarchy_panel/node_item.prefab";

    public const string UI_ATLAS_MAIN = "main_atlas";
    public const string UI_ATLAS_HUD = "hud_atlas";
    public const string UI_ATLAS_COMMON = "common_atlas";
    public const string UI_ATLAS_EXPRESSION = "expression_atlas";
    /// <summary>
    /// The one atlas name here with a placeholder: 3 gives "skill_icon_3_atlas". Unformatted, it
    /// names no atlas.
    /// </summary>
    public const string UI_ATLAS_SKILL_ICON_SCHOOL = "skill_icon_{0}_atlas";
    public const string UI_ATLAS_GAME_HUD = "game_hud_atlas";
    /// <summary>
    /// The same atlas as UI_ATLAS_MAIN, so renaming that atlas means changing both constants.
    /// </summary>
    public const string UI_ATLAS_TOPLOGO = "main_atlas";

    /// <summary>
    /// These four start at 1, so a variable left at 0 matches none of them. With the UI_PANEL
    /// values below, 0 is a real state, UI_PANEL_NORMAL.
    /// </summary>
    public const int UI_OPEN_DONOTHING = 1;
    public const int UI_OPEN_DESTROY = 2;
    public const int UI_OPEN_HIDE = 3;
    public const int UI_OPEN_FIXED = 4;
    public const int UI_LOAD_SYNC = 1;
    public const int UI_LOAD_ASYNC = 2;
    public const int UI_PANEL_NORMAL = 0;
    public const int UI_PANEL_HIDE = 1;
    public const int UI_PANEL_BEHIDE = 2;
    public const int LOWEST_PANEL_DEPTH = 12000;
    public const int HIGHEST_PANEL_DEPTH = 15000;

    // ---- Resource paths --------------------------------------------------------------------------------------

    public const string RES_CHARACTER_ROOT = "character";
    /// <summary>
    /// Written with a capital, unlike the other roots. BUNDLE_PATH_ITEM repeats this spelling, so
    /// change both together.
    /// </summary>
    public const string RES_ITEM_ROOT = "Item";
    public const string RES_SCENE_ROOT = "scene";
    public const string RES_LEVEL_ROOT = "level";
    public const string RES_EFFECT_ROOT = "effect";
    public const string RES_UI_ROOT = "gui";
    public const string MODEL_ROOT = "ModelRoot";

    public const string ANIMATOR_NPC_FMT = "character/{0}/ani/{1}.controller";
    /// <summary>
    /// Uses {0} twice and takes no second argument: "1001" gives
    /// "character/1001/ani/1001_ani.controller".
    /// </summary>
    public const string ANIMATOR_PLAYER_FMT = "character/{0}/ani/{0}_ani.controller";
    /// <summary>
    /// Takes the same two arguments as ANIMATOR_NPC_FMT. It isn't just that path with a prefix,
    /// since "Character" has a capital here.
    /// </summary>
    public const string ANIMATOR_NPC_RES_CHECK_FMT = "Assets/Res/Character/{0}/ani/{1}.controller";
    public const string PATH_FORMAT_JUMP_MOVE_CLIP = "Adapter/Ani/JumpMove/{0}.anim";
    public const string BUNDLE_PATH_SIMPLE_FMT = "character/{0}/prefabs/{1}.prefab";
    public const string BUNDLE_PATH_ITEM = "Item/{0}/prefabs/{1}.prefab";
    public const string BUNDLE_PATH_EFFECT = "effect/prefabs/{0}/{1}.prefab";
    public const string ACTOR_PATH_FMT = "adapter/actors/{0}.prefab";

    public const int ASSET_TYPE_OTHER = 0;
    public const int ASSET_TYPE_LEVEL = 1;
    public const int ASSET_TYPE_UI = 2;

    // ---- Equipment, loot and colliders -----------------------------------------------------------------------

    public const int EQUIP_MODEL_PRIMARY_WEAPON = 0;
    public const int EQUIP_MODEL_SECONDARY_WEAPON = 1;
    public const int MAX_EQUIP_COUNT = 5;

    /// <summary>
    /// Text, although it consists of digits, so comparing it with a numeric id needs a conversion.
    /// </summary>
    public const string DEFAULT_DROP_ITEM_MODEL_ID = "21002";
    public const int TRIGGER_DROP_ITEM_TYPE = 22;
    public const string DROP_ITEM_SPAWN_ANIM = "spawn";
    public const float DROP_ITEM_COLLIDER_RADIUS = 0.2f;
    public const float DROP_ITEM_COLLIDER_HEIGHT = 0.5f;
    public const float DEFAULT_CAPSULECOLLIDER_RADIUS = 0.5f;
    public const float DEFAULT_CAPSULECOLLIDER_HEIGHT = 2;
    public const int TRIGGER_INVALID_RANGE = 1;
    public const int MONSTER_TYPE_PASSIVE = 1;

    // ---- Tolerances and sound --------------------------------------------------------------------------------

    public const double NET_MAX_VARIANCE = 1e-05;
    /// <summary>
    /// A float literal widened to double, so it holds about 0.00009999999747 and doesn't equal the
    /// double 0.0001. NET_MAX_VARIANCE is a true double literal.
    /// </summary>
    public const double CAMERA_EPS = 0.0001f;
    public const string AUDIO_HEIGHT_PARAM_NAME = "height";
    public const float AUDIO_HEIGHT_RESET_OFFSET = 2;

    // ---- Shaders ---------------------------------------------------------------------------------------------

    public const string charactorShader = "SRP/Charactor";
    /// <summary>
    /// From here on, each value repeats its constant's name. The values have to match the
    /// properties in the shaders letter for letter, which the compiler can't check.
    /// </summary>
    public const string _Cull = "_Cull";
    public const string _SrcBlend = "_SrcBlend";
    public const string _DstBlend = "_DstBlend";
    public const string _StencilComp = "_StencilComp";
    public const string _Stencil = "_Stencil";
    public const string _StencilWriteMask = "_StencilWriteMask";
    public const string _StencilReadMask = "_StencilReadMask";
    public const string _LightIntensity = "_LightIntensity";

    // ---- Set at run time -------------------------------------------------------------------------------------

    /// <summary>The width of the screen in pixels when the game started. Only stored.</summary>
    public static int originScreenWidth;
    /// <summary>The height of the screen in pixels when the game started. Only stored.</summary>
    public static int originScreenHeight;

    /// <summary>The translations of the program's own texts, by the text in the code; see <see cref="KX.Core.Texts"/>.</summary>
    public static Dictionary<string, string> LANGUAGES = [];

    /// <summary>
    /// Null until something assigns it, so readers have to allow for null.
    /// </summary>
    public static string? tmpFlag;
}
