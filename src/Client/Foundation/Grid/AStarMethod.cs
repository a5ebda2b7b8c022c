namespace Framework;

/// <summary>The costs, obstacles and goal of a path search on a grid.</summary>
public interface AStarMethod
{
    /// <summary>Returns the cost of the step from a cell in a direction. Called before <see cref="CanMove"/>.</summary>
    int GetG(Point2 point, Direction8 direction);

    /// <summary>Returns the estimated cost from a cell to the goal (the heuristic).</summary>
    int GetH(Point2 point);

    /// <summary>Returns the cost of a change of direction, which is added to that of the step.</summary>
    int GetGOnTurn();

    bool CanMove(Point2 point, Point2 next);

    bool IsArrive(Point2 point);
}
