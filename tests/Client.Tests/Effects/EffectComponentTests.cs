/*
 * Checks for many effect components that an instance from the pool plays like a new one. Make
 * builds an inactive template with the component and three pieces, and Fill sets its public fields
 * by reflection, so that a component needs no setup code of its own. The test records the first
 * play, disturbs the instance in several ways, returns it and records it again. Any trace that the
 * component failed to reset appears as a difference between the recordings.
 */
using System.Collections;
using System.Reflection;
using Addons.Pooling;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;
using Framework;
using KX;
using KX.Game;
using KX.Tools;

namespace Client.Tests.Effects;

/// <summary>Effect components, including those that the sample game doesn't use.</summary>
public sealed class EffectComponentTests : IDisposable
{
    private static readonly Type[] kinds =
    [
        typeof(AKaMoSi), typeof(AKaMoSi_Ctrl), typeof(BezierPathCtrl), typeof(CharacterAlphaCtrl), typeof(CircleCreate), typeof(ColorCurveController),
        typeof(CustomPlayEffects), typeof(CustomPlayLight), typeof(CustomPlayTransform), typeof(DelayCloseEffect), typeof(DelayEx), typeof(DelayPlay),
        typeof(DubuyaoCtrl), typeof(Effect_Lightning_a), typeof(EffectAlterOffset), typeof(EffectHeightOnGround), typeof(EffectSelfMoveBase),
        typeof(EffectSpeedCtrl), typeof(EffectXifengciHelper), typeof(HeiLongBo), typeof(HeiLongBoCtrl), typeof(LightweightParticleSystem), typeof(LightweightTRS),
        typeof(LunethUvAnimation), typeof(MatAlphaOut), typeof(MotionTransform), typeof(MultipleArrowsCtrl), typeof(NewRendererSortingingOrder), typeof(RandomShow),
        typeof(RendererSortingOrder), typeof(ResetTrailRendererPos), typeof(ScaleCurve), typeof(Shenglinggong), typeof(TrailRendererHelper), typeof(UVAnimation),
        typeof(WendiniCtrl), typeof(Youhun), typeof(YouhunCtrl), typeof(Youhun_FlyCtrl), typeof(YunShiYu), typeof(ZhangXinLei_Extra),
    ];

    private readonly SpawnPool pool = new GameObject("pool").AddComponent<SpawnPool>();

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// Pairs each component type with both states of its pieces, since a component may have to show
    /// hidden pieces or hide visible ones.
    /// </summary>
    public static TheoryData<Type, bool> Kinds => [.. from kind in kinds from isSeen in (bool[])[true, false] select (kind, isSeen)];

    /// <param name="isSeen">Whether the parts that the component controls are active in the template.</param>
    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_reused_effect_component_plays_like_a_new_one(Type kind, bool isSeen)
    {
        var template = Make(kind, isSeen);
        pool.CreatePool("effect", template);
        GameLoop.RunFrame(0.01);
        var (other, used) = (Spawn(), Spawn());
        pool.Despawn(other);
        pool.Despawn(used);
        // Both instances are destroyed while they wait in the pool. The next Spawn must still
        // deliver a living object.
        EngineObject.DestroyNow(other);
        EngineObject.DestroyNow(used);

        used = Spawn();
        var first = SkillEffectTests.Watch(used.Transform);
        pool.Despawn(used);
        Assert.Same(used, Spawn());
        // Eight frames are 0.32 s, just past the 0.3 s that Fill gives to empty times, so such
        // delays run out. Switching the object off and on then interrupts the play midway.
        for (int i = 0; i < 8; i++) GameLoop.RunFrame(0.04);
        used.SetActive(false);
        GameLoop.RunFrame(0.04);
        used.SetActive(true);
        for (int i = 0; i < 4; i++) GameLoop.RunFrame(0.04);
        pool.Despawn(used);
        Assert.Same(used, Spawn());
        Assert.Empty(SkillEffectTests.Compare(first, first, SkillEffectTests.Watch(used.Transform)));
    }

    private GameObject Spawn()
    {
        // The same seed before each spawn gives random components the same numbers, so that
        // differences come from reuse alone.
        SharedRandom.Seed(0);
        return pool.Spawn("effect");
    }

    /// <summary>Creates an effect with a component and three child objects.</summary>
    /// <param name="isSeen">Whether the child objects are active.</param>
    private static GameObject Make(Type kind, bool isSeen)
    {
        var effect = new GameObject("effect");
        // Inactive from the start, so the component doesn't wake before Fill has set its fields.
        effect.SetActive(false);
        effect.AddComponent<MeshRenderer>().SharedMaterial = Look();
        GameObject[] pieces = [.. ((string[])["point 1", "point 2", "point 3"]).Select(name => Piece(name, effect, isSeen))];
        var leader = effect.AddComponent(kind);
        Fill(leader, pieces);
        return effect;
    }

    private static GameObject Piece(string name, GameObject effect, bool isSeen)
    {
        var piece = new GameObject(name);
        piece.SetActive(isSeen);
        piece.Transform.SetParent(effect.Transform, keepWorldPlacement: false);
        // A mesh, a trail and particles on each piece let Value find whatever kind of renderer or
        // particle system a field asks for.
        piece.AddComponent<MeshRenderer>().SharedMaterial = Look();
        piece.AddComponent<TrailRenderer>();
        piece.AddComponent<ParticleSystem>();
        return piece;
    }

    /// <summary>
    /// A new material per call keeps a change to one piece from showing on another.
    /// </summary>
    private static Material Look() => new(Shader.Find("Engine/Lit"));

    /// <summary>
    /// Sets public fields that are still at an empty default and leaves other numbers alone.
    /// Read-only fields and those marked with RuntimeAttribute are skipped.
    /// </summary>
    private static void Fill(object leader, GameObject[] pieces)
    {
        // Pieces are handed out in field order, and from the third on the last one is repeated. A
        // curve field also uses up a turn.
        int next = 0;
        foreach (var field in leader.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            if (field.IsInitOnly || field.IsDefined(typeof(RuntimeAttribute))) continue;
            // The first matching case wins. Only switches whose names start with isOpen or use are
            // turned on, other booleans stay false. Zero times and vectors get small values, as
            // they could otherwise have no visible effect.
            if (field.GetValue(leader) is false && (field.Name.StartsWith("isOpen") || field.Name.StartsWith("use"))) field.SetValue(leader, true);
            else if (field.GetValue(leader) is 0f) field.SetValue(leader, 0.3f);
            else if (field.GetValue(leader) is Vector3 { X: 0, Y: 0, Z: 0 }) field.SetValue(leader, new Vector3(0.3f, 0.2f, 0.5f));
            else if (field.FieldType == typeof(Vector3[])) field.SetValue(leader, new[] { Vector3.UnitX, Vector3.One });
            else if (Value(field.FieldType, pieces[Math.Min(next, 2)]) is { } value)
            {
                field.SetValue(leader, value);
                next++;
            }
            else if (field.GetValue(leader) is IList { IsFixedSize: false } list && field.FieldType.GenericTypeArguments is [var element])
            {
                foreach (var piece in pieces)
                {
                    // Lists get one entry per piece: the piece or its component if the type fits,
                    // otherwise a new object.
                    object entry = Value(element, piece) ?? Activator.CreateInstance(element)!;
                    // Plain entries are filled in turn, with their own count of pieces. This comes
                    // before Add, because a struct is copied into the list and later changes would
                    // be lost.
                    if (entry is not EngineObject) Fill(entry, pieces);
                    list.Add(entry);
                }
            }
        }
    }

    /// <summary>
    /// Returns null for a type it doesn't know or a component that the piece lacks, and Fill then
    /// tries its next case.
    /// </summary>
    private static object? Value(Type type, GameObject piece) =>
        type == typeof(GameObject) ? piece
        : type == typeof(Transform) ? piece.Transform
        : type.IsAssignableTo(typeof(Component)) ? piece.GetComponent(type)
        : type == typeof(AnimationCurve) ? AnimationCurve.Linear(0, 0.5f, 1, 1)
        : null;
}
