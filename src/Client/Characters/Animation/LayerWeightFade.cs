using System.Collections;
using Engine.Animation;

namespace KX.Game;

/// <summary>Fades the weight of one animator layer. While the character is disabled, sets the weight at once.</summary>
internal sealed class LayerWeightFade(Behaviour view, Animator animator, string name)
{
    /// <summary>The difference from the requested weight at which an exponential fade is complete.</summary>
    private const float Tolerance = 0.1f;

    private readonly int layer = animator.GetLayerIndex(name);
    private Routine? running;
    private float goal;
    private Action<float>? follow;

    public float Weight => animator.GetLayerWeight(layer);

    public void Set(float weight)
    {
        running?.Stop();
        running = null;
        Show(weight);
    }

    /// <summary>Fades to a higher weight exponentially: quickly at first, and then ever more slowly. Sets a lower weight at once.</summary>
    public void FadeExponentially(float weight) => Run(weight, null, ApproachSteps());

    /// <summary>Fades linearly to a weight.</summary>
    /// <param name="follow">Called with the weight in each step.</param>
    public void FadeLinearly(float weight, float seconds, Action<float> follow) => Run(weight, follow, LeadSteps(seconds));

    /// <summary>Ends a running fade at once, with the weight that was requested.</summary>
    public void Complete()
    {
        if (running is { IsDone: false }) Set(goal);
    }

    private void Run(float weight, Action<float>? follow, IEnumerator steps)
    {
        running?.Stop();
        (goal, this.follow) = (weight, follow);
        if (view.IsActiveAndEnabled) running = view.StartRoutine(steps);
        else Set(weight);
    }

    private IEnumerator ApproachSteps()
    {
        while (layer >= 0 && Weight <= goal - Tolerance)
        {
            Show(Mathx.Lerp(Weight, goal, Mathx.ShareOf(0.2f, Time.DeltaTime)));
            yield return null;
        }

        Show(goal);
    }

    private IEnumerator LeadSteps(float seconds)
    {
        float start = Weight;
        for (float passed = Time.DeltaTime; passed < seconds; passed += Time.DeltaTime)
        {
            Show(Mathx.Lerp(start, goal, passed / seconds));
            yield return null;
        }

        Show(goal);
    }

    private void Show(float weight)
    {
        animator.SetLayerWeight(layer, weight);
        follow?.Invoke(weight);
    }
}
