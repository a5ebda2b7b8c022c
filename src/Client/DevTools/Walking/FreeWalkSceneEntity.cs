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

/// <summary>Lets the hero explore a scene without a server, walking or flying. Space takes off and lands; in flight, Q ascends, E descends.</summary>
/// <remarks>Updated after the hero's motor, which would otherwise keep the hero on the ground.</remarks>
[FrameOrder(100)]
public sealed class FreeWalkSceneEntity : Behaviour
{
    private const string Avatar = "Adapter/Prefabs/DefaultAvatar.txt";
    private const string Overlay = "Adapter/Prefabs/FreeWalkUI.prefab";
    private const string Back = "HP_back";
    private const float Reach = 100;

    /// <summary>The maximum distance between feet and ground, in metres, at which the hero stands and doesn't fall after a flight.</summary>
    private const float GroundTolerance = 0.05f;

    private GameObject? overlay;
    private Label? heightText;
    private GameObject? wingObj;
    private bool flyStart;
    private float height;

    /// <summary>The spawn point of the hero; without one, the origin of the scene.</summary>
    [Stored] public Transform? startPos { get; set; }

    /// <summary>The vertical speed during flight, in m/s.</summary>
    [Stored] public float flyUpDownSpeed { get; set; } = 5;

    /// <summary>The path of the wings' prefab.</summary>
    [Stored] public string wingPath { get; set; } = "";

    /// <summary>Whether keys control the hero: not while an interface element is selected, which receives them instead.</summary>
    internal static bool AcceptsKeys => !EventSystem.Current.OrNull()?.Selected;

    protected override void OnFirstFrame()
    {
        CreateHero(startPos.OrNull()?.Position ?? default);
        // The layer in front of the game's interface, so that the overlay's buttons can be pressed.
        var layer = Facade.GetManager<UIManager>().GetParentPrefab("Common");
        overlay = ResourceManager.Instantiate(Overlay, layer, worldPositionStays: false);
        heightText = overlay.OrNull()?.Transform.Find("HeightArea/HeightText").OrNull()?.GetComponent<Label>();
    }

    protected override void OnFrame()
    {
        if (EntityMainPlayer.p.OrNull() is not { } hero || hero.positionAgent.OrNull() is not { } agent) return;
        ShaderGlobals.SetFloat("_CharacterHeight", agent.Position.Y);
        if (AcceptsKeys && Keyboard.WasPressed(Key.Space)) Fly(hero, !flyStart);
        if (flyStart) Steer(hero, agent);
        if (heightText) heightText.Text = flyStart ? $"当前高度: {GetHeightAboveGround(hero, agent.Position):0.00}" : "";
    }

    protected override void OnDestroy() => Destroy(overlay);

    /// <summary>Creates the hero by the Lua function in the text asset <see cref="Avatar"/>, and puts it on the navigation mesh.</summary>
    private static void CreateHero(Vector3 at)
    {
        using var text = Facade.GetManager<ResourcesManager>().LoadAsset(Avatar, typeof(TextAsset), ResourceManager.DefaultCacheTime);
        if (text.asset is not TextAsset avatar || Facade.GetManager<LuaManager>().DoString(avatar.Text) is not [LuaFunction wake, ..]) return;
        using (wake) wake.Call(at);
        EntityMainPlayer.p.OrNull()?.AdsorbToNavMesh();
    }

    // ---- Flight ----------------------------------------------------------------------------------------------

    private void Fly(EntityMainPlayer hero, bool flies)
    {
        flyStart = hero.forbidFreeFall = flies;
        height = hero.positionAgent!.Position.Y;
        if (flies)
        {
            // The hero may be following a path.
            hero.motorView.OrNull()?.StopNavigation();
            AttachWings(hero);
        }

        // The wings' animator is notified, too.
        hero.ChangeFlyState(flies);
        hero.flyForbidMove = false;
        if (flies) return;

        hero.wingAnim = null;
        Destroy(wingObj);
        // Starts a fall from any height, since nothing else brings the hero down.
        var position = hero.positionAgent.Position;
        hero.CheckFreeFall(position.X, position.Y, position.Z, GroundTolerance);
    }

    private void AttachWings(EntityMainPlayer hero)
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
        float direction = !AcceptsKeys ? 0 : Keyboard.IsHeld(Key.Q) ? 1 : Keyboard.IsHeld(Key.E) ? -1 : 0;
        var position = agent.Position;
        height += direction * flyUpDownSpeed * Time.DeltaTime;
        height = MathF.Max(height, hero.GetMapHeight(position.X, height, position.Z));
        agent.Position = position with { Y = height };
    }

    /// <summary>Returns the height above the ground; above sea level (y = 0) if there is no ground within about 100 m below.</summary>
    private static float GetHeightAboveGround(EntityMainPlayer hero, Vector3 position) =>
        MoveUtil.CheckDownRayCast(hero, position + Vector3.UnitY, out var hit, Reach) ? MathF.Max(0, position.Y - hit.Point.Y) : position.Y;
}
