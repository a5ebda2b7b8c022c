using Engine.Animation;
using Framework;
using KX.Core;

namespace KX.Game;

/// <summary>Loads the animator controller of a model, and assigns it to the animator of the loaded model.</summary>
public class AnimatorLoader : View
{
    private TaskQueuedScheduler queue = null!;
    private AssetLoader loader = null!;
    private AnimatorController? own;

    /// <summary>The animator of the current model; null when there is none.</summary>
    public Animator? animatorController
    {
        get;
        set
        {
            field = value;
            own = value.OrNull()?.Controller;
        }
    }

    /// <summary>Called after each <see cref="LoadAnimator"/> for a model with an animator, even if the controller's file is missing.</summary>
    public Action? onAnimatorChanged { get; set; }

    public void Initialize()
    {
        queue = GameObject.GetOrAddComponent<TaskQueuedScheduler>();
        loader = GameObject.GetOrAddComponent<AssetLoader>();
    }

    /// <summary>Loads an animator controller, and assigns it after the earlier tasks of the queue.</summary>
    /// <param name="animatorName">
    /// The controller's file name without ".controller". Empty for the model's own controller, which most models already contain.
    /// </param>
    /// <param name="isItem">Whether the id belongs to an item, not to a character's skeleton.</param>
    /// <param name="flyAnime">Whether the model starts in flight.</param>
    public void LoadAnimator(int physiqueId, string? animatorName, bool isItem, bool flyAnime)
    {
        bool isOwn = string.IsNullOrEmpty(animatorName);
        string path = isOwn
            ? $"{(isItem ? "item" : "character")}/{physiqueId}/ani/{physiqueId}_ani.controller"
            : $"character/{physiqueId}/ani/{animatorName}.controller";
        queue.PushTask(
            new AssetLoadTask(path, loader),
            _ =>
            {
                if (!animatorController || !isOwn || !own) return animatorController;
                Play(own, flyAnime);
                return false;
            },
            task => Play(((AssetLoadTask)task).asset as AnimatorController, flyAnime));
    }

    /// <summary>Clears <see cref="animatorController"/>, since the model is removed. Destroys nothing.</summary>
    public void DestroyAllModel() => animatorController = null;

    private void Play(AnimatorController? controller, bool flyAnime)
    {
        if (!animatorController) return;
        if (controller)
        {
            animatorController.Controller = controller;
            if (flyAnime) animatorController.SetBool("isFly", true);
        }

        onAnimatorChanged?.Invoke();
    }
}
