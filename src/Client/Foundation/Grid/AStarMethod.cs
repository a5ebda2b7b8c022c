namespace Framework;

/// <summary>What a path search has to know of the grid it walks.</summary>
public interface AStarMethod
{
    /// <summary>The cost of the step from a cell in a direction. Asked before <see cref="CanMove"/>.</summary>
    int GetG(Point2 point, Direction8 direction);

    /// <summary>The estimated cost from a cell to the goal.</summary>
    int GetH(Point2 point);

    /// <summary>What a change of direction costs beside the step itself.</summary>
    int GetGOnTurn();

    bool CanMove(Point2 point, Point2 next);

    bool IsArrive(Point2 point);
}
