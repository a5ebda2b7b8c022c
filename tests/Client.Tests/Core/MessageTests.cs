/*
 * Checks how Facade delivers messages to commands and views, and how it looks up managers. A
 * command with the name of a message takes it from the views; otherwise the subscribed views get
 * it in order until one sets handled. The listeners below write what they hear into the shared
 * list heard, so its order shows the order of delivery. Their Answer lets a test act in the middle
 * of a delivery.
 */
using KX.Core;
using Scripting;

namespace Client.Tests.Core;

public sealed class MessageTests : IDisposable
{
    private readonly Facade facade = new();
    private readonly List<string> heard = [];

    public MessageTests() => Facade.instance = facade;

    public void Dispose()
    {
        Scenes.DestroyAll();
        facade.RemoveCommand("greet");
        Facade.End();
    }

    [Fact]
    public void Messages_with_the_name_of_a_command_are_sent_to_the_command_and_not_to_views()
    {
        // The name is subscribed twice, yet the view hears the message only once.
        var view = Listener("a", "greet", "greet");
        facade.RegisterCommand("greet", typeof(Greet));
        // The list itself is the message body, to which Greet adds "command".
        Assert.True(facade.SendMessageCommand("greet", heard));
        Assert.Equal(["command"], heard);

        facade.RemoveCommand("greet");
        Assert.True(facade.SendMessageCommand("greet"));
        Assert.Equal(["command", "a greet"], heard);

        EngineObject.DestroyNow(view.GameObject);
        // Without a command or a view to receive it, the message is reported as not sent.
        Assert.False(facade.SendMessageCommand("greet"));
    }

    [Fact]
    public void Views_receive_a_message_in_the_order_of_subscription_until_one_handles_it()
    {
        Listener("a", "greet");
        Listener("b", "greet").Answer = message => message.handled = true;
        Listener("c", "greet");
        Assert.True(facade.SendMessageCommand("greet"));
        Assert.Equal(["a greet", "b greet"], heard);
    }

    [Fact]
    public void A_view_may_send_messages_and_destroy_other_views_during_a_delivery()
    {
        var first = Listener("a", "greet");
        var gone = Listener("b", "greet");
        Listener("c", "greet", "reply");
        // The reply is delivered within the delivery of greet, so c hears "reply" before "greet".
        // b is destroyed while it is still waiting for its turn and must be skipped.
        first.Answer = _ =>
        {
            facade.SendMessageCommand("reply");
            EngineObject.DestroyNow(gone);
        };

        Assert.True(facade.SendMessageCommand("greet"));
        Assert.Equal(["a greet", "c reply", "c greet"], heard);
    }

    [Fact]
    public void Views_of_entities_receive_only_messages_with_the_id_of_their_entity()
    {
        using var lua = new LuaState();
        // The id in this Lua table is what entity views are matched against: b with id 1 is left
        // out and c with id 2 hears the message.
        object? table = lua.DoString("return { id = 2 }")![0];
        Listener("a", "greet");
        Listener<EntityListener>("b", "greet").Become(1);
        var c = Listener<EntityListener>("c", "greet");
        c.Become(2);
        facade.SendMessageCommand("greet", table);
        Assert.Equal(["a greet", "c greet"], heard);

        c.Become(3);
        heard.Clear();
        facade.SendMessageCommand("greet", table);
        // A message without a body has no id, so it reaches only the plain view.
        facade.SendMessageCommand("greet");
        Assert.Equal(["a greet", "a greet"], heard);

        c.Become(2);
        var d = Listener<EntityListener>("d", "greet");
        d.Become(2);
        // d has the right id when the delivery starts but loses it before its turn, so it must not
        // hear the message.
        c.Answer = _ => d.Become(3);
        heard.Clear();
        facade.SendMessageCommand("greet", table);
        Assert.Equal(["a greet", "c greet"], heard);
    }

    [Fact]
    public void A_manager_can_be_looked_up_by_type_until_it_is_removed_or_the_game_ends()
    {
        var manager = new Greet();
        // Facade.End runs again in Dispose, so a second call has to be harmless here.
        foreach (var end in (ReadOnlySpan<Action>)[() => facade.RemoveManager(typeof(Greet)), Facade.End])
        {
            facade.AddManager(typeof(Greet), manager);
            Assert.Same(manager, Facade.GetManager<Greet>());
            end();
            Assert.Null(Facade.GetManager<Greet>());
        }
    }

    private Listener Listener(string name, params string[] names) => Listener<Listener>(name, names);

    private T Listener<T>(string name, params string[] names) where T : Listener
    {
        var thing = new GameObject(name);
        // The object stays inactive until Names and Heard are set, so that the listener already
        // has them when it becomes active.
        thing.SetActive(false);
        var listener = thing.AddComponent<T>();
        listener.Names = names;
        listener.Heard = heard;
        thing.SetActive(true);
        return listener;
    }

    public sealed class Greet : ICommand
    {
        public void Execute(IMessage message) => ((List<string>)message.body!).Add("command");
    }
}

public sealed class EntityListener : Listener, IEntityView
{
    public long entityId { get; private set; }

    /// <summary>
    /// The tuple keeps the old id while the new one is stored, because ChangeId needs both: the old
    /// as an argument and the new from the view.
    /// </summary>
    public void Become(long id)
    {
        (long last, entityId) = (entityId, id);
        Controller.instance.ChangeId(this, last);
    }
}

public class Listener : View
{
    public string[] Names = [];
    public List<string> Heard = [];
    public Action<IMessage>? Answer;

    public override string[] messages => Names;

    public override void OnMessage(IMessage message)
    {
        // The message is noted before Answer runs, so messages sent by Answer come later in the
        // list.
        Heard.Add($"{Name} {message.name}");
        Answer?.Invoke(message);
    }
}
