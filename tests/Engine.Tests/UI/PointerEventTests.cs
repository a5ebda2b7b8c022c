/*
 * Feeds hand-made pointer states to an event system and compares the log of handler calls with an
 * expected sequence. The constructor builds the canvas tree, and the test framework calls it
 * afresh for each case. Listener components write their object's name and the event to the shared
 * list heard. The theory turns short scripts into calls of Process through Do, while the other
 * tests replace a listener's Heard to interfere from inside a handler.
 */
using Engine.Graphics;
using Engine.UI;
using Engine.UI.Events;

namespace Engine.Tests.UI;

/// <summary>Checks which events are sent to two objects, A and B, and to the list L around them, which can be dragged.</summary>
public sealed class PointerEventTests : IDisposable
{
    /// <summary>
    /// On a screen of 800 by 600 the centre is (400, 300). L spans x from 0 to 700, so A's centre
    /// is at 350 - 250 = 100 and B's at 350 + 150 = 500, while x = 790 lies outside L.
    /// </summary>
    private static readonly Vector2 onA = new(100, 300), onB = new(500, 300), nowhere = new(790, 10);

    private readonly List<string> heard = [];
    private readonly EventSystem system;
    private readonly GameObject a;

    public PointerEventTests()
    {
        GraphicsDevice.SetScreenSize(800, 600);
        system = new GameObject("Events").AddComponent<EventSystem>();
        var canvas = new GameObject("Canvas", typeof(RectTransform), typeof(Canvas));
        var list = Add("L", canvas, new Vector2(-50, 0), new Vector2(700, 500), new DragListener());
        a = Add("A", list, new Vector2(-250, 0), new Vector2(100), new PressListener());
        Add("B", list, new Vector2(150, 0), new Vector2(100), new PressListener());
        // Comes last, when every object has its parent, place and size. The destroy action calls
        // it again after removing A.
        CanvasRegistry.Update();
    }

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// A has no drag handler, so a drag that starts on it goes to L. Once the drag begins, A gets
    /// its up early and no click follows. A cancelled drag ends without a drop. After A is
    /// destroyed, the pointer still rests on L, so L gets no exit. Each finger enters and leaves L
    /// on its own, which is why L enter appears twice in the last case.
    /// </summary>
    public static TheoryData<string, string> Cases => new()
    {
        { "move A; press; release", "L enter, A enter, A down, A up, A click" },
        { "move A; press; move near; release", "L enter, A enter, A down, A up, A click" },
        { "move A; press; move B; release", "L enter, A enter, A down, A exit, B enter, L begin, A up, L drag, B drop, L end" },
        { "move A; press; move nowhere; release", "L enter, A enter, A down, A exit, L exit, L begin, A up, L drag, L end" },
        { "move A; press; cancel", "L enter, A enter, A down, A up, A exit, L exit" },
        { "move A; press; move B; cancel", "L enter, A enter, A down, A exit, B enter, L begin, A up, L drag, L end, B exit, L exit" },
        { "move A; press; destroy; release", "L enter, A enter, A down" },
        { "finger 0 A; finger 1 B; lift 1; lift 0", "L enter, A enter, A down, L enter, B enter, B down, B up, B click, B exit, L exit, A up, A click, A exit, L exit" },
    };

    [Theory]
    [MemberData(nameof(Cases))]
    public void Pointer_events_are_sent_in_a_fixed_order(string actions, string expected)
    {
        // Kept across the actions of a script, so that press, release and cancel happen where the
        // last move ended.
        var at = nowhere;
        foreach (string action in actions.Split("; ")) Do(action.Split(' '), ref at);
        Assert.Equal(expected, string.Join(", ", heard));
    }

    private void Do(string[] words, ref Vector2 at)
    {
        // The target near is relative, 3 units along both axes, which is too little to start a
        // drag, so the click still arrives.
        if (words[0] == "move") at = words[1] switch { "A" => onA, "B" => onB, "near" => at + new Vector2(3), _ => nowhere };
        switch (words[0])
        {
            case "move": system.Process(-1, new PointerState(at)); break;
            case "press": system.Process(-1, new PointerState(at, Pressed: true)); break;
            case "release": system.Process(-1, new PointerState(at, Released: true)); break;
            case "cancel": system.Process(-1, new PointerState(at, Cancelled: true)); break;
            case "destroy": EngineObject.DestroyNow(a); CanvasRegistry.Update(); break;
            case "finger": system.Process(int.Parse(words[1]), new PointerState(words[2] == "A" ? onA : onB, Pressed: true)); break;
            // A lift names only the finger, so its place follows from the number: finger 0 is on
            // A, any other on B. HasLeft makes the exit events follow the click.
            case "lift": system.Process(int.Parse(words[1]), new PointerState(words[1] == "0" ? onA : onB, Released: true, HasLeft: true)); break;
        }
    }

    [Fact]
    public void Disabling_the_event_system_in_an_enter_handler_sends_exit_events()
    {
        // Only L's handler is replaced. It logs first and then disables the system during L's
        // enter event, yet A still gets its enter before both exits come, innermost first.
        a.Transform.Parent!.GetComponent<Listener>()!.Heard = told =>
        {
            heard.Add(told);
            system.Enabled = false;
        };
        system.Process(-1, new PointerState(onA));
        Assert.Equal(["L enter", "A enter", "A exit", "L exit"], heard);
    }

    [Fact]
    public void An_object_destroyed_in_its_handler_gets_no_further_events()
    {
        a.GetComponent<Listener>()!.Heard = told =>
        {
            heard.Add(told);
            // A click would normally follow the up event on the same object, so its absence from
            // the log shows that the destroyed object is skipped.
            if (told == "A up") EngineObject.DestroyNow(a);
        };
        system.Process(-1, new PointerState(onA, Pressed: true));
        system.Process(-1, new PointerState(onA, Released: true));
        Assert.Equal(["L enter", "A enter", "A down", "A up"], heard);
    }

    /// <summary>
    /// The argument kind serves only for its runtime type. The listener that receives events is the
    /// component made with the new object, and its Heard must be set before the first event, as it
    /// starts out null.
    /// </summary>
    private GameObject Add(string name, GameObject parent, Vector2 place, Vector2 size, Listener kind)
    {
        var made = new GameObject(name, typeof(RectTransform), typeof(Box), kind.GetType());
        made.Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        var rect = (RectTransform)made.Transform;
        rect.AnchoredPosition = place;
        rect.SizeDelta = size;
        made.GetComponent<Listener>()!.Heard = heard.Add;
        return made;
    }

    private class Listener : Behaviour, IPointerEnterHandler, IPointerExitHandler
    {
        public Action<string> Heard { get; set; } = null!;

        public void OnPointerEnter(PointerEvent pointer) => Tell("enter");

        public void OnPointerExit(PointerEvent pointer) => Tell("exit");

        protected void Tell(string what) => Heard($"{Name} {what}");
    }

    private sealed class PressListener : Listener, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler, IDropHandler
    {
        public void OnPointerDown(PointerEvent pointer) => Tell("down");

        public void OnPointerUp(PointerEvent pointer) => Tell("up");

        public void OnPointerClick(PointerEvent pointer) => Tell("click");

        public void OnDrop(PointerEvent pointer) => Tell("drop");
    }

    private sealed class DragListener : Listener, IBeginDragHandler, IDragHandler, IEndDragHandler
    {
        public void OnBeginDrag(PointerEvent pointer) => Tell("begin");

        public void OnDrag(PointerEvent pointer) => Tell("drag");

        public void OnEndDrag(PointerEvent pointer) => Tell("end");
    }
}
