namespace KX.Entites;

internal enum NodeStatus
{
    Idle,
    Transition,
    Executing,
    Finished,
}

/// <summary>The state of one behaviour tree node for one monster.</summary>
internal struct BTContext
{
    public NodeStatus curStatus;

    /// <summary>The number of the child node that was selected in the last step, counted from 1; 0 for none.</summary>
    public int lasSelectedIndex;
}

/// <summary>A node of the behaviour tree of swarms. All monsters share the tree; each stores its own state for every node.</summary>
internal abstract class BTree
{
    private Func<MonsterData, bool>? trunk;

    protected BTree() => ID = Count++;

    /// <summary>The number of nodes created so far.</summary>
    public static int Count { get; private set; }

    private int ID { get; }

    /// <summary>Sets the condition under which the node can be selected.</summary>
    public BTree When(Func<MonsterData, bool> condition)
    {
        trunk = condition;
        return this;
    }

    public bool CanDoThis(MonsterData data) => trunk?.Invoke(data) != false;

    public abstract NodeStatus Update(MonsterData data);

    /// <summary>Ends the node's action, or that of the selected node below it. Does nothing if none has begun.</summary>
    public abstract void Transition(MonsterData data);

    protected ref BTContext GetContext(MonsterData data) => ref data.contexts[ID];
}

/// <summary>A priority selector: runs the first child whose condition is met.</summary>
internal sealed class BTree_Prior(params BTree[] children) : BTree
{
    public override NodeStatus Update(MonsterData data)
    {
        ref var context = ref GetContext(data);
        int chosen = 0;
        for (int i = 0; i < children.Length && chosen == 0; i++)
            if (children[i].CanDoThis(data)) chosen = i + 1;
        if (chosen != context.lasSelectedIndex) Transition(data);
        context.lasSelectedIndex = chosen;
        return chosen == 0 ? NodeStatus.Finished : children[chosen - 1].Update(data);
    }

    public override void Transition(MonsterData data)
    {
        ref var context = ref GetContext(data);
        if (context.lasSelectedIndex > 0) children[context.lasSelectedIndex - 1].Transition(data);
        context.lasSelectedIndex = 0;
    }
}

/// <summary>An action of a monster. One step starts it, the next ones update it, and one more step ends it after it has finished.</summary>
internal abstract class BTLeaf : BTree
{
    public sealed override NodeStatus Update(MonsterData data)
    {
        ref var status = ref GetContext(data).curStatus;
        switch (status)
        {
            case NodeStatus.Executing:
                status = OnUpdate(data) ? NodeStatus.Executing : NodeStatus.Finished;
                break;
            case NodeStatus.Finished:
                Transition(data);
                break;
            default:
                OnEnter(data);
                status = NodeStatus.Executing;
                break;
        }

        return status;
    }

    public sealed override void Transition(MonsterData data)
    {
        ref var status = ref GetContext(data).curStatus;
        if (status != NodeStatus.Idle) OnExit(data);
        status = NodeStatus.Idle;
    }

    protected abstract void OnEnter(MonsterData data);

    /// <summary>Continues the action of this node for one monster. Returns false when the action is over.</summary>
    protected abstract bool OnUpdate(MonsterData data);

    protected virtual void OnExit(MonsterData data)
    {
    }
}
