using Engine.Animation;
using Engine.Assets;
using Engine.Graphics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Events;
using Framework;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.DevTools;

/// <summary>Puts the hero into a scene without a server, on foot or on wings. Space takes off and lands, Q and E lead up and down.</summary>
/// <remarks>Its frame comes after that of his motor, which would keep him to the ground.</remarks>
[FrameOrder(100)]
public sealed class FreeWalkSceneEntity : Behaviour
{
    private const string Avatar = "Adapter/Prefabs/DefaultAvatar.txt";
    private const string Overlay = "Adapter/Prefabs/FreeWalkUI.prefab";
    private const string Back = "HP_back";
    private const float Reach = 100;

    /// <summary>Ground so far below his feet holds him.</summary>
    private const float Foothold = 0.05f;

    private GameObject? overlay;
    private Label? heightText;
    private GameObject? wingObj;
    private bool flyStart;
    private float height;

    /// <summary>Where he comes in; without it, at the scene's middle.</summary>
    [Stored] public Transform? startPos { get; set; }

    /// <summary>How fast he rises and sinks, in metres a second.</summary>
    [Stored] public float flyUpDownSpeed { get; set; } = 5;

    /// <summary>What carries him.</summary>
    [Stored] public string wingPath { get; set; } = "";

    /// <summary>Keys that come to a part of the interface are not for the walk.</summary>
    internal static bool HearsKeys => !EventSystem.Current.OrNull()?.Selected;

    protected override void OnFirstFrame()
    {
        WakeHero(startPos.OrNull()?.Position ?? default);
        // Its buttons lie over the interface of the game.
        var layer = Facade.GetManager<UIManager>().GetParentPrefab("Common");
        overlay = ResourceManager.Instantiate(Overlay, layer, worldPositionStays: false);
        heightText = overlay.OrNull()?.Transform.Find("HeightArea/HeightText").OrNull()?.GetComponent<Label>();
    }

    protected override void OnFrame()
    {
        if (EntityMainPlayer.p.OrNull() is not { } hero || hero.positionAgent.OrNull() is not { } agent) return;
        ShaderGlobals.SetFloat("_CharacterHeight", agent.Position.Y);
        if (HearsKeys && Keyboard.WasPressed(Key.Space)) Fly(hero, !flyStart);
        if (flyStart) Steer(hero, agent);
        if (heightText) heightText.Text = flyStart ? $"当前高度: {HeightOf(hero, agent.Position):0.00}" : "";
    }

    protected override void OnDestroy() => Destroy(overlay);

    /// <summary>The scripts make him as they always do; the text gives the function for it.</summary>
    private static void WakeHero(Vector3 at)
    {
        using var text = Facade.GetManager<ResourcesManager>().LoadAsset(Avatar, typeof(TextAsset), ResourceManager.DefaultCacheTime);
        if (text.asset is not TextAsset avatar || Facade.GetManager<LuaManager>().DoString(avatar.Text) is not [LuaFunction wake, ..]) return;
        using (wake) wake.Call(at);
        EntityMainPlayer.p.OrNull()?.AdsorbToNavMesh();
    }

    // ---- In the air ------------------------------------------------------------------------------------------

    private void Fly(EntityMainPlayer hero, bool flies)
    {
        flyStart = hero.forbidFreeFall = flies;
        height = hero.positionAgent!.Position.Y;
        if (flies)
        {
            // He may be on his way somewhere.
            hero.motorView.OrNull()?.StopNavigation();
            PutOnWings(hero);
        }

        // His wings hear it with him.
        hero.ChangeFlyState(flies);
        hero.flyForbidMove = false;
        if (flies) return;

        hero.wingAnim = null;
        Destroy(wingObj);
        // However low he takes the wings off, nothing else brings him down.
        var place = hero.positionAgent.Position;
        hero.CheckFreeFall(place.X, place.Y, place.Z, Foothold);
    }

    private void PutOnWings(EntityMainPlayer hero)
    {
        wingObj = ResourceManager.Instantiate(wingPath, hero.GetBone(Back), worldPositionStays: false);
        if (!wingObj) return;
        hero.wingAnim = wingObj.GetComponentInChildren<Animator>();
        hero.wingAnim.OrNull()?.SetTrigger(AnimatorView.FLY_START);
        hero.SetAnimatorTrigger(AnimatorView.FLY_START_READY, true);
        hero.SetAnimatorTrigger(AnimatorView.FLY_START, true);
    }

    private void Steer(EntityMainPlayer hero, Transform agent)
    {
        hero.isFreeFall = false;
        float way = !HearsKeys ? 0 : Keyboard.IsHeld(Key.Q) ? 1 : Keyboard.IsHeld(Key.E) ? -1 : 0;
        var place = agent.Position;
        height += way * flyUpDownSpeed * Time.DeltaTime;
        height = MathF.Max(height, hero.GetMapHeight(place.X, height, place.Z));
        agent.Position = place with { Y = height };
    }

    /// <summary>Over the ground, or over the level of the sea where there is none below.</summary>
    private static float HeightOf(EntityMainPlayer hero, Vector3 place) =>
        MoveUtil.CheckDownRayCast(hero, place + Vector3.UnitY, out var hit, Reach) ? MathF.Max(0, place.Y - hit.Point.Y) : place.Y;
}
