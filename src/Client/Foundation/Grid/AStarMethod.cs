namespace Framework;

/// <summary>The costs, obstacles and goal of a path search on a grid.</summary>
public interface AStarMethod
{
    /// <summary>Returns the cost of the step from a cell in a direction. Called before <see cref="CanMove"/>, so also for blocked steps.</summary>
    int GetG(Point2 point, Direction8 direction);

    /// <summary>Returns the estimated cost from a cell to the goal (the heuristic).</summary>
    int GetH(Point2 point);

    /// <summary>Returns the additional cost of a step in another direction than the previous one.</summary>
    int GetGOnTurn();

    bool CanMove(Point2 point, Point2 next);

    bool IsArrive(Point2 point);
}
