using BenchmarkDotNet.Attributes;

namespace Bench;

/// <summary>The cost of opening a panel of the sample game, and of a frame while it is open.</summary>
public class PanelBenchmark : TurnBenchmark
{
    [Params("bag_panel", "book_panel", "menu_panel", "settings_panel")]
    public string Panel { get; set; } = "bag_panel";

    protected override string Script => $"""
        local panels = require "ui.panels"
        local isOpen = false
        function show(isOn)
          if isOn ~= isOpen then panels.toggle "{Panel}" end
          isOpen = isOn
        end
        """;
}
