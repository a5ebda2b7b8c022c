/*
 * Drives two bars that start inactive and are woken by messages. Each handler stores the times,
 * activates the object and calls OnFrame itself, so the label is current at once. Both measure
 * against ServerClock.Now in seconds, but the GCD bar hides itself when its time is over, while
 * the cast bar stays full until a message hides it.
 */
using System.Globalization;
using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using Scripting;

namespace Velmora.Panel;

/// <summary>A label with the remaining global cooldown (GCD), during which no skill can be used. Inactive at other times.</summary>
[Exposed]
public class SkillGCDBar : View
{
    private Label? gcdLabel;
    private double gcdNt;

    [Exposed] public override string[] messages => ["PLAYER_UPDATE_SKILL_GCD"];

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        gcdNt = Convert.ToDouble(message.body, CultureInfo.InvariantCulture);
        GameObject.SetActive(true);
        OnFrame();
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        gcdLabel = Transform.Find("Label").OrNull()?.GetComponent<Label>();
        GameObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        double left = gcdNt - ServerClock.Now;
        if (left < 0) GameObject.SetActive(false);
        else gcdLabel.OrNull()?.Write($"GCD : {left:F2}");
    }
}

/// <summary>
/// The cast bar: the progress of a skill that has a cast time. Active between the messages "PLAYER_START_SPELL" and "PLAYER_STOP_SPELL".
/// </summary>
[Exposed]
public class SkillSpellBar : View
{
    private Label? chargeLabel;
    private Slider? bar;
    /// <summary>
    /// In seconds: the message value is divided by 1000, so 4500 becomes 4.5.
    /// </summary>
    private double startTime;
    private float spellTime;

    [Exposed] public override string[] messages => ["PLAYER_START_SPELL", "PLAYER_STOP_SPELL"];

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        // A start message whose body is not a LuaTable gives null too, and so hides the bar like a
        // stop.
        var spell = message.name == "PLAYER_START_SPELL" ? message.body as LuaTable : null;
        GameObject.SetActive(spell is not null);
        if (spell is null) return;
        (startTime, spellTime) = (spell.Get("startTime", 0L) / 1000.0, spell.Get("spellTime", 5f));
        OnFrame();
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        chargeLabel = Transform.Find("Label").OrNull()?.GetComponent<Label>();
        bar = GetComponentInChildren<Slider>();
        GameObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        // Subtracts as double before narrowing to float, which keeps the fractions of a large
        // clock value. The cap makes 3 s into a 2 s cast read 2.00/2.00.
        float passed = Math.Min((float)(ServerClock.Now - startTime), spellTime);
        chargeLabel.OrNull()?.Write($"{passed:F2}/{spellTime:F2}");
        if (bar) bar.Value = spellTime > 0 ? passed / spellTime : 1;
    }
}
