using Engine.Animation;
using Framework;
using KX.Core;

namespace KX.Game;

/// <summary>Gives a model the controller that it moves by, when the model is there.</summary>
public class AnimatorLoader : View
{
    private TaskQueuedScheduler queue = null!;
    private AssetLoader loader = null!;
    private bool isItem;
    private bool flyAnime;

    /// <summary>The animator of the model that is shown.</summary>
    public Animator? animatorController { get; set; }

    /// <summary>Called after each load, also when there was no such controller.</summary>
    public Action? onAnimatorChanged { get; set; }

    public void Initialize()
    {
        queue = GameObject.GetOrAddComponent<TaskQueuedScheduler>();
        loader = GameObject.GetOrAddComponent<AssetLoader>();
    }

    /// <param name="animatorName">Empty for the model's own.</param>
    /// <param name="flyAnime">The model begins in flight.</param>
    public void LoadAnimator(int physiqueId, string? animatorName, bool isItem, bool flyAnime)
    {
        (this.isItem, this.flyAnime) = (isItem, flyAnime);
        string path = string.IsNullOrEmpty(animatorName)
            ? $"{(isItem ? "item" : "character")}/{physiqueId}/ani/{physiqueId}_ani.controller"
            : $"character/{physiqueId}/ani/{animatorName}.controller";
        queue.PushTask(new AssetLoadTask(path, loader), OnAnimatorWillLoad, OnAnimatorLoaded);
    }

    /// <summary>The model goes; items keep their controller.</summary>
    public void DestroyAllModel()
    {
        if (animatorController && !isItem) animatorController.Controller = null;
        animatorController = null;
    }

    private bool OnAnimatorWillLoad(ITaskBody task) => animatorController;

    private void OnAnimatorLoaded(ITaskBody task)
    {
        if (!animatorController) return;
        if (((AssetLoadTask)task).asset is AnimatorController controller)
        {
            animatorController.Controller = controller;
            if (flyAnime) animatorController.SetBool("isFly", true);
        }

        onAnimatorChanged?.Invoke();
    }
}
