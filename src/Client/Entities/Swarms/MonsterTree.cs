/*
 * Steers swarm monsters: they spawn, circle the hero, charge, attack, back off and give way to
 * others. One set of node objects serves every monster, so the nodes have no fields and hand over
 * to each other by changing the MonsterData that the conditions read. An attack is decided in
 * NOD_Stay, which sets targetted. When moveTime has run out, the attack group takes over: it runs
 * to within fightDis, attacks, and backs off until Nod_Moveback clears targetted.
 */
namespace KX.Entites;

/// <summary>The behaviour tree of swarm monsters. Each step runs the first node whose condition is met.</summary>
internal static class MonsterTree
{
    private const float TooNear = 2;

    /// <summary>
    /// The order is the priority. Backing off stands before the charge, or a monster beyond its new
    /// fightDis after an attack would run in again at once. The inner NOD_Stay takes over if the
    /// chosen backTime is 0, as targetted is then still set.
    /// </summary>
    public static readonly BTree Root = new BTree_Prior(
        new NOD_Born().When(static data => !data.wasBorn),
        new BTree_Prior(
            new NOD_NokAway().When(Con_PushAway),
            new Nod_Moveback().When(static data => data.backTime > 0),
            new NOD_Forward().When(static data => data.distance >= data.fightDis),
            new NOD_Attack().When(static data => !data.attacked),
            new NOD_Stay()).When(Con_Attack),
        new NOD_NokAway().When(Con_PushAway),
        new NOD_Stay().When(Con_Stay),
        new NOD_Forward());

    /// <summary>
    /// Must stay below Root: static fields are set in textual order, and the count is needed after
    /// the nodes are built.
    /// </summary>
    public static readonly int Nodes = BTree.Count;

    private static bool Con_Attack(MonsterData data) => data.moveTime <= 0 && data.targetted && !data.isBlocked;

    private static bool Con_PushAway(MonsterData data) => data.distance < TooNear || data.blockAway;

    /// <summary>
    /// Time left in moveTime keeps a stay going even if the hero leaves warngDis meanwhile.
    /// </summary>
    private static bool Con_Stay(MonsterData data) => data.moveTime > 0 || data.distance < data.warngDis || data.isBlocked || data.IsAtEndOfLeash;

    /// <summary>Plays the spawn animation.</summary>
    private sealed class NOD_Born : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            data.animator.speed = 24;
            data.animator.Play("spawn");
        }

        protected override bool OnUpdate(MonsterData data) => data.animator.Progress < 1;

        protected override void OnExit(MonsterData data)
        {
            data.wasBorn = true;
            data.animator.speed = data.animator.tempSpeed;
        }
    }

    /// <summary>Runs towards the hero.</summary>
    private sealed class NOD_Forward : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            data.ChangeTo("run");
            (data.speed, data.isCharging) = (data.attr.forwardSpeed, true);
        }

        protected override bool OnUpdate(MonsterData data)
        {
            // At a wall, it goes aside for a while.
            if (!data.Move(data.Forward * data.speed)) data.BeginStay();
            // BeginStay has set moveTime, which turns Con_Attack off and Con_Stay on, so the
            // conditions end the charge. An attack already decided on stays so, and resumes after
            // the stay.
            return true;
        }

        protected override void OnExit(MonsterData data) => data.isCharging = false;
    }

    /// <summary>Steps back while the hero or a monster ahead is too near.</summary>
    private sealed class NOD_NokAway : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            data.ChangeTo("walk");
            (data.isGivingWay, data.isCornered) = (true, false);
        }

        protected override bool OnUpdate(MonsterData data)
        {
            // Once cornered, it stands until the node is entered anew.
            if (data.isCornered || data.Move(data.Forward * -data.attr.nokSpeed)) return true;
            data.isCornered = true;
            data.ChangeTo("idle1");
            return true;
        }

        protected override void OnExit(MonsterData data) => data.isGivingWay = false;
    }

    /// <summary>Backs off after an attack.</summary>
    private sealed class Nod_Moveback : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            data.ChangeTo("walk");
            data.speed = data.attr.GetbackSpeed();
        }

        protected override bool OnUpdate(MonsterData data)
        {
            data.backTime -= data.deltaTime;
            return data.Move(data.Forward * -data.speed);
        }

        /// <summary>
        /// A retreat cut short by a wall leaves some backTime, with which the next attack would
        /// begin if it weren't cleared.
        /// </summary>
        protected override void OnExit(MonsterData data) => (data.targetted, data.backTime) = (false, 0);
    }

    private sealed class NOD_Attack : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            data.ChangeTo("skill1", kind: "skill");
            Messager.BroadcastMeshAnimator(SwarmMessage.Attacks, data.id);
        }

        protected override bool OnUpdate(MonsterData data) => data.animator.Progress < 1;

        protected override void OnExit(MonsterData data) =>
            (data.attacked, data.fightDis, data.backTime) = (true, data.attr.GetFightRange(), data.attr.GetbackTime());
    }

    /// <summary>Waits near the hero, or circles it, and sometimes decides to attack.</summary>
    private sealed class NOD_Stay : BTLeaf
    {
        protected override void OnEnter(MonsterData data)
        {
            // Time left on entry, from a wall met in NOD_Forward or an interrupted stay, is used
            // up on the same side, without a new decision to attack.
            if (data.moveTime <= 0)
            {
                data.BeginStay();
                if (!data.isBlocked)
                {
                    data.targetted = SharedRandom.Range(1, 22) == 21;
                    if (data.targetted) data.attacked = false;
                }
            }

            ShowSide(data);
        }

        protected override bool OnUpdate(MonsterData data)
        {
            data.moveTime -= data.deltaTime;
            if (data.side != 0 && !data.Move(data.Right * (data.side * data.speed)))
            {
                // Stands for the rest of moveTime instead of pushing on against the obstacle.
                data.side = 0;
                ShowSide(data);
            }

            return data.moveTime > 0;
        }

        private static void ShowSide(MonsterData data) => data.ChangeTo(data.side == 0 ? "idle1" : data.side > 0 ? "right" : "left");
    }
}
