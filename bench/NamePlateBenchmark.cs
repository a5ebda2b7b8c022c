/*
 * Supplies TurnBenchmark with a crowd and its movement. The script creates 200 named characters
 * and defines show, which switches plates and damage numbers on or off, while Move shifts the
 * characters behind the plates.
 */
using KX.Manager;

namespace Bench;

/// <summary>200 name plates and 100 damage numbers above characters that walk in front of the hero.</summary>
public class NamePlateBenchmark : TurnBenchmark
{
    /// <summary>
    /// Body 45 stands at x 146 and z 105 and is named "Elder", since 45 % 6 + 1 is 4.
    /// </summary>
    protected override string Script => """
        local actor, fight = require "game.actor", require "game.fight"
        local bodies, names = {}, { "Farmer", "Messenger", "Weaver", "Elder", "Miller", "Smith" }
        for i = 1, 200 do
          bodies[i] = actor.create("Player", { id = i, position = { 141 + i % 20, 0, 102 + i // 20 * 1.5, 180 }, name = names[i % #names + 1] })
        end
        function show(isOn)
          if not isOn then return KX.AppFacade.uiManager:HideTopLogo() end
          KX.AppFacade.uiManager:RestoreTopLogo()
          for i = 1, 100 do fight.damaged:Run(bodies[i], i) end
        end
        """;

    protected override void Move(int frame)
    {
        // The sine changes sign about every 31 frames, so the characters sway instead of drifting
        // away.
        foreach (var plate in TopLogoDepthSort.instance.topLogoList) plate.entityTransform!.Position += new Vector3(MathF.Sin(frame * 0.1f) * 0.02f, 0, 0);
    }
}
