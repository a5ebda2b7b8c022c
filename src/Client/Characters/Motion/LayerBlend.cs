using System.Collections;
using Engine.Animation;

namespace KX.Game;

/// <summary>Leads one layer of a figure's movements in and out. What was wanted last counts.</summary>
internal sealed class LayerBlend(Behaviour view, Animator animator, string name)
{
    /// <summary>So near it is there.</summary>
    private const float Near = 0.1f;

    private readonly int layer = animator.GetLayerIndex(name);
    private Routine? running;

    public float Weight => animator.GetLayerWeight(layer);

    public void Set(float weight)
    {
        running?.Stop();
        animator.SetLayerWeight(layer, weight);
    }

    /// <summary>Comes in quickly, then ever more slowly. Going out takes no time.</summary>
    public void Approach(float weight) => Run(ApproachSteps(weight));

    /// <summary>Goes evenly, in some seconds.</summary>
    /// <param name="follow">Hears each step.</param>
    public void Lead(float weight, float seconds, Action<float> follow) => Run(LeadSteps(weight, seconds, follow));

    private void Run(IEnumerator steps)
    {
        running?.Stop();
        if (view.IsActiveAndEnabled) running = view.StartRoutine(steps);
    }

    private IEnumerator ApproachSteps(float weight)
    {
        while (layer >= 0 && Weight <= weight - Near)
        {
            animator.SetLayerWeight(layer, Mathx.Lerp(Weight, weight, Mathx.ShareOf(0.2f, Time.DeltaTime)));
            yield return null;
        }

        animator.SetLayerWeight(layer, weight);
    }

    private IEnumerator LeadSteps(float weight, float seconds, Action<float> follow)
    {
        float start = Weight;
        for (float passed = Time.DeltaTime; passed < seconds; passed += Time.DeltaTime)
        {
            Show(Mathx.Lerp(start, weight, passed / seconds));
            yield return null;
        }

        Show(weight);

        void Show(float now)
        {
            animator.SetLayerWeight(layer, now);
            follow(now);
        }
    }
}
