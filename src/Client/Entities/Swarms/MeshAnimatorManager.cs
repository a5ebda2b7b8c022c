using Framework;
using KX.Core;
using KX.Entites;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX;

/// <summary>The ids of the messages between scripts and swarms.</summary>
internal static class SwarmMessage
{
    /// <summary>Requests of the scripts, each with a table. Dead monsters stay until <see cref="Remove"/>. <see cref="Leave"/> removes all.</summary>
    public const long Create = 35, Hit = 37, Die = 38, Remove = 39, Leave = 9527;

    /// <summary>Notifications to the scripts: a monster has been created, has been removed, was tapped, begins an attack.</summary>
    public const long Created = 36, Gone = 40, Tapped = 41, Attacks = 42;
}

/// <summary>
/// Simulates swarms of small monsters that surround the hero, charge, attack and back off. Scripts reach it only by <see cref="Messager"/>.
/// </summary>
/// <remarks>All monsters are updated in one loop, and find their neighbours by a grid. They need neither colliders nor bones.</remarks>
public sealed class MeshAnimatorManager : Behaviour
{
    /// <summary>In metres: the maximum distance at which a monster notices others, and the one within which it backs off from those ahead.</summary>
    private const float PerceptionRange = 2, KeptDistance = 1;

    /// <summary>
    /// The distance in metres to others ahead at which a running monster stops, and to which one backs off. It differs from the distances at which
    /// they start, so that they don't start and stop again and again.
    /// </summary>
    private const float SettledDistance = 1.6f;

    private const float GiveWayAngle = 60;

    /// <summary>The radius of a monster for taps, in metres.</summary>
    private const float TapRadius = 0.5f;

    private readonly List<Monster> monsters = new(200);
    private readonly Dictionary<int, MowAttr> attrs = [];
    private readonly NeighbourGrid grid = new(PerceptionRange);
    private Transform? root;

    protected override void OnAdded()
    {
        Messager.Serve(SwarmMessage.Create, Create);
        Messager.Serve(SwarmMessage.Hit, table => Find(table)?.Hit(table.Get("skillId", 0) % 10));
        Messager.Serve(SwarmMessage.Die, table => Find(table)?.Die(table.Get("skillId", 0) % 10));
        Messager.Serve(SwarmMessage.Remove, Destroym);
        Messager.Serve(SwarmMessage.Leave, _ => LeaveMap());
        Facade.GetManager<InputManager>().eventInGameNaviClick += Tap;
    }

    // ---- Requests of the scripts -----------------------------------------------------------------------------

    private void Create(LuaTable table)
    {
        int modelId = table.Get("modelId", 0);
        if (!attrs.TryGetValue(modelId, out var attr)) attrs[modelId] = attr = new MowAttr(table);
        if (!root) (root = new GameObject("entity").Transform).SetParent(Transform);
        if (ResourceManager.Instantiate($"character/{modelId}/{modelId}.prefab", root) is not { } made) return;

        long id = table.Get("id", 0L);
        made.Name = $"{id}";
        var animator = made.GetOrAddComponent<MAnimator>();
        (animator.gbid, animator.speed, animator.tempSpeed) = (id, attr.speed, attr.speed);
        var data = new MonsterData(id, attr, animator)
        {
            place = new Vector3(table.Get("x", 0f), table.Get("y", 0f), table.Get("z", 0f)) * 0.01f,
            home = table.Get("home", Vector3.Zero),
            leashDistance = table.Get("strays", 0f),
        };
        data.Face(table.Get("w", 0f));
        monsters.Add(new Monster(made, data));
        var spawned = new LuaMowData();
        spawned.setup(id, made);
        Messager.BroadcastLuaMowData(SwarmMessage.Created, spawned);
    }

    private void Destroym(LuaTable table)
    {
        if (Find(table, dead: true) is not { } monster) return;
        monsters.Remove(monster);
        EngineObject.Destroy(monster.obj);
    }

    private void LeaveMap()
    {
        monsters.Clear();
        EngineObject.Destroy(root.OrNull()?.GameObject);
        root = null;
    }

    private Monster? Find(LuaTable table, bool dead = false)
    {
        long id = table.Get("id", 0L);
        return monsters.Find(monster => monster.data.id == id && (dead || !monster.died));
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    protected override void OnFixedStep()
    {
        if (monsters.Count == 0 || HeroTransforms.Agent.OrNull() is not { } player) return;
        var hero = player.Position;
        double now = Time.GameTime;
        float step = Time.FixedStep;
        grid.Clear();
        for (int i = 0; i < monsters.Count; i++)
            if (!monsters[i].died) grid.Add(i, monsters[i].data.place);

        for (int i = monsters.Count - 1; i >= 0; i--)
        {
            if (i >= monsters.Count) continue;
            var monster = monsters[i];
            monster.BeginStep();
            monster.data.animator.UpdateTick(now);
            if (monster.hitting || monster.died) continue;
            monster.LookAt(hero, 2 * step);
            DetectNeighbours(i, monster.data);
            (monster.data.deltaTime, monster.data.distance) = (step, Vector3.Distance(hero, monster.data.place));
            MonsterTree.Root.Update(monster.data);
            monster.MoveToGround();
        }
    }

    protected override void OnFrame()
    {
        foreach (var monster in monsters) monster.PlaceModel(Time.StepFraction);
    }

    private void DetectNeighbours(int index, MonsterData data)
    {
        data.isBlocked = data.blockAway = data.boolr = data.booll = false;
        float reach = MathF.Min(PerceptionRange, 2 * data.attr.colliderRat);
        foreach (int other in grid.Near(data.place, reach))
        {
            // Scripts that are notified of an attack may have removed monsters since the step began.
            if (other == index || other >= monsters.Count) continue;
            var way = monsters[other].data.place - data.place;
            float ahead = Vector3.Dot(way, data.Forward), aside = Vector3.Dot(way, data.Right), distance = way.Length();
            float angle = MathF.Acos(Math.Clamp(ahead / MathF.Max(distance, 0.001f), -1, 1)) * Mathx.RadiansToDegrees;
            data.isBlocked |= angle < data.attr.blockAngle && (!data.isCharging || distance < SettledDistance);
            data.blockAway |= distance < (data.isGivingWay ? SettledDistance : KeptDistance) && angle < GiveWayAngle;
            if (ahead < 0 || distance > KeptDistance) continue;
            data.boolr |= aside > 0;
            data.booll |= aside < 0;
        }
    }

    // ---- Selection by a tap ----------------------------------------------------------------------------------

    private void Tap(Vector2 pos)
    {
        if (monsters.Count == 0 || Facade.GetManager<EntityManager>().mainCamera.OrNull() is not { } camera) return;
        var ray = camera.ScreenPointToRay(new Vector3(pos, 0));
        var (tapped, nearest) = ((Monster?)null, 1000f);
        foreach (var monster in monsters)
        {
            var way = monster.data.place + new Vector3(0, TapRadius, 0) - ray.Origin;
            float along = Vector3.Dot(way, ray.Direction);
            if (along > 0 && along < nearest && Vector3.Distance(way, ray.Direction * along) < TapRadius) (tapped, nearest) = (monster, along);
        }

        if (tapped is not null) Messager.BroadcastMeshAnimator(SwarmMessage.Tapped, tapped.data.id);
    }
}
