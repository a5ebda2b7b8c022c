/*
 * Supplies the script whose "show" function the base class calls every 50 frames, alternately on
 * and off, to measure what running cooldowns add to a frame.
 */
namespace Bench;

/// <summary>The quick slots of six skills and two items, while the cooldowns of all of them run.</summary>
public class SlotBenchmark : TurnBenchmark
{
    /// <summary>
    /// A length of 5 seconds outlasts the 50 frames of a turn, about 0.83 s, so no cooldown ends
    /// while it is measured. Switching off sets the skills' end time to 0.
    /// </summary>
    protected override string Script => """
        local parts, messages, bag = require "ui.parts", require "core.messages", require "game.bag"
        local panel = GameObject.Find("UICanvas").Transform:Find "World/skills_panel"
        local clock, length = KX.AppFacade.gameManager, 5
        function show(isOn)
          local ready = isOn and clock:GameTime() + length or 0
          for i = 1, 6 do
            local slot = parts.get(panel, "Slots/Skill" .. i, Velmora.Panel.SkillSlot)
            slot:SetSkillInfo(i, length)
            slot:SetSkillNt(ready)
          end
          for i = 1, 2 do parts.get(panel, "Slots/Thing" .. i, Velmora.Panel.ItemSlot):InitItemInfo(bag.meals, 0, false) end
          if isOn then messages.send("ITEM_CD_UPDATED", { groupId = bag.meals, groupNt = math.floor(ready * 1000), groupCD = length * 1000 }) end
        end
        """;
}
