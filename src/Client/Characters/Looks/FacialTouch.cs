using KX.Core;

namespace KX.Game;

/// <summary>Lets a player touch the part of a face that he wants to change.</summary>
[Exposed]
public class FacialTouch : View
{
    [Exposed] public Action<int>? actionClick { get; set; }
}
