/*
 * Caches the name and cooldown end of the skill in slot 5 on the first frame and on each update
 * message, then counts down from that cache, rewriting the label per frame only while time is
 * left.
 */
using Engine.UI;
using KX.Core;
using KX.Entites;

namespace Velmora.Panel;

/// <summary>A label with the name of the hero's basic attack and its remaining cooldown in seconds.</summary>
[Exposed]
public class PuGongLabel : View
{
    private const int Slot = 5;

    private Label? label;
    private string skillName = "";
    private double skillNt;
    private bool showCD;

    [Exposed] public override string[] messages => ["PLAYER_UPDATE_SKILL_QTE"];

    [Exposed] public override void OnMessage(IMessage message) => ReadSkill();

    protected override void OnFirstFrame()
    {
        label = Transform.Find("Label").OrNull()?.GetComponent<Label>();
        ReadSkill();
    }

    protected override void OnFrame()
    {
        if (showCD) Write();
    }

    private void ReadSkill()
    {
        if (EntityMainPlayer.p.OrNull() is not { } hero) return;
        int skillId = hero.SkillId(Slot);
        skillName = skillId == 0 ? Texts.NoSkill : hero.GetSkillData(skillId, "name", Texts.UnnamedSkill) ?? Texts.UnnamedSkill;
        skillNt = skillId == 0 ? 0 : hero.SkillNt(skillId);
        Write();
    }

    private void Write()
    {
        double left = skillNt - ServerClock.Now;
        // The frame in which the time runs out still gets here, because showCD was true before it,
        // and so replaces the last countdown with the bare name.
        showCD = left > 0;
        if (!label) return;
        // 2.4 s left shows as <2>, 0.44 s as <0.4>.
        if (left > 1) label!.Write($"{skillName}<{left:F0}>");
        else if (left > 0) label!.Write($"{skillName}<{left:F1}>");
        else label!.Text = skillName;
    }
}
