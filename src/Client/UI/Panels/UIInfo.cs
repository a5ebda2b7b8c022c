using KX.Core;

namespace KX.Manager;

/// <summary>Called when a panel has been loaded and added to its layer.</summary>
/// <param name="openType">One of the constants UI_OPEN_….</param>
public delegate void ActionAfterOpenPanel(UIView view, int openType, string layer);

/// <summary>A request to open a panel.</summary>
/// <param name="Failed">Called when the panel can't be opened.</param>
/// <param name="Cancelled">Called when the request is cancelled before the panel is loaded.</param>
internal sealed record UIInfo(string Panel, ActionAfterOpenPanel ActionAfterOpen, int OpenType, string Layer, Action? Failed = null, Action? Cancelled = null);
