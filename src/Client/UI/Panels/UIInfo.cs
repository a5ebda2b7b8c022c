using KX.Core;

namespace KX.Manager;

/// <summary>What follows once a panel is there. It gets the panel, how it was opened, and the layer it lies on.</summary>
public delegate void ActionAfterOpenPanel(UIView view, int openType, string layer);

/// <summary>A panel that is to be opened.</summary>
/// <param name="Failed">Runs when there is no such panel.</param>
/// <param name="Cancelled">Runs when all panels are closed before this one is loaded.</param>
internal sealed record UIInfo(string Panel, ActionAfterOpenPanel ActionAfterOpen, int OpenType, string Layer, Action? Failed = null, Action? Cancelled = null);
