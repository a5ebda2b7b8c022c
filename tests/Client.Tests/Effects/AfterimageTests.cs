/*
 * Checks effects that leave fading copies behind: ghosts of a moving body, weapon copies at
 * several points, and the fade of a material itself. The shared effect object starts inactive, so
 * a test can set the fields of a component before it is enabled. Time passes only through
 * GameLoop.RunFrame in steps of Frame, which makes the number of visible copies predictable.
 * Ghosts are looked up among the scene's roots, while weapon copies are counted below the effect.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace Client.Tests.Effects;

/// <summary>Afterimages, and copies of weapons that fade.</summary>
public sealed class AfterimageTests : IDisposable
{
    private const float Frame = 0.05f;

    private readonly GameObject effect = new("effect");

    public AfterimageTests() => effect.SetActive(false);

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// A lifetime of 0.5 s at one ghost per 0.1 s leaves 5 visible. At speed 10 the body covers the
    /// distance of 1 in 0.1 s as well, so it also shows 5, and a body at rest shows none.
    /// </summary>
    [Theory]
    [InlineData(GhostShadowType.Time, 0, 5)]
    [InlineData(GhostShadowType.Distance, 0, 0)]
    [InlineData(GhostShadowType.Distance, 10, 5)]
    public void Afterimages_appear_at_intervals_of_time_or_distance_and_expire_after_their_lifetime(GhostShadowType kind, float speed, int shown)
    {
        var body = Sword(effect.Transform);
        var trail = effect.AddComponent<GhostShadow>();
        (trail.shadowTypeInt, trail.nextCreateIntervalTime, trail.intervalDis, trail.lifeTime) = ((int)kind, 0.1f, 1, 0.5f);
        (trail.isAddCharacterAlphaCtrl, trail.destroyTime) = (true, 2);
        effect.SetActive(true);
        trail.Open();
        for (float time = 0; time < 2; time += Frame)
        {
            effect.Transform.Position += new Vector3(speed * Frame, 0, 0);
            GameLoop.RunFrame(Frame);
        }

        var ghosts = Ghosts();
        Assert.Equal(shown, ghosts.Count(static ghost => ghost.ActiveSelf));
        // Two seconds produce far more ghosts than this, so expired ones must be reused. One spare
        // is tolerated.
        Assert.InRange(ghosts.Length, shown, shown + 1);
        // Ghosts of a moving body stand at different places, those of a resting body all at the
        // same one.
        Assert.Equal(speed > 0 ? shown : Math.Min(shown, 1), ghosts.Where(static ghost => ghost.ActiveSelf).Select(static ghost => ghost.Transform.Position.X).Distinct().Count());
        // The ghosts fade, but the body's own material must keep its full alpha.
        Assert.Equal(1, body.SharedMaterial!.Color.A);

        // A change of scene may destroy them.
        foreach (var ghost in ghosts) EngineObject.Destroy(ghost);
        Run(0.5f);
        // Run doesn't move the effect, so only the timed kind makes new ghosts after the loss.
        Assert.Equal(kind == GhostShadowType.Time, Ghosts().Length > 0);

        trail.Close();
        Run(1);
        Assert.DoesNotContain(Ghosts(), static ghost => ghost.ActiveSelf);
        // Closing first leaves the ghosts hidden. They are destroyed once destroyTime, 2 s, has
        // passed too.
        Run(2);
        Assert.Empty(Ghosts());
    }

    [Fact]
    public void Weapon_copies_appear_one_after_the_other_and_each_stays_for_the_fade_out_time()
    {
        var (_, points) = ShowWeaponCopies();
        string[] seen = [.. Enumerable.Range(0, 7).Select(_ =>
        {
            GameLoop.RunFrame(Frame);
            return string.Concat(points.Select(static point => point.ActiveSelf ? '|' : '.'));
        })];
        // One more point lights up per frame. A copy that stays for 2.5 frames is seen in three,
        // so the first is gone in the fourth.
        Assert.Equal(["|...", "||..", "|||.", ".|||", "..||", "...|", "...."], seen);
    }

    [Fact]
    public void Copies_of_a_weapon_in_an_effect_are_reused_until_the_weapon_changes()
    {
        var (ring, _) = ShowWeaponCopies();
        Run(1);
        int copies = Count();
        ring.EnableResetInfo();
        ring.Open2();
        Run(1);
        Assert.Equal(copies, Count());
        ring.EnableResetInfo();
        // Another id and weapon must discard the old copies: one frame later only two renderers
        // are left below the effect.
        ring.Open(402, Sword(null).GameObject);
        Run(Frame);
        Assert.Equal(2, Count());

        int Count()
        {
            var found = new List<MeshRenderer>();
            // Points whose copies have faded are inactive, and the search would miss what is below
            // them.
            effect.GetComponentsInChildren(found, includeInactive: true);
            return found.Count;
        }
    }

    [Fact]
    public void A_fade_can_be_paused_and_restarts_from_its_start_colour_each_time_its_object_is_enabled()
    {
        var sword = Sword(effect.Transform);
        var alpha = effect.AddComponent<CharacterAlphaCtrl>();
        (alpha.fadeOutTime, alpha.isRealSkill, alpha.realSkillColor) = (1, true, Color.Red);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            // The start colour is there as soon as the object is enabled, before Open starts the
            // fade.
            Assert.Equal(Color.Red, sword.SharedMaterial!.Color);
            alpha.Open();
            Run(0.5f);
            Assert.Equal(0.5f, sword.SharedMaterial.Color.A, 0.01f);
            // Close only pauses: the alpha stays at 0.5, and the original white returns when the
            // object is disabled.
            alpha.Close();
            Run(0.5f);
            Assert.Equal(0.5f, sword.SharedMaterial.Color.A, 0.01f);
            effect.SetActive(false);
            Assert.Equal(Color.White, sword.SharedMaterial.Color);
        }
    }

    /// <summary>Starts an effect that shows copies of a weapon at four points.</summary>
    private (PilihuixuanzhanCtrl Ring, GameObject[] Points) ShowWeaponCopies()
    {
        var points = Enumerable.Range(0, 4).Select(index => new GameObject($"point {index}")).ToArray();
        foreach (var point in points) point.Transform.SetParent(effect.Transform);
        var ring = effect.AddComponent<PilihuixuanzhanCtrl>();
        (ring.showIntervalTime, ring.fadeOutTime) = (Frame, Frame * 2.5f);
        effect.SetActive(true);
        ring.EnableResetInfo();
        ring.Open(401, Sword(null).GameObject);
        return (ring, points);
    }

    private static MeshRenderer Sword(Transform? parent)
    {
        var sword = new GameObject("sword");
        sword.Transform.SetParent(parent);
        var renderer = sword.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = new Material(Shader.Find("Engine/Lit")) { Color = Color.White };
        return renderer;
    }

    private static GameObject[] Ghosts() => [.. Scenes.Active.Roots.Where(static root => root.Name == "Ghost")];

    private static void Run(float seconds)
    {
        // Stopping at half a frame keeps rounding errors from adding or losing a frame, so 0.5 s
        // are 10 frames.
        for (float left = seconds; left > Frame / 2; left -= Frame) GameLoop.RunFrame(Frame);
    }
}
